#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// Rewrites content files in the form of Foundation/ContentText.h, and names those that were not in it. A folder stands
// for all files below it, and nothing for all content. False when a file can't be read; the others are done all the
// same.
bool FormatContent(const std::vector<std::string> &places);

}
