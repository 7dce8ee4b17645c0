#pragma once

#include "Game/Achievements/AchievementModelTypes.h"
#include "Game/Achievements/BaseAchievementModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class FeatureServiceHelper;

// The base of the game's own models. Its UI templates are loaded once its feature is ready.
class BaseTBAchievementModel : public BaseAchievementModel {
public:
    // True also if the model has no feature to wait for.
    virtual bool FeatureServiceReady() const;

    static void Describe(TypeDescription<BaseTBAchievementModel> type);

protected:
    void InitializeComponents() override;
    void RemoveEventListeners() override;

private:
    void OnFeatureStateChange();

    // A component of this model, or null.
    const FeatureServiceHelper *featureServiceHelper = nullptr;
    Norvex::BusHandlers featureHandlers;
};

}
