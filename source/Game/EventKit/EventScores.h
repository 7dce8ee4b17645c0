#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// Marks a model with the scores that it counts itself; coordinators count the others. The calendar's check reports
// scores that nothing counts: nobody could win their prizes.
//
//     type.Base<BaseTBGemModel>().Mark(EventSettings().Reads<CollectionV2Data>()).Mark(EventScores{{"piece"}});
struct EventScores {
    std::vector<std::string> names;
};

}
