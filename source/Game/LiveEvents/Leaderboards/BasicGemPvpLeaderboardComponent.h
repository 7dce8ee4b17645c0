#pragma once

#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// How a member of the group stands. Ranks count from 1; 0 is not known yet.
struct BasicLeaderboardPlayerData {
    std::string PlayerId;
    int32_t Rank = 0;
    int32_t Score = 0;
};

// Before his last move, and now.
struct BasicGemPvpUserWrapper {
    BasicLeaderboardPlayerData PreviousWrapper;
    BasicLeaderboardPlayerData CurrentWrapper;
};

// The component of a ranking that knows how the player's group stands. The model has it look again after each answer.
class BasicGemPvpLeaderboardComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using Wrappers = std::vector<BasicGemPvpUserWrapper>;

    Norvex::IEventModel *EventModel() const override { return gemModel; }
    void SetEventModel(Norvex::IEventModel *model) override;
    void Initialize();

    // The first comes first. Empty while there is no group.
    Wrappers GenerateAndSortNewLeaderboard();
    // As they were last. False for none.
    bool TryGetLeaderboardList(Wrappers &list);
    std::optional<BasicGemPvpUserWrapper> GetLocalUserWrapperData() const;
    // Another one whenever the player has something new to see of himself.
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
