/*
 * Converts between UTF-8 and other character sets by way of ICU's UTF-16 strings. DecodeText and
 * ToBytes each open a converter for the one call, which closes itself on return.
 */
#include "Foundation/Charset.h"

#include "Foundation/Errors.h"
#include "Foundation/Numbers.h"

#include <unicode/ucnv.h>
#include <unicode/unistr.h>

namespace Foundation {

static icu::LocalUConverterPointer ConverterFor(std::string_view charset) {
    UErrorCode status = U_ZERO_ERROR;
    // ICU would take a name with a slash for the path of a file, and read options after a comma.
    const bool isName = !charset.empty() && charset.find_first_of("/\\,") == charset.npos;
    // A null name would make ICU open its default converter, so a refused name skips ucnv_open
    // altogether. The copy supplies the terminating zero that a string_view may lack.
    icu::LocalUConverterPointer converter(isName ? ucnv_open(std::string(charset).c_str(), &status) : nullptr);
    if (converter.isNull())
        throw ArgumentError("Unknown character set: " + std::string(charset));
    return converter;
}

std::string DecodeText(ByteView bytes, std::string_view charset) {
    const icu::LocalUConverterPointer converter = ConverterFor(charset);
    UErrorCode status = U_ZERO_ERROR;
    std::string text;
    icu::UnicodeString(bytes.Text().data(), Checked<int32_t>(bytes.size()), converter.getAlias(), status)
        .toUTF8String(text);
    return text;
}

Bytes ToBytes(std::string_view text, std::string_view charset) {
    const icu::LocalUConverterPointer converter = ConverterFor(charset);
    const auto units = icu::UnicodeString::fromUTF8({text.data(), Checked<int32_t>(text.size())});
    // Reserves room for the worst case, counted in UTF-16 units, so that one pass is enough. The
    // resize then cuts the buffer to the length that extract returns.
    Bytes bytes(UCNV_GET_MAX_BYTES_FOR_STRING(size_t(units.length()), ucnv_getMaxCharSize(converter.getAlias())));
    UErrorCode status = U_ZERO_ERROR;
    bytes.resize(units.extract(reinterpret_cast<char *>(bytes.data()), Checked<int32_t>(bytes.size()),
                               converter.getAlias(), status));
    return bytes;
}

}
