#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace LevelEditor {

// A mark on a field with a text: what the inspector offers for it.
struct TextChoices {
    std::vector<std::string> (*names)();
};

// A mark on a configuration: choices for fields of the game, which knows no workbench and names them by
// ObjectEditorChoices.
struct TextSources {
    std::vector<std::pair<std::string_view, TextChoices>> choices;
};

}
