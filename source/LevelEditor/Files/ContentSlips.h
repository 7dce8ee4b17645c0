#pragma once

#include <string>
#include <vector>

namespace LevelEditor {

// Looks through the whole content for slips that no loader minds, such as a reward that there isn't. Each is a line
// that begins with its file: "levels/002.json:4: ...". The program sets it, since it also knows what the game's code
// names. It takes its time, and may run on another thread.
inline std::vector<std::string> (*FindContentSlips)() = nullptr;

}
