#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// Marks a model with the scores that it counts by itself; all others are counted by coordinators. The check of the
// calendar tells of a score that nobody counts, since its prizes never come.
//
//     type.Base<BaseTBGemModel>().Mark(EventSettings().Reads<CollectionV2Data>()).Mark(EventScores{{"piece"}});
struct EventScores {
    std::vector<std::string> names;
};

}
