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

// Lists of choices that the game's text fields refer to by name, with ObjectEditorChoices, since the game can't use the
// workbench's code. Add new lists in PexlarConfigBoardInspector::Describe.
struct TextSources {
    std::vector<std::pair<std::string_view, TextChoices>> choices;
};

}
