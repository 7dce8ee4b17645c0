#pragma once

#include "Foundation/Bytes.h"

namespace Foundation {

// Decodes bytes in a character set such as "ISO-8859-1". Invalid bytes become U+FFFD. An unknown character set is an
// ArgumentError.
std::string DecodeText(ByteView bytes, std::string_view charset = "UTF-8");
// Encodes a text in a character set. A character that the set lacks is replaced by a substitute.
Bytes ToBytes(std::string_view text, std::string_view charset = "UTF-8");

}

using namespace Foundation;
