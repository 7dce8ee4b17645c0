#pragma once

#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// Finds slips that no loader reports, such as rewards that don't exist, in the changed files and in others that clash
// with them. Returns a line for each, such as "levels/002.json:4: ...". Null until the application sets it, since the
// search also needs the names in the game's code. It is slow, and may run on another thread.
inline std::vector<std::string> (*FindContentSlips)(const std::set<std::string> &changed) = nullptr;

}
