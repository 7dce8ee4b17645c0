#pragma once

#include <cstdint>

namespace LevelEditor {

// On a field with a text: it may have several lines, and so many are seen in an inspector.
struct TextLines {
    int32_t Count = 4;
};

}
