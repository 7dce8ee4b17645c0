#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/TrophyTable.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChasePVPModel.h"

#include "Engine/Services/BusHandlers.h"

#include <map>

namespace Norvex {
class IPvpStandardizedEventLayer;
}

namespace Tarrowby {

class AirshipChasePvpState;

// The airship race as a competition: a won level earns trophies by the number of attempts that it took, and players
// with equally many trophies share a place. The player joins with his first trophies. The run type is Night if attempts
// after the first earn trophies, too.
class AirshipChasePVPModel final : public BasicPVPModel, public virtual IAirshipChasePVPModel {
public:
    bool IsActive() const override;
    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;
    bool CanMakeProgressOnLevelWin() const override;
    AirshipChaseRunType RunType() const override;

    // --- The last level ---

    int32_t CurrentAttempt() const { return currentAttempt; }
    // 0 for normal, 1 for hard, 2 for super hard.
    int32_t CurrentLevelDifficulty() const { return currentLevelDifficulty; }
    // Also sets crownType.
    int32_t GetNumTrophiesForAttempt(int32_t attempt, int32_t levelDifficulty, std::string &crownType) const;
    // The crown and the trophies of the last win, until the player has seen them.
    const std::string &LastCrownReceived() const { return lastCrownReceived; }
    int32_t LastTrophiesReceived() const { return lastTrophiesReceived; }

    // --- Places from 1, shared by equal scores ---

    std::map<int32_t, int32_t> GetPositionsByUniqueScores();
    int32_t LocalPlayerScore();
    // 0 while the leaderboard is empty.
    int32_t CurrentAirshipChasePosition();
    int32_t LastAirshipChasePosition() const { return lastAirshipChasePosition; }
    bool EventHasProgressed() const { return EventProgress() > LastEventProgress(); }
    bool MilestoneHasProgressed() const override { return HasProgressed() || EventHasProgressed(); }
    void RefreshLastEventProgress() override;
    void RefreshLastLocalPlayerProgress() override;
    Norvex::RewardModels GetFinalRewardList() const;

    static void Describe(TypeDescription<AirshipChasePVPModel> type);

protected:
    void InitializeData() override;
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    AirshipChaseRunType FindRunType() const;
    void OnLevelLoaded();
    void OnLevelPreWin();

    // Decided once, so that a running event keeps its look.
    mutable std::optional<AirshipChaseRunType> runType;
    Norvex::IPvpStandardizedEventLayer *pvpStandardizedEventLayer = nullptr;
    std::string lastCrownReceived;
    int32_t lastTrophiesReceived = 0;
    int32_t currentAttempt = 0;
    int32_t currentLevelDifficulty = 0;
    int32_t lastAirshipChasePosition = 0;
    Norvex::BusHandlers levelHandlers;
};

}
