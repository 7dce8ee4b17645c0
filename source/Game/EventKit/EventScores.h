#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// Marks a model with the scores that it counts by itself; all others are counted by coordinators. The check of the
// calendar reports scores that nothing counts, since their prizes could never be won.
//
//     type.Base<BaseTBGemModel>().Mark(EventSettings().Reads<CollectionV2Data>()).Mark(EventScores{{"piece"}});
struct EventScores {
    std::vector<std::string> names;
};

}
