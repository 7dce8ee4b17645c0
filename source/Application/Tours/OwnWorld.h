#pragma once

#include <filesystem>

namespace Tarrowby {

// For a copy of the process that has only just begun: what it changes in the folder, and whom it talks to on this
// machine, other processes don't notice.
void LiveInWorldOfItsOwn(const std::filesystem::path &folder);

}
