#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// Returns the paths of models, such as "events/five-wins/FiveWins" or "offers/lists/timeboxModels#starterPack". They
// come from all of the content's lists with names that end in `list`. Safe to call on any thread.
std::vector<std::string> ListedModels(std::string_view list = "Models");

}
