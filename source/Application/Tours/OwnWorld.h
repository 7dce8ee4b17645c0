#pragma once

#include <filesystem>
#include <vector>

namespace Tarrowby {

// For a copy of the process that has only just begun: what it changes in these folders, and whom it talks to on
// this machine, other processes don't notice. The first one is the process's own.
void LiveInWorldOfItsOwn(const std::vector<std::filesystem::path> &folders);

}
