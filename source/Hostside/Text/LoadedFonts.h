#pragma once

#include "Hostside/Text/Font.h"

namespace Hostside {

// All fonts that were loaded from files and still exist, the oldest first.
std::vector<Ref<Font>> LoadedFonts();

}

using namespace Hostside;
