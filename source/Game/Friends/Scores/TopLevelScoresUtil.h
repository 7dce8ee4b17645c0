#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class IBiscaneWalkQuestModel;

// Ranks the player among his friends from the social network. There is no ranking while he is logged out of the
// network.
struct TopLevelScoresUtil {
    static constexpr std::string_view SCORES = "scores", DATA = "data";

    // Ids in the social network with their scores, the best first.
    using Ranking = std::vector<std::pair<std::string, int32_t>>;

    // The ranking in a level of the map, or nullopt if no friend has a score. Includes the player even without one, and
    // puts him behind friends with the same score.
    static std::optional<Ranking> GetTopLevelScores(int32_t level, int32_t count);
    // The ranking in a level of the Biscane walk. It includes the player only if he has a score.
    static std::optional<Ranking> GetQuestTopLevelScores(const IBiscaneWalkQuestModel &questModel, int32_t currentLevel,
                                                         int32_t count);
    static std::optional<Ranking> GetQuestTopTotalScores(const IBiscaneWalkQuestModel *questModel, int32_t count);
};

}
