#include "CommonSdk/Utils/StringUtils.h"

#include "Foundation/Errors.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk::StringUtils {

std::string MD5(std::string_view value) { return ToHex(Md5(value)); }

std::string ToMd5(ByteView bytes) { return ToHex(Md5(bytes), LetterCase::Upper); }

std::string HmacSha256(std::string_view value, std::string_view key) {
    return ToHex(Foundation::HmacSha256(value, key), LetterCase::Upper);
}

bool IsNullOrWhiteSpace(std::string_view value) { return Trim(value).empty(); }

std::string Abbreviate(std::string_view text, int offset, int maxWidth) {
    if (maxWidth < 4)
        throw OutOfRangeError("Minimum abbreviation width is 4");
    const std::u32string characters = ToUtf32(text);
    const int length = int(characters.size());
    if (length <= maxWidth)
        return std::string(text);

    const int room = maxWidth - 3;
    const auto part = [&](int start, int count) { return ToUtf8(characters.substr(size_t(start), size_t(count))); };
    const int start = std::clamp(offset, 0, length - room);
    if (start < 5)
        return part(0, room) + "...";
    if (maxWidth < 7)
        throw OutOfRangeError("Minimum abbreviation width with offset is 7");
    if (start + room < length)
        return "..." + Abbreviate(part(start, length - start), 0, room);
    return "..." + part(length - room, room);
}

}
