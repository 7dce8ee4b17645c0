#pragma once

#include <string>
#include <vector>

namespace LevelEditor {

// A mark on a field with a text: what the inspector offers for it.
struct TextChoices {
    std::vector<std::string> (*names)();
};

}
