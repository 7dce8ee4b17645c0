#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

// Returns the paths of the models in all of the content's lists whose file names end in `list`:
// "events/five-wins/FiveWins", "offers/lists/timeboxModels#starterPack". Safe to call on any thread.
std::vector<std::string> ListedModels(std::string_view list = "Models");

}
