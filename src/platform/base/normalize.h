#pragma once

#include <string>
#include <string_view>

namespace engine {

// Converts UTF-8 to Unicode's composed form (NFC), so that texts that look the same have the same bytes whichever
// keyboard typed them. Invalid sequences become U+FFFD.
std::string NormalizeText(std::string_view text);

}   // namespace engine
