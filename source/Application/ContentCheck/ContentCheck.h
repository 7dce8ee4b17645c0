#pragma once

#include <set>
#include <string>
#include <vector>

namespace Tarrowby {

// Finds slips that the game would silently accept: a key that nothing reads, an invalid expression, an unknown name.
// Each is one line with its file and line number. If `changed` names files, most checks only go through these.
std::vector<std::string> FindSlips(const std::set<std::string> &changed = {});
// Reports the slips in the content on the console.
void CheckContent();
// Calls CheckContent(), but only if the content or the program has changed since a check that found no slips, so that a
// player needn't wait for it at each start.
void CheckChangedContent();

}
