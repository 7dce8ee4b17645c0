#pragma once

#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// Looks for slips that no loader minds, such as a reward that there isn't, in the files that have changed, and for what
// is in their way elsewhere. Each is a line that begins with its file: "levels/002.json:4: ...". The program sets it,
// since it also knows what the game's code names. It takes its time, and may run on another thread.
inline std::vector<std::string> (*FindContentSlips)(const std::set<std::string> &changed) = nullptr;

}
