#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Uri.h"

#include <string>
#include <string_view>

// Digests as peers and stored data expect them, and short forms of texts.
namespace Kelvane::CommonSdk::StringUtils {

// In lower-case hexadecimal digits; ToMd5 gives upper-case ones, as the names of cached files have them.
std::string MD5(std::string_view value);
std::string ToMd5(ByteView bytes);
// In upper-case hexadecimal digits.
std::string HmacSha256(std::string_view value, std::string_view key = {});

// Anything but an absolute address is a FormatError.
inline Uri ToUri(std::string_view text) { return Uri(text); }

// Whether it is empty or has only white space.
bool IsNullOrWhiteSpace(std::string_view value);

// At most that many characters: the text from the offset on, or as much as fits, with "..." where something is missing.
// Less than 4 of them, or less than 7 with an offset that is used, is an OutOfRangeError.
std::string Abbreviate(std::string_view text, int offset, int maxWidth);

}
