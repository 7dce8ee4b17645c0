#pragma once

#include "Game/EventKit/Gem/LegacyGemModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BaseUser;
class ILevelDataPayload;
class ILevelProgressionManager;

// The base of the game's older kinds of user events. Such an event only becomes active when its feature's content is
// ready, and then loads its UI templates.
class BaseTBGemModel : public LegacyGemModel {
public:
    static constexpr std::string_view STARTING_ROUND = "starting_round";

    bool IsActive() const override { return FeatureServiceReady() && LegacyGemModel::IsActive(); }
    // Only a win on the newest level of the main map counts.
    bool CanMakeProgressOnLevelWin() const override;

    int32_t StartingRound() const override { return GetStateData<int32_t>(STARTING_ROUND, 0); }
    void SetStartingRound(int32_t value) override { SetStateData(STARTING_ROUND, value); }
    int32_t RoundsSinceStart() const override { return TotalRoundsPlayed() - StartingRound(); }

    static void Describe(TypeDescription<BaseTBGemModel> type);

protected:
    void InitializeServices() override;
    void InitializeComponents() override;
    void OnActivate() override;

    BaseUser *user = nullptr;
    ILevelProgressionManager *levelProgressionManager = nullptr;
    ILevelDataPayload *levelDataPayload = nullptr;

private:
    void OnFeatureStateChange();
    Norvex::BusHandlers featureHandlers;
};

}
