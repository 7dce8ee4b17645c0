#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Foundation {

// Returns the text of a content file. Write all such files with this: equal trees have equal texts, so a diff shows
// only what has changed. What fits on a line stands on one; otherwise each entry has its own line, and so have the rows
// of a board. Whole numbers have no point: 5.0 is written as 5. Throws an ArgumentError if the tree holds objects.
std::string ToContentText(const Value &tree);

}

using namespace Foundation;
