#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace gs::data {

// Each element that is not null, as text. Anything but a list has none.
std::vector<std::string> TextsOf(const Value &list);
List ListOf(const std::vector<std::string> &texts);

}
