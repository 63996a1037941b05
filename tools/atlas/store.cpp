#include "store.h"

#include <lz4hc.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

struct RasterHeader {
    int left, top, width, height, bytes;
};

}   // namespace

Fingerprint& Fingerprint::Add(std::string_view text) {
    for (unsigned char byte : text) value = (value ^ byte) * 1099511628211u;
    value = (value ^ text.size()) * 1099511628211u;
    return *this;
}

std::string Fingerprint::Hex() const {
    char text[17];
    std::snprintf(text, sizeof(text), "%016lx", static_cast<unsigned long>(value));
    return text;
}

void WriteFileAtomically(const fs::path& file, std::string_view content) {
    fs::path temporary = file.string() + "." + std::to_string(getpid());
    std::ofstream stream(temporary, std::ios::binary);
    stream.write(content.data(), content.size());
    stream.close();
    if (!stream) throw std::runtime_error(temporary.string() + ": cannot write the file");
    fs::rename(temporary, file);
}

std::string Compress(const uint32_t* texels, size_t count) {
    int size = static_cast<int>(count * 4);
    std::string packed(LZ4_compressBound(size), '\0');
    packed.resize(LZ4_compress_HC(reinterpret_cast<const char*>(texels), packed.data(), size,
                                  static_cast<int>(packed.size()), 6));
    return packed;
}

void RasterCache::Prepare(const Source& source) const {
    if (fs::exists(folder / source.fingerprint)) return;
    std::string content;
    const ImportSettings& settings = source.settings;
    bool trim = !settings.onCanvas && !settings.tilesVertically && !settings.tilesHorizontally;
    for (const Raster& raster : Render(source.drawing, trim)) {
        std::string packed = Compress(raster.image.texels.data(), raster.image.texels.size());
        RasterHeader header{raster.left, raster.top, raster.image.width, raster.image.height,
                            static_cast<int>(packed.size())};
        content.append(reinterpret_cast<const char*>(&header), sizeof(header)).append(packed);
    }
    WriteFileAtomically(folder / source.fingerprint, content);
}

std::vector<Raster> RasterCache::Load(const Source& source) const {
    std::ifstream stream(folder / source.fingerprint, std::ios::binary);
    std::vector<Raster> rasters;
    for (RasterHeader header; stream.read(reinterpret_cast<char*>(&header), sizeof(header));) {
        std::string packed(header.bytes, '\0');
        stream.read(packed.data(), header.bytes);
        Raster raster{header.left, header.top, Image(header.width, header.height)};
        int size = static_cast<int>(raster.image.texels.size() * 4);
        char* texels = reinterpret_cast<char*>(raster.image.texels.data());
        if (LZ4_decompress_safe(packed.data(), texels, header.bytes, size) != size) break;
        rasters.push_back(std::move(raster));
    }
    if (rasters.size() == source.drawing.regions.size()) return rasters;
    fs::remove(folder / source.fingerprint);
    throw std::runtime_error((folder / source.fingerprint).string() + ": removed a corrupt cache entry; build again");
}
