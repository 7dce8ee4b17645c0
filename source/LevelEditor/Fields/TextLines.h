#pragma once

#include <cstdint>

namespace LevelEditor {

// A mark on a field with a text: the text may have several lines, and an inspector shows this many.
struct TextLines {
    int32_t Count = 4;
};

}
