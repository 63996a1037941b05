// A page's file is a series of LZ4-compressed strips, each preceded by its length in bytes. The last may have fewer rows.
// The strips of one band are decompressed in parallel.

#include "platform/graphics/page_reader.h"

#include <lz4.h>

#include <array>
#include <atomic>

#include "platform/base/parallel.h"
#include "platform/io/json.h"

namespace engine {

namespace {

constexpr int stripRows = 64;   // must match tools/atlas
constexpr int stripsPerBand = 8;

// Kept, since fresh memory costs more than decompressing into it.
std::array<std::vector<char>, stripsPerBand> compressed;
std::vector<char> texels;

}   // namespace

PageReader::PageReader(const AtlasPage& page) : page(page), stream(page.file, std::ios::binary) {
    if (!stream) throw DataError(page.file.string() + ": cannot read file");
}

bool PageReader::Next() {
    row += rowCount;
    rowCount = std::min(stripsPerBand * stripRows, page.height - row);
    if (rowCount <= 0) return false;
    const size_t stripSize = size_t{4} * page.width * stripRows, bandSize = size_t{4} * page.width * rowCount;
    const size_t stripCount = (bandSize + stripSize - 1) / stripSize;
    if (texels.size() < bandSize) texels.resize(bandSize);
    for (size_t strip = 0; strip < stripCount; ++strip) {
        uint32_t length = 0;
        stream.read(reinterpret_cast<char*>(&length), sizeof length);
        compressed[strip].resize(std::min<size_t>(length, LZ4_COMPRESSBOUND(stripSize)));
        stream.read(compressed[strip].data(), std::ssize(compressed[strip]));
    }
    std::atomic<bool> isIntact = stream.good();
    ParallelFor(stripCount, [&](size_t strip) {
        const std::vector<char>& source = compressed[strip];
        const auto size = static_cast<int>(std::min(stripSize, bandSize - strip * stripSize));
        if (LZ4_decompress_safe(source.data(), &texels[strip * stripSize], static_cast<int>(source.size()), size) !=
            size)
            isIntact = false;
    });
    if (!isIntact) throw DataError(page.file.string() + ": corrupt; build the 'art' target");
    return true;
}

const uint8_t* PageReader::Texels() const { return reinterpret_cast<const uint8_t*>(texels.data()); }

}   // namespace engine
