#pragma once

#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/Friends/Scores/GameUsers.h"

namespace MatchGame {
struct LevelLoadComplete;
}
namespace Norvex {
class EventService;
}

namespace Tarrowby {

struct RoundEndEvent;

// Ranks the player on each island of the main map, and notices the wins with which he passes somebody.
class KingOfTheIslandManager final : public IKingOfTheIslandManager, public Target {
public:
    struct Config {
        // The number of places in a ranking.
        int32_t maxKingsToTrack = 0;
        int32_t startingEpisode = 0;
        // Made-up players, and their scores at the same indices.
        std::vector<GameUser> nonPlayers;
        std::vector<int32_t> nonPlayerScores;
    };

    KingOfTheIslandManager(const Config &config, Norvex::EventService &bus);

    int32_t StartingEpisode() const override { return startingEpisode; }
    bool CanShowReachedFirst() override { return std::exchange(hasReachedFirst, false); }
    bool CanShowPassedAFriend() override { return std::exchange(hasPassedAFriend, false); }

    std::vector<IslandScore> GetTopPlayersOfTheIsland(int32_t episode) const override;
    IslandScore GetKingOfTheIsland(int32_t episode) const override;
    const IGameUser *LocalPlayer() const override { return localPlayer.get(); }
    int32_t LocalPlayerLevelRank(int32_t level) const override;

    const std::optional<IslandDictionary::IslandHeader> &TargetIslandHeader() const override { return targetIsland; }
    void SetTargetIslandHeader(std::optional<IslandDictionary::IslandHeader> header) override {
        targetIsland = std::move(header);
    }

    static void Describe(TypeDescription<KingOfTheIslandManager> type);

private:
    struct Standing {
        int32_t level;
        int32_t levelRank;
        bool isKing;
    };

    Standing StandingAt(int32_t level) const;
    void OnLevelLoaded(const MatchGame::LevelLoadComplete &event);
    void OnRoundEnd(const RoundEndEvent &event);
    void OnFriendsProcessed();
    void LoadPicturesOfChampions();

    const int32_t maxKingsToTrack;
    const int32_t startingEpisode;
    const GameUserPtr localPlayer = std::make_shared<LocalGameUser>();
    std::vector<IslandScore> champions;
    std::optional<IslandDictionary::IslandHeader> targetIsland;

    // The standing before the current level, if the level is ranked.
    std::optional<Standing> before;
    bool hasReachedFirst = false;
    bool hasPassedAFriend = false;
};

}
