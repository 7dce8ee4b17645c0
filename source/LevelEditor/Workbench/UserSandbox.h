#pragma once

namespace LevelEditor::PexlarUtils {

// Sets userSandboxFolder of the configuration in use to the user's own folder in the workspace. Does nothing if the
// user has no name, or if userSandboxFolder is set already.
void TrySetupUserSandbox();

}
