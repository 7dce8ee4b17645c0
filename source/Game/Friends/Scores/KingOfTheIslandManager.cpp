/*
 * Ranks the player against friends and configured champions by their total scores over the levels
 * of an island. Rankings are worked out anew on each call from the friends' scores and the
 * player's own records, while the champions are fixed at construction. Loading a ranked level
 * stores the player's standing, and a won round works it out again for that level. The two flags
 * come from the difference, so the load has to come before the end of the round. An event
 * announces that the users' pictures were registered.
 */
#include "Game/Friends/Scores/KingOfTheIslandManager.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Friends/Scores/TopLevelScoresUtil.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

// Larger than any real rank, so that a plain "less than" treats a ranked player as better than an
// unranked one. It also serves as a count that cuts nothing off.
constexpr int32_t UNRANKED = std::numeric_limits<int32_t>::max();

// The total score of each friend who has played levels of the island, by the friend's id.
std::map<std::string, int32_t> FriendTotalsOfIsland(int32_t episode) {
    // Both ends belong to the range. With levels 11 to 20, lower_bound finds the first level from
    // 11 on for which friends have scores, so gaps do no harm, and the loop ends after 20.
    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(episode);
    const auto &byLevel = ServiceRef<IGameFriends>()->ScoresByLevel();
    std::map<std::string, int32_t> totals;
    for (auto level = byLevel.lower_bound(first); level != byLevel.end() && level->first <= last; ++level) {
        for (const auto &[id, score] : level->second)
            totals[id] += score;
    }
    return totals;
}

// With levels 11 to 20 and level 13 unlocked, this adds up levels 11, 12 and 13. If the unlocked
// level lies before the island, the loop doesn't run and the total is 0.
int32_t OwnTotalOfIsland(int32_t episode) {
    const ServiceRef<User> user;
    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(episode);
    int32_t total = 0;
    // Leaves out locked levels: reading one would create a record for it.
    for (int32_t level = first; level <= std::min(last, user->UnlockedLevel()); ++level)
        total += user->GetComponent<Levels>()->GetLevelData(level).Score();
    return total;
}

}

KingOfTheIslandManager::KingOfTheIslandManager(const Config &config, EventService &bus)
    : maxKingsToTrack(config.maxKingsToTrack), startingEpisode(config.startingEpisode) {
    // Pairs champions and scores by index. With three champions and two scores the third champion
    // gets 0, and surplus scores are ignored.
    for (const GameUser &champion : config.nonPlayers) {
        const size_t place = champions.size();
        champions.push_back({std::make_shared<GameUser>(champion),
                             place < config.nonPlayerScores.size() ? config.nonPlayerScores[place] : 0});
    }
    bus.AddEventHandler<MatchGame::LevelLoadComplete>(this, &KingOfTheIslandManager::OnLevelLoaded);
    // RoundEndEvent comes when the score is already in the level's record.
    bus.AddEventHandler<RoundEndEvent>(this, &KingOfTheIslandManager::OnRoundEnd);
    bus.AddEventHandler<GameFriendsHandlerProcessed>(this, &KingOfTheIslandManager::OnFriendsProcessed);
    bus.OnNextDispatch<MapReady>(this, &KingOfTheIslandManager::LoadPicturesOfChampions);
}

std::vector<IslandScore> KingOfTheIslandManager::GetTopPlayersOfTheIsland(int32_t episode) const {
    // The empty ranking makes GetKingOfTheIsland fall back to a champion.
    if (episode < startingEpisode)
        return {};
    // The order of adding decides ties, because the sort below is stable: champions come before
    // friends, and the player comes last. He must beat a score, not just equal it, to stand above
    // it.
    std::vector<IslandScore> ranking = champions;
    // Relies on Friends() having an entry for each id that has scores.
    for (const auto &[id, total] : FriendTotalsOfIsland(episode))
        ranking.push_back({ServiceRef<IGameFriends>()->Friends().at(id), total});
    ranking.push_back({localPlayer, OwnTotalOfIsland(episode)});
    std::ranges::stable_sort(ranking, std::greater(), &IslandScore::score);
    // The inner max keeps a negative setting from turning into a huge unsigned number.
    const size_t places = std::min<size_t>(ranking.size(), std::max(maxKingsToTrack, 0));
    // Gives the last place to the player if he isn't among the best, so that he always sees his own score.
    const auto own = std::ranges::find(ranking, localPlayer, &IslandScore::user);
    // With three places and scores of 900, 800, 700 and the player's 100, the result is 900, 800,
    // 100. A single place is left to the best, since GetKingOfTheIsland takes the first entry and
    // would otherwise always find the player there.
    if (places > 1 && size_t(own - ranking.begin()) >= places)
        ranking[places - 1] = *own;
    ranking.resize(places);
    return ranking;
}

IslandScore KingOfTheIslandManager::GetKingOfTheIsland(int32_t episode) const {
    if (const std::vector<IslandScore> ranking = GetTopPlayersOfTheIsland(episode); !ranking.empty())
        return ranking.front();
    // Reached for islands before the starting one, and when the ranking has no places. The user in
    // the result is then the first champion or a blank one, so callers needn't expect a null user.
    return champions.empty() ? IslandScore{std::make_shared<GameUser>()} : champions.front();
}

