#pragma once

#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// The rank and score of a member of the group. Ranks count from 1; 0 means not known yet.
struct BasicLeaderboardPlayerData {
    std::string PlayerId;
    int32_t Rank = 0;
    int32_t Score = 0;
};

// A member's rank and score before their last change, and now.
struct BasicGemPvpUserWrapper {
    BasicLeaderboardPlayerData PreviousWrapper;
    BasicLeaderboardPlayerData CurrentWrapper;
};

// Keeps the ranking of the player's group. The event's model updates the ranking after each answer of the servers.
class BasicGemPvpLeaderboardComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using Wrappers = std::vector<BasicGemPvpUserWrapper>;

    Norvex::IEventModel *EventModel() const override { return gemModel; }
    void SetEventModel(Norvex::IEventModel *model) override;
    void Initialize();

    // Returns the members, ordered by rank. Empty while there is no group.
    Wrappers GenerateAndSortNewLeaderboard();
    // Fills 'list' with the members. Updates the ranking only if there are none yet, and returns false if there are
    // still none.
    bool TryGetLeaderboardList(Wrappers &list);
    std::optional<BasicGemPvpUserWrapper> GetLocalUserWrapperData() const;
    // Changes whenever there is something new to show about the player.
    int32_t LeaderboardVersion() const { return ranking.Version(); }
    const GemPvpRanking &Ranking() const { return ranking; }

    static void Describe(TypeDescription<BasicGemPvpLeaderboardComponent> type);

private:
    Wrappers All() const;

    IGemModel *gemModel = nullptr;
    GemPvpRanking ranking{{.mindsRankDownTies = true,
                           .groupName = "BasicGemPvpUserWrapper",
                           .componentName = "BasicGemPvpLeaderboardComponent"}};
};

}
