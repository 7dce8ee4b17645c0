#pragma once

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Foundation/Culture.h"
#include "Foundation/Geometry.h"

// Values that the tools of the workbench share.
namespace LevelEditor::PexlarUtils {

// The choice in a combo box that chooses nothing, and the one that is drawn as a line.
inline constexpr std::string_view NULL_COMBO_SELECTION = "<None>";
inline constexpr std::string_view COMBO_SEPARATOR = Norvex::comboSeparator;
// Stands for no cell of a board.
inline constexpr Vector2Int NEGATIVE_VECTOR2INT{-100, -100};
// The culture in which numbers are written, whatever this machine is set to.
inline constexpr std::string_view WESTERN_CULTURE = Foundation::cultureName;

}
