#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class IBiscaneWalkQuestModel;

// Ranks the player among his friends from the social network. There is no ranking while he is not logged in to that.
struct TopLevelScoresUtil {
    static constexpr std::string_view SCORES = "scores", DATA = "data";

    // Ids of the network with their scores, the best first.
    using Ranking = std::vector<std::pair<std::string, int32_t>>;

    // None where no friend has a score. The player is in it also without one, and behind those whom he only equals.
    static std::optional<Ranking> GetTopLevelScores(int32_t level, int32_t count);
    // In those of the walk he is only with a score.
    static std::optional<Ranking> GetQuestTopLevelScores(const IBiscaneWalkQuestModel &questModel, int32_t currentLevel,
                                                         int32_t count);
    static std::optional<Ranking> GetQuestTopTotalScores(const IBiscaneWalkQuestModel *questModel, int32_t count);
};

}
