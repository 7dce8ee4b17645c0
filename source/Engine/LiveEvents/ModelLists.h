#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// Which models there are: those that the content's lists name, or only the lists of this name, in whatever folder:
// "events/five-wins/FiveWins", "offers/lists/timeboxModels#starterPack". Any thread may ask.
std::vector<std::string> ListedModels(std::string_view list = "Models");

}
