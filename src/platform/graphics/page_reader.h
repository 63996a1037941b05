#pragma once

#include <cstdint>
#include <fstream>

#include "platform/graphics/atlas.h"

namespace engine {

// Reads an atlas page in horizontal strips from the top. Allocating memory for a whole page would take longer than
// reading it, and one strip is quick enough not to delay a frame.
class PageReader {
public:
    // The constructor and Next throw DataError, with the path, if the file is missing or corrupt.
    explicit PageReader(const AtlasPage& page);

    // Reads the next strip. Returns false after the last one.
    bool Next();
    int Row() const { return row; }   // first row of the current strip
    int RowCount() const { return rowCount; }
    // Premultiplied RGBA, row by row from the top left. All readers share one buffer, so use it before any Next.
    uint8_t* Texels();

private:
    AtlasPage page;
    std::ifstream stream;
    int row = 0, rowCount = 0;
};

}   // namespace engine
