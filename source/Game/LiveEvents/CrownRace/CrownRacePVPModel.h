#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/IPVPGoals.h"
#include "Game/EventKit/Pvp/TrophyTable.h"
#include "Game/LiveEvents/CrownRace/ICrownRacePVPModel.h"

#include "Engine/Services/BusHandlers.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct LevelLoadedPreAttemptIncrement;

// The crown race. A won level earns trophies, which are the score, and a crown. Fewer attempts bring more trophies and
// a better crown (see TrophyTable). Crowns of one type also count towards goals of the player's own, each of which pays
// a chest at once:
//
//     "personalGoalsCrownType": "silver",
//     "personalRewards": [{ "crowns": 3, "chestType": "small", "rewards": [{ "type": "Coins", "amount": 50 }] }]
//
// With "useTierEventProgress" the progress towards each goal begins at the goal before.
class CrownRacePVPModel : public BasicPVPModel,
                          public ICrownRacePVPModel,
                          public IPVPCrownAnim,
                          public IPVPPersonalGoal {
public:
    static constexpr std::string_view KEY_PERSONAL_REWARDS = "personalRewards";
    static constexpr std::string_view KEY_PERSONAL_GOALS_CROWN_TYPE = "personalGoalsCrownType";
    static constexpr std::string_view KEY_USE_TIER_EVENT_PROGRESS = "useTierEventProgress";

    // For testers: with true all goals count as reached.
    static bool DebugTestNoGoals();
    static void SetDebugTestNoGoals(bool value);

    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;

    // The crowns that the player has towards his own goals, the number that his next goal needs, and that of the goal
    // before.
    int32_t EventProgress() const override;
    int32_t EventProgressTotal() const override;
    int32_t PrevTierEventProgressTotal() const override;
    int32_t LastEventProgress() const override { return BasicPVPModel::LastEventProgress(); }
    void RefreshLastEventProgress() override;
    bool EventHasProgressed() const { return EventProgress() > LastEventProgress(); }
    bool MilestoneHasProgressed() const override { return HasProgressed() || EventHasProgressed(); }
    const PVPOfferData *CurrentOffer() const override { return BasicPVPModel::CurrentOffer(); }

    // --- Trophies ---

    int32_t CurrentAttempt() const override { return currentAttempt; }
    int32_t CurrentLevelDifficulty() const { return currentLevelDifficulty; }
    // Returns the trophies for a win at this attempt, and stores its crown in crownType. The first overload ignores the
    // level's difficulty.
    int32_t GetNumTrophiesForAttempt(int32_t attempt, std::string &crownType) const override;
    virtual int32_t GetNumTrophiesForAttempt(int32_t attempt, int32_t levelDifficulty, std::string &crownType) const;
    // The trophies of the entry at this index of the TrophyTable; 0 if there is none.
    int32_t GetNumTrophiesAtIndex(int32_t index) const;
    // True once the current attempt counts as failed, which can cost trophies.
    bool CanLoseProgress() const override;
    // The crown and the trophies of the last win, until the player has seen them.
    std::string LastCrownReceived() const override { return lastCrownReceived; }
    int32_t LastTrophiesReceived() const override { return lastTrophiesReceived; }
    int32_t LastCrownCount(std::string_view crownType) const {
        return !lastCrownReceived.empty() && lastCrownReceived == crownType;
    }

    // --- The player's own goals, by their index ---

    std::string PersonalGoalsCrownType() const override;
    int32_t GetPersonalRewardsMilestone(int32_t crowns) const override;
    int32_t GetCrownRequirementForMilestone(int32_t milestone) const;
    std::string GetChestTypeForMilestone(int32_t milestone) const override;
    Norvex::RewardModels GetRewardsForMilestone(int32_t milestone) const;
    bool FinishedPersonalGoals(int32_t crowns) const override;
    bool IsFinishedPersonalGoals() const override { return FinishedPersonalGoals(LastEventProgress()); }
    void AddCustomRewardSourcesInLeaderboard(std::vector<Norvex::IRewardSource *> &sources) override;
    void DebugTestPersonalGoals(const std::string &crownType, int32_t crowns);

    static void Describe(TypeDescription<CrownRacePVPModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override { handlers.Remove(); }
    TrophyTable Trophies() const { return TrophyTable::Of(ConfigTree()); }

private:
    void OnLevelLoaded(LevelLoadedPreAttemptIncrement &event);
    void OnLevelPreWin();
    int32_t FailedAttempts() const;
    List PersonalRewards() const;
    // The entry of PersonalRewards() for this goal, or null if there is none.
    Dictionary PersonalReward(int32_t milestone) const;
    // Stores which goals are reached, and returns the rewards of the new ones.
    Norvex::RewardModels CollectPersonalRewards();

    std::string lastCrownReceived;
    int32_t lastTrophiesReceived = 0;
    int32_t currentAttempt = 0;
    int32_t currentLevelDifficulty = 0;
    Norvex::BusHandlers handlers;
};

}
