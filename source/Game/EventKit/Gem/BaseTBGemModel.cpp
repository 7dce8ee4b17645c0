/*
 * Ties user events to the player's level progress and loads their UI templates as soon as the
 * feature is ready. InitializeServices fetches the pointers that CanMakeProgressOnLevelWin
 * dereferences, so it must have run before a win is judged. InitializeComponents loads the
 * templates at once or leaves that to a handler for feature state changes.
 */
#include "Game/EventKit/Gem/BaseTBGemModel.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using FeatureStateChange = FeatureService::FeatureStateChangeEvent;

void BaseTBGemModel::InitializeServices() {
    LegacyGemModel::InitializeServices();
    user = ServiceRef<User>().Get();
    levelProgressionManager = user->GetComponent<ILevelProgressionManager>();
    levelDataPayload = ServiceRef<ILevelDataPayload>().Get();
}

void BaseTBGemModel::InitializeComponents() {
    LegacyGemModel::InitializeComponents();
    if (FeatureServiceReady())
        UITemplateComponent::LoadUITemplateComponentAssets(*this);
    else
        featureHandlers.Add<FeatureStateChange>(this, &BaseTBGemModel::OnFeatureStateChange);
}

void BaseTBGemModel::OnFeatureStateChange() {
    // The change may leave the feature still not ready. The handler then stays registered and
    // waits for the next one.
    if (!FeatureServiceReady())
        return;
    // Stops listening once the feature is ready, so that later state changes don't load the
    // templates again.
    featureHandlers.Remove();
    UITemplateComponent::LoadUITemplateComponentAssets(*this);
}

void BaseTBGemModel::OnActivate() {
    LegacyGemModel::OnActivate();
    SetStartingRound(TotalRoundsPlayed());
}

bool BaseTBGemModel::CanMakeProgressOnLevelWin() const {
    // Only the newest level counts, and not during side content: with level 40 unlocked, a win on
    // 40 can make progress, but a replay of 39 can't.
    return LegacyGemModel::CanMakeProgressOnLevelWin() &&
           levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel() &&
           !levelProgressionManager->IsSideContentActive();
}

void BaseTBGemModel::Describe(TypeDescription<BaseTBGemModel> type) { type.Base<LegacyGemModel>().Abstract(); }
DESCRIBED_TYPE(BaseTBGemModel, "Tarrowby.BaseTBGemModel")

}
