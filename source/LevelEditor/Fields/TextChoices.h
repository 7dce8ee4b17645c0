#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace LevelEditor {

// Marks a text field with the choices that the inspector offers for it.
struct TextChoices {
    std::vector<std::string> (*names)();
};

// Marks a class of the workbench's configuration with named lists of choices for the game's text fields. The fields
// refer to them by name, in ObjectEditorChoices, since the game doesn't know the workbench.
struct TextSources {
    std::vector<std::pair<std::string_view, TextChoices>> choices;
};

}
