#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// Reads all lists in the content whose file names end in `list`, and returns the models in them: paths such as
// "events/five-wins/FiveWins" or "offers/lists/timeboxModels#starterPack". Safe to call on any thread.
std::vector<std::string> ListedModels(std::string_view list = "Models");

}
