#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace gs::data {

// Returns each element that is not null, as text. Returns nothing if the value is not a list.
std::vector<std::string> TextsOf(const Value &list);
List ListOf(const std::vector<std::string> &texts);

}
