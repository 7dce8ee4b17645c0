#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// Rewrites content files in the form of Foundation/ContentText.h, and prints the names of those that change. A folder
// stands for all files below it; without places all content is rewritten. Returns false if a file can't be read, after
// rewriting the others.
bool FormatContent(const std::vector<std::string> &places);

}
