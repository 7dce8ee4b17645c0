#pragma once

#include <filesystem>
#include <vector>

namespace Tarrowby {

// Gives this process its own copies of these folders, and a local network of its own, so that it and other processes
// don't disturb each other. Call it right after the process was forked. All the copies lie in the first folder.
void LiveInWorldOfItsOwn(const std::vector<std::filesystem::path> &folders);

}
