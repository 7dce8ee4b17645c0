/*
 * Runs a level's banners one after another while a blockade token is held. OnLevelLoad fills
 * bannersToShow, OnStartInGameBanners adds the token, and then ShowCurrentBanner,
 * OnBannerTemplateLoaded and OnAnimComplete form a loop in which currentBannerIndex moves on by
 * one per banner. Clear is the way out at the end of the list, for a running tutorial and at the
 * end of the level: it drops the banner, the load and the token together.
 */
#include "Game/Hud/Banners/InGameBannerController.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Hud/Banners/InGameBannerBinders.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::Services;

// In seconds: how long a tutorial waits for a banner that is still loading.
static constexpr float loadingPatience = 2;

void InGameBannerController::OnCreated() {
    blockadeToken = std::make_unique<Norvex::TypedBlockadeToken<GameSpecificBlockadeType>>(
        this, GameSpecificBlockadeType::BannerInput);
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InGameBannerController::OnLevelLoad);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &InGameBannerController::OnAllBannersShown);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &InGameBannerController::OnAllBannersShown);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &InGameBannerController::OnAllBannersShown);
    events->AddEventHandler<StartInGameBanners>(this, &InGameBannerController::OnStartInGameBanners);
    events->AddEventHandler<Norvex::ScreenOrientationChangeEvent>(this, &InGameBannerController::OnScreenRotated);
    events->AddEventHandler<Norvex::TutorialStarted>(this, &InGameBannerController::OnTutorialStarted);
}

void InGameBannerController::OnLevelLoad() {
    // Clearing comes before the config check, so banners of the previous level are dropped even if
    // the feature is off.
    Clear();
    if (!Services::Config()->Get<WendalSmallFeatureConfig>()->inLevelBannerEnabled)
        return;
    for (const InGameBannerDefinition &definition : bannerDefinitions) {
        if (!definition.BannerTemplate().IsEmpty() && definition.CanShow())
            bannersToShow.push_back(definition.BannerTemplate());
    }
}

void InGameBannerController::OnStartInGameBanners() {
    // The token must be added before the first banner is asked for. With no banners to show,
    // ShowCurrentBanner ends in Clear at once, and a token added after that would stay.
    Services::Blockade()->Add(*blockadeToken);
    ShowCurrentBanner();
}

void InGameBannerController::OnTutorialStarted() {
    if (bannerLoading)
        Services::Async()->AfterDelay(loadingPatience, Delegate(this, &InGameBannerController::GiveUpLoading));
}

void InGameBannerController::GiveUpLoading() {
    // Asked again because the load may have ended during the delay. If the banner arrives after
    // 1.5 seconds, bannerLoading is null at 2 seconds and the banner plays on.
    if (bannerLoading)
        Clear();
}

void InGameBannerController::ShowCurrentBanner() {
    RemoveCurrentBanner();
    const Norvex::ServiceRef<Norvex::ITutorialManager> tutorials;
    if (currentBannerIndex >= bannersToShow.size() || (tutorials && tutorials->IsRunning()))
        return Clear();
    // A turn of the screen can start a new load while an old one is pending. Each callback gets
    // the pointer of its own future, so OnBannerTemplateLoaded can ignore the old one.
    // bannerLoading is set before the callback is attached, so the comparison holds even if the
    // callback runs at once.
    bannerLoading = Services::Asset()->Load<SceneObject>(bannersToShow[currentBannerIndex]);
    bannerLoading->WithContextAndValue(bannerLoading.get(),
                                       Delegate(this, &InGameBannerController::OnBannerTemplateLoaded));
}

void InGameBannerController::OnBannerTemplateLoaded(const Ref<SceneObject> &bannerTemplate, Loading *const &future) {
    if (future != bannerLoading.get())
        return;
    // Reset first, since OnAnimComplete may start the next load and store it here.
    bannerLoading = nullptr;
    currentBanner = CreateBanner(bannerTemplate.Get());
    if (currentBanner)
        currentBanner->Animate(Delegate(this, &InGameBannerController::OnAnimComplete));
    else
        OnAnimComplete();
}

AbstractInGameBannerBinder *InGameBannerController::CreateBanner(const SceneObject *bannerTemplate) const {
    if (!bannerTemplate) {
        const WeakReference &reference = bannersToShow[currentBannerIndex];
        Services::GetLogger<InGameBannerController>().Error(
            "Error in OnBannerTemplateLoaded. The bundle or template loaded was null. currentBannerIndex = {0}, banner "
            "to show = {1} | {2} | {3}",
            int32_t(currentBannerIndex), reference.Identifier(), reference.GUID(), reference.SubAssetName());
        return nullptr;
    }
    // The orientation is read when the template has arrived, not when the load began. A missing
    // parent or binder gives null without a log entry, unlike a null template.
    const bool isPortrait = Norvex::ServiceRef<Norvex::IScreenManager>()->IsPortrait();
    const Ref<SceneObject> &parent = isPortrait ? portraitBannerParent : landscapeBannerParent;
    const auto *binder = bannerTemplate->GetComponent<AbstractInGameBannerBinder>();
    return parent && binder ? Instantiate(binder, parent->GetTransform()) : nullptr;
}

void InGameBannerController::OnAnimComplete() {
    // With two banners the index goes from 0 to 1 and the second is shown; at 2 it equals the
    // size, and ShowCurrentBanner calls Clear.
    ++currentBannerIndex;
    ShowCurrentBanner();
}

void InGameBannerController::RemoveCurrentBanner() {
    // StopAnim makes no callback, so removing a banner doesn't advance the index. After a turn of
    // the screen the same banner is therefore loaded again.
    if (const Ref<AbstractInGameBannerBinder> banner = std::exchange(currentBanner, nullptr)) {
        banner->StopAnim();
        Destroy(banner->Host());
    }
}

void InGameBannerController::Clear() {
    RemoveCurrentBanner();
    bannersToShow.clear();
    currentBannerIndex = 0;
    // bannerLoading is already null when Cancel is called, so a callback set off by the cancelling
    // would not match in OnBannerTemplateLoaded and would be ignored.
    if (const auto loading = std::exchange(bannerLoading, nullptr))
        loading->Cancel();
    Services::Blockade()->Remove(*blockadeToken);
}

void InGameBannerDefinition::Describe(TypeDescription<InGameBannerDefinition> type) {
    type.Fields<&InGameBannerDefinition::bannerTemplate, &InGameBannerDefinition::validator>();
}
void InGameBannerController::Describe(TypeDescription<InGameBannerController> type) {
    type.Base<Component>()
        .Fields<&InGameBannerController::portraitBannerParent, &InGameBannerController::landscapeBannerParent,
                &InGameBannerController::bannerDefinitions>();
}
DESCRIBED_TYPE(InGameBannerController, "Tarrowby.UI.Components.InGameBannerController")

}
