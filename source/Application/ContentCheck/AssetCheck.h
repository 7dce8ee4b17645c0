#pragma once

#include "Application/ContentCheck/KnownNames.h"

#include <functional>

namespace Tarrowby {

// Tells of fields that the assets' classes don't have, of values that don't fit them, and of references to nothing: in
// the files that have changed, and in those that name them.
void CheckAssets(const KnownNames &known, const std::function<bool(const KnownNames::File &)> &hasChanged);

}
