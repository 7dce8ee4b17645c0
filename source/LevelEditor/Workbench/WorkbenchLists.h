#pragma once

#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include <string_view>

// The workbench's own lists, of asset types and of what can stand on a board, which others change while it is open.
namespace LevelEditor::WorkbenchLists {

// Trees, choosers and open dialogs know the entries by their addresses. Before a file is read anew, those that it has
// are put aside, for whoever still has one.
void KeepEntries(std::string_view path);
// What was made of the files is made anew, as when their assets have gone with the game.
void ForgetContent();
// False where none of these files configures the workbench. What was made of their former content is made anew.
bool TakeOver(const PexlarAssetPostprocessor::Paths &changed);

}
