#pragma once

#include <filesystem>
#include <vector>

namespace Tarrowby {

// Gives this process its own copies of these folders, and a local network of its own, so that it and other processes
// don't disturb each other. Call it right after the process was forked. The copies are kept in the memory. Other
// processes only see a new empty folder "own-world" in the first folder.
void LiveInWorldOfItsOwn(const std::vector<std::filesystem::path> &folders);

}
