#pragma once

namespace LevelEditor::PexlarUtils {

// Gives the configuration in use the folder that the user has for himself, below its workspace. Does nothing if the
// user has no name, or if there is such a folder already.
void TrySetupUserSandbox();

}
