#pragma once

#include "Foundation/Bytes.h"

namespace Foundation {

// The text that bytes stand for in a character set such as "ISO-8859-1". Bytes that are none of its characters become
// U+FFFD; a name that is unknown is an ArgumentError.
std::string DecodeText(ByteView bytes, std::string_view charset = "UTF-8");
// The other way round. A character that the set lacks becomes its substitute.
Bytes ToBytes(std::string_view text, std::string_view charset = "UTF-8");

}

using namespace Foundation;
