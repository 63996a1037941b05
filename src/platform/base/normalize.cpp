/*
 * Decodes UTF-8 into ICU's string type, composes it and encodes it again.
 */
#include "platform/base/normalize.h"

#include <unicode/normalizer2.h>

namespace engine {

std::string NormalizeText(std::string_view text) {
    icu::UnicodeString decoded = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
    UErrorCode status = U_ZERO_ERROR;
    // Without a composer, the text is returned uncomposed rather than lost.
    if (const icu::Normalizer2* composer = icu::Normalizer2::getNFCInstance(status))
        decoded = composer->normalize(decoded, status);
    std::string result;
    return decoded.toUTF8String(result);
}

}   // namespace engine
