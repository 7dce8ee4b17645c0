#pragma once

#include <set>
#include <string>
#include <vector>

namespace Tarrowby {

// Looks for slips of the pen which the game would take without a word: a key that nothing reads, an expression that
// can't be read, the name of something that isn't there. Each is a line that names its place. Where only some files
// have changed, the others are not looked through for slips of their own.
std::vector<std::string> FindSlips(const std::set<std::string> &changed = {});
// Tells them on the console.
void CheckContent();
// The same, unless neither the content nor the program has changed since it last found none: a player needn't wait for
// it at each start.
void CheckChangedContent();

}
