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
    std::string start = " " + std::string(name) + "=\"";
    size_t found = tag.find(start);
    if (found == tag.npos) return {};
    tag.remove_prefix(found + start.size());
    return tag.substr(0, tag.find('"'));
}

std::vector<float> Numbers(std::string_view text) {
    std::vector<float> numbers;
    for (const char *place = text.data(), *end = place + text.size(); place < end;) {
        float number = 0;
        auto [next, error] = std::from_chars(place, end, number);
        if (error == std::errc()) numbers.push_back(number);
        place = error == std::errc() ? next : place + 1;
    }
    return numbers;
}

// Calls an operation with each tag that lies directly in the drawing's root, and with the root's own.
template <typename Operation>
void EachTopTag(std::string_view text, Operation operation) {
    int depth = 0;
    for (size_t start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        bool comment = text.substr(start).starts_with("<!--");
        size_t end = text.find(comment ? "-->" : ">", start);
        if (end == text.npos) return;
        std::string_view tag = text.substr(start, end - start);
        start = end;
        if (comment || tag.starts_with("<?") || tag.starts_with("<!")) continue;
        if (tag.starts_with("</")) {
            --depth;
            continue;
        }
        if (depth <= 1) operation(tag);
        if (!tag.ends_with('/')) ++depth;
    }
}

// Ids begin with the file's name; those of Ships/Valiant/1 with "Valiant-1".
std::string PartName(const std::string& drawing, const std::string& id) {
    size_t slash = drawing.rfind('/');
    std::string file = drawing.substr(slash + 1) + "-";
    std::string folder = drawing.substr(0, slash);
    folder = folder.substr(folder.rfind('/') + 1) + "-";
    for (const std::string& start : {file, folder + file}) {
        if (id.starts_with(start)) return drawing + "/" + id.substr(start.size());
    }
    throw std::runtime_error("the id " + id + " doesn't begin with the file's name");
}

void ReadBorders(Drawing& drawing) {
    size_t found = drawing.text.find("Nine-slice, from the edges:");
    if (found == std::string::npos) return;
    std::string_view text = drawing.text;
    auto numbers = Numbers(text.substr(found, text.find('.', found) - found));
    if (numbers.size() != 4) throw std::runtime_error("a nine-slice needs four borders");
    drawing.borders = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

// Drawings centred on 0,0 turn about it, the others about their middle.
void ReadFrame(std::string_view root, Drawing& drawing) {
    auto numbers = Numbers(Attribute(root, "viewBox"));
    if (numbers.size() != 4) throw std::runtime_error("the viewBox is missing");
    drawing.frame.min = {numbers[0], numbers[1]};
    drawing.frame.max = drawing.frame.min + Vec2{numbers[2], numbers[3]};
    drawing.cuttings[0].pivot = numbers[0] < 0 ? Vec2{} : drawing.frame.Middle();
}

void ReadGroup(std::string_view tag, Drawing& drawing) {
    std::string id(Attribute(tag, "id"));
    if (id.empty()) return;
    Cutting part{.name = PartName(drawing.name, id), .element = id, .pivot = drawing.cuttings[0].pivot};
    if (auto pivot = Numbers(Attribute(tag, "data-pivot")); pivot.size() == 2) part.pivot = {pivot[0], pivot[1]};
    part.hidden = Attribute(tag, "opacity") == "0";
    drawing.cuttings.push_back(std::move(part));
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

// A style sheet counts more than a group's own opacity.
void ShowHidden(const Drawing& drawing, RsvgHandle* handle) {
    std::string style;
    for (const Cutting& part : drawing.cuttings) {
        if (part.hidden) style += "#" + part.element + "{opacity:1}";
    }
    rsvg_handle_set_stylesheet(handle, reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
}

// Cairo keeps blue first.
uint32_t RedFirst(uint32_t texel) { return (texel & 0xFF00FF00) | (texel >> 16 & 0xFF) | (texel & 0xFF) << 16; }

Image Paint(RsvgHandle* handle, const Cutting& cutting, Vec2 frame) {
    RsvgRectangle all{0, 0, frame.x * cutting.texels, frame.y * cutting.texels};
    int width = std::ceil(all.width), height = std::ceil(all.height);
    Image image(width, height);
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(image.texels.data()), CAIRO_FORMAT_ARGB32, width, height, width * 4);
    cairo_t* canvas = cairo_create(surface);
    GError* error = nullptr;
    bool painted = cutting.element.empty()
                       ? rsvg_handle_render_document(handle, canvas, &all, &error)
                       : rsvg_handle_render_layer(handle, canvas, ("#" + cutting.element).c_str(), &all, &error);
    cairo_destroy(canvas);
    cairo_surface_destroy(surface);
    if (!painted) throw std::runtime_error(error->message);
    for (uint32_t& texel : image.texels) texel = RedFirst(texel);
    return image;
}

// One transparent texel stays on each side: it smooths the edge when the picture turns.
Cut Trim(const Image& image) {
    int left = image.width, top = image.height, right = -1, bottom = -1;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            if (image.At(x, y) == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = y;
        }
    }
    if (right < 0) return {0, 0, Image(1, 1)};
    Cut cut{left - 1, top - 1, Image(right - left + 3, bottom - top + 3)};
    for (int y = top; y <= bottom; ++y) {
        std::copy_n(&image.texels[size_t(y) * image.width + left], right - left + 1, &cut.image.At(1, y - top + 1));
    }
    return cut;
}

}   // namespace

std::string ReadWhole(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}

Drawing ReadDrawing(const std::filesystem::path& file, const std::string& name) {
    Drawing drawing{.name = name, .text = ReadWhole(file), .cuttings = {{.name = name}}};
    try {
        EachTopTag(drawing.text, [&](std::string_view tag) {
            if (tag.starts_with("<svg ")) ReadFrame(tag, drawing);
            if (tag.starts_with("<g ")) ReadGroup(tag, drawing);
        });
        ReadBorders(drawing);
        if (drawing.frame.Size().x <= 0) throw std::runtime_error("no drawing in it");
    } catch (const std::runtime_error& fault) {
        throw std::runtime_error(file.string() + ": " + fault.what());
    }
    return drawing;
}

std::vector<Cut> Render(const Drawing& drawing, bool trimWhole) {
    Vec2 frame = drawing.frame.Size();
    std::vector<Cut> cuts;
    Handle handle = Open(drawing);
    Image whole = Paint(handle.get(), drawing.cuttings[0], frame);
    cuts.push_back(trimWhole ? Trim(whole) : Cut{0, 0, std::move(whole)});
    ShowHidden(drawing, handle.get());
    for (size_t part = 1; part < drawing.cuttings.size(); ++part) {
        cuts.push_back(Trim(Paint(handle.get(), drawing.cuttings[part], frame)));
    }
    return cuts;
}
