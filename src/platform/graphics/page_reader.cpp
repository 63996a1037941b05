// A page's file is a series of LZ4-compressed strips, each preceded by its length in bytes. The last may have fewer rows.

#include "platform/graphics/page_reader.h"

#include <lz4.h>

#include "platform/io/json.h"

namespace engine {

namespace {

constexpr int stripRows = 64;   // must match tools/atlas

// Shared, since fresh memory costs more than decompressing into it.
std::vector<char> compressed, texels;

}   // namespace

PageReader::PageReader(const AtlasPage& page) : page(page), stream(page.file, std::ios::binary) {
    if (!stream) throw DataError(page.file.string() + ": cannot read file");
}

bool PageReader::Next() {
    row += rowCount;
    rowCount = std::min(stripRows, page.height - row);
    if (rowCount <= 0) return false;
    const int size = 4 * page.width * rowCount;
    uint32_t length = 0;
    stream.read(reinterpret_cast<char*>(&length), sizeof length);
    compressed.resize(std::min<uint32_t>(length, LZ4_compressBound(size)));
    stream.read(compressed.data(), compressed.size());
    texels.resize(size);
    if (!stream || LZ4_decompress_safe(compressed.data(), texels.data(), compressed.size(), size) != size)
        throw DataError(page.file.string() + ": corrupt; build the 'art' target");
    return true;
}

uint8_t* PageReader::Texels() { return reinterpret_cast<uint8_t*>(texels.data()); }

}   // namespace engine
