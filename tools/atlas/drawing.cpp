// Reads an SVG file and rasterizes it with librsvg: once as a whole, and once for each top-level group with an id, so
// that the game can move the parts separately. A minimal tag scanner reads the ids and pivots, which librsvg doesn't
// expose.

#include "drawing.h"

#include <librsvg/rsvg.h>

#include <charconv>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace {

// The value of an attribute in a tag such as <g id="Worker1-body" data-pivot="0,-14.3">.
std::string_view Attribute(std::string_view tag, std::string_view name) {
    // The space and the quote make the whole name match, so "id" isn't found in data-id="...". A
    // missing attribute gives the same empty view as an empty one.
    std::string start = " " + std::string(name) + "=\"";
    size_t found = tag.find(start);
    if (found == tag.npos) return {};
    tag.remove_prefix(found + start.size());
    return tag.substr(0, tag.find('"'));
}

// Skips whatever doesn't start a number, one character at a time, so "0,-14.3" gives 0 and -14.3.
// Callers check the count.
std::vector<float> ParseNumbers(std::string_view text) {
    std::vector<float> numbers;
    for (const char *cursor = text.data(), *end = cursor + text.size(); cursor < end;) {
        float number = 0;
        auto [next, error] = std::from_chars(cursor, end, number);
        if (error == std::errc()) numbers.push_back(number);
        cursor = error == std::errc() ? next : cursor + 1;
    }
    return numbers;
}

// Calls `callback` for the root tag and for each of its direct children.
template <typename Callback>
void ForEachTopLevelTag(std::string_view text, Callback callback) {
    // The number of open elements: the root tag is seen at 0 and its children at 1. After a child
    // <g> it is 2, so nested tags are passed over until </g> brings it back to 1.
    int depth = 0;
    for (size_t start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        bool comment = text.substr(start).starts_with("<!--");
        // A comment ends only at "-->", so tags inside it don't count. Other tags end at the first
        // ">", so attribute values must not contain one.
        size_t end = text.find(comment ? "-->" : ">", start);
        if (end == text.npos) return;
        std::string_view tag = text.substr(start, end - start);
        start = end;
        if (comment || tag.starts_with("<?") || tag.starts_with("<!")) continue;
        if (tag.starts_with("</")) {
            --depth;
            continue;
        }
        if (depth <= 1) callback(tag);
        // The tag was cut before its ">", so a self-closing one ends with the slash and opens no
        // level.
        if (!tag.ends_with('/')) ++depth;
    }
}

// Ids start with the file name; those of Ships/Valiant/1 start with "Valiant-1".
std::string PartName(const std::string& drawing, const std::string& id) {
    // For Ships/Valiant/1, `file` is "1-" and `folder` becomes "Valiant-", so the id
    // "Valiant-1-body" gives Ships/Valiant/1/body. Without a slash, npos + 1 is 0 and the whole
    // name counts as the file.
    size_t slash = drawing.rfind('/');
    std::string file = drawing.substr(slash + 1) + "-";
    std::string folder = drawing.substr(0, slash);
    folder = folder.substr(folder.rfind('/') + 1) + "-";
    for (const std::string& start : {file, folder + file}) {
        if (id.starts_with(start)) return drawing + "/" + id.substr(start.size());
    }
    throw std::runtime_error("id " + id + " must start with the file name");
}

void ReadBorders(Drawing& drawing) {
    size_t found = drawing.text.find("Nine-slice, from the edges:");
    if (found == std::string::npos) return;
    std::string_view text = drawing.text;
    // The numbers end at the first full stop, so they must be whole: left, top, right, bottom.
    auto numbers = ParseNumbers(text.substr(found, text.find('.', found) - found));
    if (numbers.size() != 4) throw std::runtime_error("a nine-slice needs four borders");
    drawing.borders = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

// The pivot is 0,0 for drawings centred on it, otherwise the centre of the view box.
void ReadViewBox(std::string_view root, Drawing& drawing) {
    auto numbers = ParseNumbers(Attribute(root, "viewBox"));
    if (numbers.size() != 4) throw std::runtime_error("the viewBox is missing");
    drawing.viewBox.min = {numbers[0], numbers[1]};
    // The last two numbers of a viewBox are its width and height, not a corner.
    drawing.viewBox.max = drawing.viewBox.min + Vec2{numbers[2], numbers[3]};
    // Only x decides: "-40 -40 80 80" has its pivot at 0,0, but "0 0 80 60" at 40,30. Groups start
    // from this pivot, so the root tag must be read before them.
    drawing.regions[0].pivot = numbers[0] < 0 ? Vec2{} : drawing.viewBox.Center();
}

void ReadGroup(std::string_view tag, Drawing& drawing) {
    std::string id(Attribute(tag, "id"));
    if (id.empty()) return;
    Region part{.name = PartName(drawing.name, id), .element = id, .pivot = drawing.regions[0].pivot};
    // Without exactly two numbers the part keeps the pivot of the whole drawing.
    if (auto pivot = ParseNumbers(Attribute(tag, "data-pivot")); pivot.size() == 2) part.pivot = {pivot[0], pivot[1]};
    // Compares text, so "0.0" doesn't count as hidden.
    part.hidden = Attribute(tag, "opacity") == "0";
    drawing.regions.push_back(std::move(part));
}

struct Unreference {
    void operator()(void* object) const { g_object_unref(object); }
};
using Handle = std::unique_ptr<RsvgHandle, Unreference>;

Handle Open(const Drawing& drawing) {
    GError* error = nullptr;
    Handle handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.text.data()), drawing.text.size(), &error));
    if (!handle) throw std::runtime_error(error->message);
    return handle;
}

