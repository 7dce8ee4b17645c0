#pragma once

#include <filesystem>
#include <vector>

namespace Tarrowby {

// Hides from other processes what this one changes in these folders from now on, and whom it talks to on this machine.
// Call it right after the process was forked. The first folder also holds the copies of all folders.
void LiveInWorldOfItsOwn(const std::vector<std::filesystem::path> &folders);

}
