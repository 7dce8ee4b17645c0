#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Foundation {

// The text of a content file. There is one for each tree, so that a change shows just what is new: whoever writes such
// a file, prints it with this. What fits on a line stands on one, else each entry has its own, and so have the rows of
// a board. A whole number is 5, whether it was read from 5 or 5.0. A tree that holds objects is an ArgumentError.
std::string ToContentText(const Value &tree);

}

using namespace Foundation;
