#pragma once

#include "Game/Achievements/AchievementModelTypes.h"
#include "Game/Achievements/BaseAchievementModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class FeatureServiceHelper;

// The base of the game's own models. Its pieces of screen are loaded once its feature is ready.
class BaseTBAchievementModel : public BaseAchievementModel {
public:
    // Also where the model has no feature to wait for.
    virtual bool FeatureServiceReady() const;

    static void Describe(TypeDescription<BaseTBAchievementModel> type);

protected:
    void InitializeComponents() override;
    void RemoveEventListeners() override;

private:
    void OnFeatureStateChange();

    // One of its components.
    const FeatureServiceHelper *featureServiceHelper = nullptr;
    Norvex::BusHandlers featureHandlers;
};

}
