#pragma once

#include "Hostside/Text/Font.h"

namespace Hostside {

// All fonts that have come from files and are still there, the oldest first.
std::vector<Ref<Font>> LoadedFonts();

}

using namespace Hostside;
