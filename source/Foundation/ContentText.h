#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Foundation {

// The text of a content file. All that write such files use this, so that equal trees have equal texts, and a diff
// shows only what has changed. What fits on a line stands on one; otherwise each entry has its own line, and so have
// the rows of a board. A whole number is written as 5, whether it was read from 5 or 5.0. A tree that holds objects is
// an ArgumentError.
std::string ToContentText(const Value &tree);

}

using namespace Foundation;