// Counts from 0: with friends at 500 and 300 and the player at 400, his rank is 1. He is unranked
// if there is no ranking for the level or his id isn't in it.
int32_t KingOfTheIslandManager::LocalPlayerLevelRank(int32_t level) const {
    using Ranking = TopLevelScoresUtil::Ranking;
    const Ranking ranking = TopLevelScoresUtil::GetTopLevelScores(level, UNRANKED).value_or(Ranking());
    const auto own = std::ranges::find(ranking, localPlayer->ID(), &Ranking::value_type::first);
    return own == ranking.end() ? UNRANKED : int32_t(own - ranking.begin());
}

KingOfTheIslandManager::Standing KingOfTheIslandManager::StandingAt(int32_t level) const {
    // Compares pointers, not ids. This works because GetTopPlayersOfTheIsland puts this very
    // localPlayer into the ranking.
    const bool isKing = GetKingOfTheIsland(LevelUtil::GetEpisodeFromLevel(level)).user == localPlayer;
    return {level, LocalPlayerLevelRank(level), isKing};
}

void KingOfTheIslandManager::OnLevelLoaded(const MatchGame::LevelLoadComplete &event) {
    const bool isOnMainMap = ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Type() == WorldType::DEFAULT;
    // Forgets the level played before, so that a win in an unranked level isn't compared with it.
    before.reset();
    if (isOnMainMap && LevelUtil::GetEpisodeFromLevel(event.levelId) >= startingEpisode)
        before = StandingAt(event.levelId);
}

void KingOfTheIslandManager::OnRoundEnd(const RoundEndEvent &event) {
    // Any other result leaves the standing from the load in place, so a later win is still
    // measured against it.
    if (event.ResultType != LevelEndType::Win)
        return;
    // Cleared before the check below, so that news of an earlier win which nobody has read doesn't
    // show up after an unranked one.
    hasReachedFirst = hasPassedAFriend = false;
    if (!before)
        return;
    const Standing now = StandingAt(before->level);
    // Both flags need a change: a player who was king already hasn't reached first again, while
    // going from rank 2 to rank 1 counts as passing a friend.
    hasReachedFirst = now.isKing && !before->isKing;
    // Without a ranking before the level, nobody was passed.
    hasPassedAFriend = before->levelRank != UNRANKED && now.levelRank < before->levelRank;
}

// Sends the event right after registering, without a callback for the pictures.
// LoadPicturesOfChampions, in contrast, sends it from the callback of each champion.
void KingOfTheIslandManager::OnFriendsProcessed() {
    SocialSpriteUtility::RegisterSocialSpriteFromGameUser(*localPlayer);
    for (const auto &[id, user] : ServiceRef<IGameFriends>()->Friends())
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(*user);
    Services::Event()->Dispatch<KingOfTheIslandReadyEvent>();
}

void KingOfTheIslandManager::LoadPicturesOfChampions() {
    for (const IslandScore &champion : champions) {
        SocialSpriteUtility::RegisterSocialSpriteFromGameUser(
            *champion.user, Action(this, [] { Services::Event()->Dispatch<KingOfTheIslandReadyEvent>(); }));
    }
}

// Carries the configured values to the manager and registers it under its second interface as
// well.
class KingOfTheIslandManagerInstaller final
    : public AbstractServiceInstaller<IKingOfTheIslandManager, KingOfTheIslandManager> {
public:
    static void Describe(TypeDescription<KingOfTheIslandManagerInstaller> type) {
        using Self = KingOfTheIslandManagerInstaller;
        type.Base<AbstractServiceInstaller>()
            .Fields<&Self::maxKingsToTrack, &Self::startingEpisode, &Self::nonPlayerGameUserData,
                    &Self::nonPlayerTopScores>();
    }

private:
    void BindDependencies() override { Services().Bind<IChefOfTheIslandManager, KingOfTheIslandManager>(); }
    void SetConfigurationObject() override {
        // Puts the best score first before the manager pairs scores with champions by index.
        // Scores of 100 and 900 thus give the first champion 900 and the second 100, whatever
        // order they were entered in.
        std::ranges::sort(nonPlayerTopScores, std::greater());
        *Services().GetServiceConfigurationObject<IKingOfTheIslandManager, KingOfTheIslandManager::Config>() = {
            maxKingsToTrack, startingEpisode, nonPlayerGameUserData, nonPlayerTopScores};
    }

    int32_t maxKingsToTrack = 0;
    int32_t startingEpisode = 0;
    std::vector<GameUser> nonPlayerGameUserData;
    std::vector<int32_t> nonPlayerTopScores;
};

void KingOfTheIslandManager::Describe(TypeDescription<KingOfTheIslandManager> type) {
    type.Interface<IKingOfTheIslandManager>()
        .Interface<IChefOfTheIslandManager>()
        .Constructor<const Config &, EventService &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(KingOfTheIslandManager, "Tarrowby.KingOfTheIslandManager")
DESCRIBED_TYPE(KingOfTheIslandManagerInstaller, "Tarrowby.KingOfTheIslandManagerInstaller")

}