// A style sheet overrides a group's opacity attribute.
void ShowHidden(const Drawing& drawing, RsvgHandle* handle) {
    // For a hidden Worker1-body this gives "#Worker1-body{opacity:1}".
    std::string style;
    for (const Region& part : drawing.regions) {
        if (part.hidden) style += "#" + part.element + "{opacity:1}";
    }
    rsvg_handle_set_stylesheet(handle, reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
}

// Cairo stores BGRA.
uint32_t BgraToRgba(uint32_t texel) { return (texel & 0xFF00FF00) | (texel >> 16 & 0xFF) | (texel & 0xFF) << 16; }

Image Rasterize(RsvgHandle* handle, const Region& region, Vec2 viewBox) {
    // Parts get the viewport of the whole drawing too, so they land where they are in it and all
    // offsets share one origin.
    RsvgRectangle viewport{0, 0, viewBox.x * region.texelsPerPixel, viewBox.y * region.texelsPerPixel};
    // Rounds up to keep a partly covered last row or column: 33.3 pixels at 2 texels each make 67.
    int width = std::ceil(viewport.width), height = std::ceil(viewport.height);
    Image image(width, height);
    // Cairo draws straight into the texels, which start out transparent, so `image` must outlive
    // the surface.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(image.texels.data()), CAIRO_FORMAT_ARGB32, width, height, width * 4);
    cairo_t* canvas = cairo_create(surface);
    GError* error = nullptr;
    bool rendered = region.element.empty()
                        ? rsvg_handle_render_document(handle, canvas, &viewport, &error)
                        : rsvg_handle_render_layer(handle, canvas, ("#" + region.element).c_str(), &viewport, &error);
    cairo_destroy(canvas);
    cairo_surface_destroy(surface);
    // Thrown only after the canvas and the surface are released.
    if (!rendered) throw std::runtime_error(error->message);
    // Swaps red and blue: 0xFF112233 becomes 0xFF332211.
    for (uint32_t& texel : image.texels) texel = BgraToRgba(texel);
    return image;
}

// Keeps one transparent texel on each side, which antialiases the edge when the sprite rotates.
Raster Trim(const Image& image) {
    // The bounds start inside out, so `right` stays negative if no texel is visible.
    int left = image.width, top = image.height, right = -1, bottom = -1;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            if (image.At(x, y) == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            // Rows come in rising order, so the latest one is the lowest.
            top = std::min(top, y), bottom = y;
        }
    }
    // An empty part still gets a texel, so that every region has a raster.
    if (right < 0) return {0, 0, Image(1, 1)};
    // The bounds are inclusive, so the size is the difference plus 1, plus 2 for the margin:
    // columns 5 to 9 give a width of 7 and an offset of 4. The offset is -1 if the drawing touches
    // the edge.
    Raster raster{left - 1, top - 1, Image(right - left + 3, bottom - top + 3)};
    for (int y = top; y <= bottom; ++y) {
        std::copy_n(&image.texels[size_t(y) * image.width + left], right - left + 1, &raster.image.At(1, y - top + 1));
    }
    return raster;
}

}   // namespace

// A file that can't be opened gives an empty string, not an exception.
std::string ReadFile(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

Drawing ReadDrawing(const std::filesystem::path& file, const std::string& name) {
    // The region of the whole drawing must exist before the scan, because ReadViewBox and
    // ReadGroup use its pivot.
    Drawing drawing{.name = name, .text = ReadFile(file), .regions = {{.name = name}}};
    try {
        ForEachTopLevelTag(drawing.text, [&](std::string_view tag) {
            if (tag.starts_with("<svg ")) ReadViewBox(tag, drawing);
            if (tag.starts_with("<g ")) ReadGroup(tag, drawing);
        });
        ReadBorders(drawing);
        // ReadViewBox only counts the numbers, so a width of zero or less is caught here.
        if (drawing.viewBox.Size().x <= 0) throw std::runtime_error("no <svg> element with a valid viewBox");
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    return drawing;
}

// The rasters come in the order of drawing.regions, so an index into one fits the other.
std::vector<Raster> Render(const Drawing& drawing, bool trimWhole) {
    Vec2 viewBox = drawing.viewBox.Size();
    std::vector<Raster> rasters;
    Handle handle = Open(drawing);
    Image whole = Rasterize(handle.get(), drawing.regions[0], viewBox);
    rasters.push_back(trimWhole ? Trim(whole) : Raster{0, 0, std::move(whole)});
    // Must follow the rendering of the whole, or the hidden parts would show up in it. They are
    // only made visible for their own rasters.
    ShowHidden(drawing, handle.get());
    for (size_t part = 1; part < drawing.regions.size(); ++part) {
        rasters.push_back(Trim(Rasterize(handle.get(), drawing.regions[part], viewBox)));
    }
    return rasters;
}
