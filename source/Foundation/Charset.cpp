#include "Foundation/Charset.h"

#include "Foundation/Errors.h"
#include "Foundation/Numbers.h"

#include <unicode/ucnv.h>
#include <unicode/unistr.h>

namespace Foundation {

std::string DecodeText(ByteView bytes, std::string_view charset) {
    UErrorCode status = U_ZERO_ERROR;
    // The library would look for a file under any other name.
    const bool isName = !charset.empty() && charset.find_first_of("/\\,") == charset.npos;
    const icu::LocalUConverterPointer converter(isName ? ucnv_open(std::string(charset).c_str(), &status) : nullptr);
    if (converter.isNull())
        throw ArgumentError("Unknown character set: " + std::string(charset));
    std::string text;
    icu::UnicodeString(bytes.Text().data(), Checked<int32_t>(bytes.size()), converter.getAlias(), status)
        .toUTF8String(text);
    return text;
}

}
