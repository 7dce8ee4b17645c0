/*
 * Delays the loading of a model's UI templates until its feature is ready. InitializeComponents
 * loads them at once if it can, and otherwise listens for feature state changes; the first that
 * finds the feature ready ends the listening and loads them.
 */
#include "Game/Achievements/BaseTBAchievementModel.h"

#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using FeatureStateChange = Norvex::FeatureService::FeatureStateChangeEvent;

bool BaseTBAchievementModel::FeatureServiceReady() const {
    return !featureServiceHelper || featureServiceHelper->FeatureServiceReady();
}

void BaseTBAchievementModel::InitializeComponents() {
    BaseAchievementModel::InitializeComponents();
    // Must be set before the check below, because a null helper counts as ready.
    featureServiceHelper = GetComponent<FeatureServiceHelper>();
    if (FeatureServiceReady())
        UITemplateComponent::LoadUITemplateComponentAssets(*this);
    else
        featureHandlers.Add<FeatureStateChange>(this, &BaseTBAchievementModel::OnFeatureStateChange);
}

void BaseTBAchievementModel::OnFeatureStateChange() {
    // The handler stays registered here, so the next change is checked again.
    if (!FeatureServiceReady())
        return;
    featureHandlers.Remove();
    UITemplateComponent::LoadUITemplateComponentAssets(*this);
}

void BaseTBAchievementModel::RemoveEventListeners() {
    BaseAchievementModel::RemoveEventListeners();
    // If the achievement ends while still waiting, a later state change no longer loads the
    // templates.
    featureHandlers.Remove();
}

void BaseTBAchievementModel::Describe(TypeDescription<BaseTBAchievementModel> type) {
    type.Base<BaseAchievementModel>().Abstract();
}
DESCRIBED_TYPE(BaseTBAchievementModel, "Tarrowby.BaseTBAchievementModel")

}
