#pragma once

#include <filesystem>
#include <vector>

namespace Tarrowby {

// Keeps this process and others from disturbing each other: it gets its own local network, and its own copies of these
// folders, which are gone when it ends. Call this right after the fork. This leaves an empty folder "own-world" in the
// first of the folders.
void LiveInWorldOfItsOwn(const std::vector<std::filesystem::path> &folders);

}
