#pragma once

namespace LevelEditor::PexlarUtils {

// Gives the configuration in use the folder that the user has for himself, below its workspace. Nothing happens while
// he has no name, or where there is one already.
void TrySetupUserSandbox();

}
