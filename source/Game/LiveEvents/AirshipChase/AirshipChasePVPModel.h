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

// The airships by day, as a competition: a won level earns trophies by the attempts that it took, and who has the same
// number flies side by side. It is a night run if later attempts earn any. With his first trophies the player joins.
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
    // Also gives the crown.
    int32_t GetNumTrophiesForAttempt(int32_t attempt, int32_t levelDifficulty, std::string &crownType) const;
    // Until the player has seen it.
    const std::string &LastCrownReceived() const { return lastCrownReceived; }
    int32_t LastTrophiesReceived() const { return lastTrophiesReceived; }

    // --- Places in the air, from 1: the same for the same score ---

    std::map<int32_t, int32_t> GetPositionsByUniqueScores();
    int32_t LocalPlayerScore();
    // 0 without a row.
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

    // Settled when it is first asked for, so a running event keeps its look.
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
