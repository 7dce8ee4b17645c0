#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Rivals/ILeaderboardSimulator.h"

namespace Tarrowby {

// Tells analytics how the player stands in quests with a ranking: his score, his place, and how far others are ahead.
class LeaderboardQuestTracking : public BaseQuestTracking {
public:
    std::string EventCategory() const override { return "pvp"; }
    std::optional<int32_t> GetLeaderboardScore(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetLeaderboardPosition(Norvex::IEventModel &model) const override;
    // In points; 0 if the player is the first.
    std::optional<int32_t> GetDistanceFromTop(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetDistanceFromNext(Norvex::IEventModel &model) const override;
    std::string GetLeaderboardId(Norvex::IEventModel &) const override { return "LeaderboardSimulator"; }
    // Ordered by place.
    std::vector<Details> GetLeaderboardDetail(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<LeaderboardQuestTracking> type);

protected:
    using Entities = std::vector<std::shared_ptr<ILeaderboardEntity>>;

    virtual std::string LeaderboardEntityName(int32_t index) const { return "bot" + ToText(index + 1); }
    // The other participants. The function below returns their ranks in the same order.
    virtual Entities NonPlayerLeaderboardEntities(Norvex::IEventModel &model) const = 0;
    virtual std::vector<int32_t> NonPlayerLeaderboardRanks(Norvex::IEventModel &model) const = 0;
    virtual int32_t LeaderboardPlayerRank(Norvex::IEventModel &model) const = 0;
    virtual int32_t LeaderboardPlayerScore(Norvex::IEventModel &model) const = 0;

private:
    struct Rival {
        int32_t score = 0;
        int32_t rank = 0;
    };
    std::vector<Rival> GetNonPlayerData(Norvex::IEventModel &model) const;
};

}
