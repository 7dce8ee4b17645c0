/*
 * Decides which configured tutorials to show when the player makes progress, gives their rewards
 * and remembers which are completed. The constructor loads the config, and ConfigSetup then
 * subscribes to the events. A progress event leads through Show to a ShowTutorialEvent, and a
 * later TutorialCompleteEvent marks the tutorial in activeID. The user state holds both the
 * completion and the payment of a tutorial, under separate keys.
 */
#include "Engine/UI/Tutorials/TutorialManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/State/IUserStateService.h"
#include "Foundation/Describe.h"

namespace Norvex {

// The user state, event service and logger are kept as references and must outlive the manager.
// The asset service is needed only here.
TutorialManager::TutorialManager(IUserStateService &userState, EventService &eventService, AssetService &assets,
                                 TypedLogger &logger, const WeakReference &configAsset)
    : userState(userState), eventService(eventService), logger(logger) {
    assets.Load<TutorialConfig>(configAsset)->WithValue(Delegate(this, &TutorialManager::ConfigSetup));
}

// Without a config no handler is added, so the manager stays idle after logging the error.
void TutorialManager::ConfigSetup(const Ref<TutorialConfig> &config) {
    if (!config) {
        logger.Error(NO_CONFIG_ERROR);
        return;
    }
    tutorials = config->tutorials;
    eventService.AddEventHandler<TutorialProgressEvent>(this, &TutorialManager::OnProgress);
    eventService.AddEventHandler<TutorialCompleteEvent>(this, &TutorialManager::OnComplete);
}

// Trigger and level must both match, and the id too unless the event leaves it empty. For trigger
// 2, level 5 and no id, each uncompleted tutorial with these two values is shown, in the order of
// the config.
void TutorialManager::OnProgress(TutorialProgressEvent &event) {
    for (const TutorialConfig::TutorialData &tutorial : tutorials) {
        const bool isMeant = tutorial.trigger == event.trigger && tutorial.level == event.level &&
                             (event.id.empty() || tutorial.id == event.id);
        if (isMeant && !userState.Tutorials().HasCompleted(tutorial.id))
            Show(tutorial);
    }
}

// Payment has its own key, such as "intro.paid" for the tutorial "intro", so a tutorial that is
// shown again before its completion doesn't pay again. No tutorial may have an id that equals
// another's payment key.
void TutorialManager::Pay(const TutorialConfig::TutorialData &tutorial) {
    const std::string paid = tutorial.id + ".paid";
    const ServiceRef<IRewardService> rewardService;
    // Returning here leaves the key unmarked, so rewards that couldn't be given now can still be
    // given at a later showing.
    if (!rewardService || tutorial.rewards.empty() || userState.Tutorials().HasCompleted(paid))
        return;
    // Marked before the rewards are applied, so that a repeated call finds the key and returns.
    userState.Tutorials().MarkCompleted(paid);
    PaidOnce::Pay(PaidOnce::PRIZE, paid, [&] { rewardService->ApplyAll(tutorial.rewards, &tutorialRewardSource); });
}

// Pays before showing, so the reward doesn't depend on the player finishing. activeID is set
// before the dispatch, because a handler might complete the tutorial during it.
void TutorialManager::Show(const TutorialConfig::TutorialData &tutorial) {
    Pay(tutorial);
    activeID = tutorial.id;
    ShowTutorialEvent event;
    event.id = tutorial.id;
    event.asset = tutorial.asset;
    event.text = tutorial.text;
    event.disableLoadingOverlay = tutorial.disableLoadingOverlay;
    event.trigger = tutorial.trigger;
    eventService.Dispatch(event);
}

// activeID is empty until the first tutorial is shown, and a completion before that marks nothing.
void TutorialManager::OnComplete() {
    if (!activeID.empty())
        userState.Tutorials().MarkCompleted(activeID);
}

// Passes on the config's reference, which the TutorialManager's constructor takes as its last
// parameter.
void TutorialManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ITutorialService>(std::make_shared<WeakReference>(configAsset));
}

void TutorialConfig::TutorialData::Describe(TypeDescription<TutorialData> type) {
    type.Fields<&TutorialData::id, &TutorialData::asset, &TutorialData::trigger, &TutorialData::level,
                &TutorialData::skippable, &TutorialData::config, &TutorialData::text,
                &TutorialData::disableLoadingOverlay, &TutorialData::rewards>();
}
void TutorialConfig::Describe(TypeDescription<TutorialConfig> type) {
    type.Base<DataAsset>().Fields<&TutorialConfig::tutorials>();
}
void TutorialManager::Describe(TypeDescription<TutorialManager> type) {
    type.Interface<ITutorialService>()
        .Constructor<IUserStateService &, EventService &, AssetService &, TypedLogger &, const WeakReference &>()
        .Mark(ServiceConfigurationAttribute::Of<WeakReference>());
}
void TutorialManagerInstaller::Describe(TypeDescription<TutorialManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<ITutorialService, TutorialManager>>()
        .Fields<&TutorialManagerInstaller::configAsset>();
}
DESCRIBED_TYPE(TutorialConfig, "Norvex.TutorialConfig")
DESCRIBED_TYPE(TutorialManager, "Norvex.TutorialManager")
DESCRIBED_TYPE(TutorialManagerInstaller, "Norvex.TutorialManagerInstaller")

}
