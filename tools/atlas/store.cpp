#include "store.h"

#include <lz4hc.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

struct CutHeader {
    int left, top, width, height, bytes;
};

}   // namespace

Fingerprint& Fingerprint::Add(std::string_view text) {
    for (unsigned char letter : text) value = (value ^ letter) * 1099511628211u;
    value = (value ^ text.size()) * 1099511628211u;
    return *this;
}

std::string Fingerprint::Text() const {
    char text[17];
    std::snprintf(text, sizeof(text), "%016lx", static_cast<unsigned long>(value));
    return text;
}

void WriteWhole(const fs::path& file, std::string_view content) {
    fs::path fresh = file.string() + "." + std::to_string(getpid());
    std::ofstream stream(fresh, std::ios::binary);
    stream.write(content.data(), content.size());
    stream.close();
    if (!stream) throw std::runtime_error(fresh.string() + ": can't be written");
    fs::rename(fresh, file);
}

std::string Compress(const uint32_t* texels, size_t count) {
    int size = static_cast<int>(count * 4);
    std::string packed(LZ4_compressBound(size), '\0');
    packed.resize(LZ4_compress_HC(reinterpret_cast<const char*>(texels), packed.data(), size,
                                  static_cast<int>(packed.size()), 6));
    return packed;
}

void Store::Prepare(const Work& work) const {
    if (fs::exists(folder / work.fingerprint)) return;
    std::string content;
    const Treatment& treatment = work.treatment;
    bool trim = !treatment.onCanvas && !treatment.tilesDown && !treatment.tilesAcross;
    for (const Cut& cut : Render(work.drawing, trim)) {
        std::string packed = Compress(cut.image.texels.data(), cut.image.texels.size());
        CutHeader header{cut.left, cut.top, cut.image.width, cut.image.height, static_cast<int>(packed.size())};
        content.append(reinterpret_cast<const char*>(&header), sizeof(header)).append(packed);
    }
    WriteWhole(folder / work.fingerprint, content);
}

std::vector<Cut> Store::Load(const Work& work) const {
    std::ifstream stream(folder / work.fingerprint, std::ios::binary);
    std::vector<Cut> cuts;
    for (CutHeader header; stream.read(reinterpret_cast<char*>(&header), sizeof(header));) {
        std::string packed(header.bytes, '\0');
        stream.read(packed.data(), header.bytes);
        Cut cut{header.left, header.top, Image(header.width, header.height)};
        int size = static_cast<int>(cut.image.texels.size() * 4);
        char* texels = reinterpret_cast<char*>(cut.image.texels.data());
        if (LZ4_decompress_safe(packed.data(), texels, header.bytes, size) != size) break;
        cuts.push_back(std::move(cut));
    }
    if (cuts.size() == work.drawing.cuttings.size()) return cuts;
    fs::remove(folder / work.fingerprint);
    throw std::runtime_error((folder / work.fingerprint).string() + ": was damaged; build again");
}
