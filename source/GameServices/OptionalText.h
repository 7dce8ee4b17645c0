#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>

namespace gs {

// A text that may be missing, which on the wire is null and not the empty text.
using OptionalText = std::optional<std::string>;

inline Value ToValue(const OptionalText &text) { return text ? Value(*text) : Value(); }

}
