/*
 * Builds rankings of the player and his friends for a map level, a quest level or a whole quest.
 * Each method first asks for the player's network id, then collects pairs of id and score, and
 * lets BestOf sort and cut them. As that sort is stable, the order in which entries are collected
 * decides ties. A result of nullopt means that no ranking can be made, while an empty one means
 * that nobody was left to list.
 */
#include "Game/Friends/Scores/TopLevelScoresUtil.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

using Ranking = TopLevelScoresUtil::Ranking;

// Gives nullopt without a network service, while logged out, or if the service has no id, so
// callers need just one check.
std::optional<std::string> IdWhileLoggedIn() {
    const auto network = Services::Facebook();
    return network && network->LoggedIn() ? network->ID() : std::nullopt;
}

// Entries with equal scores keep the order in which they came. A count of 2 leaves 70 and 60 of
// the scores 50, 70, 60, and a negative count leaves nothing.
Ranking BestOf(Ranking ranking, int32_t count) {
    std::ranges::stable_sort(ranking, std::greater(), &Ranking::value_type::second);
    ranking.resize(std::min<size_t>(ranking.size(), std::max(count, 0)));
    return ranking;
}

// A score that is absent or can't be converted counts as 0.
int32_t ScoreIn(const Value *value) { return value ? TryConvert<int32_t>(*value).value_or(0) : 0; }

// The scores of all friends who have any, by id.
std::map<std::string, Dictionary> FriendScoresOfQuest(const std::string &questId) {
    std::map<std::string, Dictionary> found;
    for (const auto &[id, quests] : ServiceRef<IGameFriends>()->FriendQuests()) {
        // Follows the path quest id, "data", "scores" in a friend's saved quests. Friends for whom
        // it doesn't end in a dictionary are left out.
        const ConfigReader data = ConfigReader(quests).Section(questId).Section(TopLevelScoresUtil::DATA);
        if (const Value *scores = data.Find(TopLevelScoresUtil::SCORES); scores && scores->IsDictionary())
            found.emplace(id, scores->AsDictionary());
    }
    return found;
}

}

std::optional<Ranking> TopLevelScoresUtil::GetTopLevelScores(int32_t level, int32_t count) {
    const std::optional<std::string> ownId = IdWhileLoggedIn();
    const auto &scoresByLevel = ServiceRef<IGameFriends>()->ScoresByLevel();
    const auto scores = scoresByLevel.find(level);
    if (!ownId || scores == scoresByLevel.end())
        return std::nullopt;
    Ranking ranking(scores->second.begin(), scores->second.end());
    // Added after the friends, which is what puts the player behind them on equal scores.
    ranking.emplace_back(*ownId, ServiceRef<User>()->GetComponent<Levels>()->GetLevelData(level).Score());
    return BestOf(std::move(ranking), count);
}

std::optional<Ranking> TopLevelScoresUtil::GetQuestTopLevelScores(const IBiscaneWalkQuestModel &questModel,
                                                                  int32_t currentLevel, int32_t count) {
    const std::optional<std::string> ownId = IdWhileLoggedIn();
    if (!ownId)
        return std::nullopt;
    const std::string level = ToText(currentLevel);
    // Here the player goes in before the friends, so he stands ahead of a friend with the same
    // score, unlike in GetTopLevelScores.
    Ranking ranking;
    // The player's score may be missing, as before his first level. The ranking then leaves him out.
    if (const int32_t own = Lenient<int32_t>(questModel.Scores(), level).value_or(0); own > 0)
        ranking.emplace_back(*ownId, own);
    for (const auto &[id, scores] : FriendScoresOfQuest(questModel.Id())) {
        // An entry for the level is enough to be listed, even if its score reads as 0.
        // GetQuestTopTotalScores leaves out friends whose total is 0.
        if (const Value *score = scores.Find(level))
            ranking.emplace_back(id, ScoreIn(score));
    }
    return BestOf(std::move(ranking), count);
}

std::optional<Ranking> TopLevelScoresUtil::GetQuestTopTotalScores(const IBiscaneWalkQuestModel *questModel,
                                                                  int32_t count) {
    const std::optional<std::string> ownId = IdWhileLoggedIn();
    if (!ownId || !questModel)
        return std::nullopt;
    Ranking ranking;
    if (const int32_t own = questModel->TotalScore(); own > 0)
        ranking.emplace_back(*ownId, own);
    for (const auto &[id, scores] : FriendScoresOfQuest(questModel->Id())) {
        // Sums over the levels in the friend's record: 200 and 350 give 550. An unreadable score
        // adds nothing and doesn't spoil the rest.
        int32_t total = 0;
        for (const auto &[level, score] : scores)
            total += ScoreIn(&score);
        if (total > 0)
            ranking.emplace_back(id, total);
    }
    return BestOf(std::move(ranking), count);
}

}
