#pragma once

#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include <string_view>

// The workbench's lists of asset types and of what can stand on a board. They follow changes of their files while the
// workbench is open.
namespace LevelEditor::WorkbenchLists {

// Called before a file is read again. Keeps its entries alive, since trees, choosers and open dialogs point to them.
void KeepEntries(std::string_view path);
// Clears all that was made from the files, for instance when their assets were unloaded with the game.
void ForgetContent();
// Reads changed files of the workbench's configuration again. Returns false if none of the paths is such a file.
bool TakeOver(const PexlarAssetPostprocessor::Paths &changed);

}
