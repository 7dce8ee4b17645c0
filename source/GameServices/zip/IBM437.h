#pragma once

#include "Foundation/Bytes.h"

namespace gs::zip {

// Code page 437, in which archives name their entries unless they say UTF-8. Each byte is one character.
class IBM437 {
public:
    static std::string GetString(ByteView bytes);
    // Drops characters that the code page lacks.
    static Bytes GetBytes(std::string_view text);
};

}
