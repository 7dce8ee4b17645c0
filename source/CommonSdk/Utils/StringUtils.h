#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Uri.h"

#include <string>
#include <string_view>

// Digests in the forms that servers and stored data expect, and shortened texts.
namespace Kelvane::CommonSdk::StringUtils {

// Returns lower-case hexadecimal digits. ToMd5 returns upper-case ones, which the names of cached files have.
std::string MD5(std::string_view value);
std::string ToMd5(ByteView bytes);
// Returns upper-case hexadecimal digits.
std::string HmacSha256(std::string_view value, std::string_view key = {});

// Throws a FormatError unless the text is an absolute address.
inline Uri ToUri(std::string_view text) { return Uri(text); }

// Also true for an empty text.
bool IsNullOrWhiteSpace(std::string_view value);

// Shortens a longer text to maxWidth characters: what fits from about the offset on, with "..." where something is
// missing. Throws an OutOfRangeError if maxWidth is below 4, or below 7 when the text's beginning is left out.
std::string Abbreviate(std::string_view text, int offset, int maxWidth);

}
