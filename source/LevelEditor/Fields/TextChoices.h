#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace LevelEditor {

// A mark on a field with a text: the choices that the inspector offers for it.
struct TextChoices {
    std::vector<std::string> (*names)();
};

// A mark on a configuration: the choices for fields of the game. The game doesn't know the workbench, so its fields
// only name their choices, by ObjectEditorChoices.
struct TextSources {
    std::vector<std::pair<std::string_view, TextChoices>> choices;
};

}
