/*
 * Decodes PNG or JPEG bytes into RGBA pixels, four bytes each. Decode picks the decoder by the
 * file's first two bytes. Both decoders read the header, size the buffer through Allocate and then
 * fill it; a false result becomes an empty optional.
 */
#include "platform/graphics/image.h"

#include <png.h>

#include <csetjmp>
#include <cstdio>
// Needs <cstdio> first.
#include <jpeglib.h>

namespace engine {

namespace {

bool Allocate(Image& image, uint32_t width, uint32_t height) {
    // The limit comes before the allocation, since a tiny file can claim huge dimensions.
    if (width > Image::maxSide || height > Image::maxSide) return false;
    image = {static_cast<int>(width), static_cast<int>(height), std::vector<uint8_t>(size_t{4} * width * height)};
    return true;
}

bool DecodePng(std::string_view file, Image& image) {
    png_image png{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return false;
    png.format = PNG_FORMAT_RGBA;
    bool isRead =
        Allocate(image, png.width, png.height) && png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr);
    // Matters when Allocate refuses the size: png_image_finish_read, which would release the
    // decoder's state, is then skipped.
    png_image_free(&png);
    return isRead;
}

// The library reports errors by a callback that must not return, so nothing here may need a destructor.
bool DecodeJpeg(std::string_view file, Image& image) {
    static constexpr int maxScans = 100;   // a progressive file with thousands of them takes minutes
    static constexpr auto fail = [](j_common_ptr common) {
        std::longjmp(*static_cast<std::jmp_buf*>(common->client_data), 1);
    };
    std::jmp_buf onError;
    jpeg_error_mgr errors;
    jpeg_decompress_struct jpeg{.err = jpeg_std_error(&errors), .client_data = &onError};
    errors.error_exit = fail;
    errors.emit_message = [](j_common_ptr common, int level) {
        if (level < 0) fail(common);   // a warning means damaged data
    };
    jpeg_progress_mgr progress{.progress_monitor = [](j_common_ptr common) {
        if (reinterpret_cast<j_decompress_ptr>(common)->input_scan_number > maxScans) fail(common);
    }};
    // Errors in the calls below jump back here, so this must come before them. The struct starts
    // zeroed, which lets the destroy call cope with a failure during creation.
    if (setjmp(onError)) {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    // jpeg_create_decompress clears the struct except for err and client_data, so progress has to
    // be set after it.
    jpeg.progress = &progress;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    bool fits = Allocate(image, jpeg.image_width, jpeg.image_height);
    // jpeg_read_header picks a default output colour space, so this must follow it and precede
    // jpeg_start_decompress.
    jpeg.out_color_space = JCS_EXT_RGBA;
    if (fits) jpeg_start_decompress(&jpeg);
    while (fits && jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = &image.pixels[size_t{4} * jpeg.output_width * jpeg.output_scanline];
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
    return fits;
}

}   // namespace

std::optional<Image> Image::Decode(std::string_view file) {
    Image image;
    if (file.starts_with("\xFF\xD8") ? DecodeJpeg(file, image) : DecodePng(file, image)) return image;
    return {};
}

}   // namespace engine
