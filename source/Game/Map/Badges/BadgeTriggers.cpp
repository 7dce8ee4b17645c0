#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

// What the badges do when the map comes to rest, as steps of its sequence.
namespace Tarrowby {

using namespace Norvex;

static Component *FindMapHud() {
    const ServiceRef<IUserInterfaceService> screens;
    return screens ? screens->ComponentRegistry().Get(UIComponentRegistryKey::MapHudNavPageHome) : nullptr;
}

// Runs the action once all badges are loaded, so that nothing that they have to show is missed. If new ones were
// loaded, it waits one more frame, until they know their events.
static void OnceAllAreThere(BadgeManager &badges, const Action &action) {
    if (!badges.TryUpdateBadgeLayout([action] { Services::Async()->OnNextFrame(action); }))
        action();
}

static const WendalSmallFeatureConfig &Times() { return *Services::Config()->Get<WendalSmallFeatureConfig>(); }

// In seconds.
static constexpr float FALLBACK_MAX_TIME = 10;

static float MaxTime() {
    for (const float time : {Times().badgeSliderExecutionTime, Times().badgeTriggerExecutionTime})
        if (time >= 0)
            return time;
    return FALLBACK_MAX_TIME;
}

static bool IsPlayerInHaste() { return ServiceRef<Greeting>()->IsHastened(); }

// Calls the action after so many seconds, or as soon as the player is in haste.
static Routine EndAfter(float seconds, Action action) {
    for (; seconds > 0 && !IsPlayerInHaste(); seconds -= FrameTime::Delta())
        co_await NextFrame();
    action();
}

static std::string WhatOf(const std::exception &error) { return error.what(); }

// Makes the badges' notices slide out.
class BadgeSliderTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override {
        ScriptableSequencedTrigger::Execute(std::move(onComplete));
        Component *const mapHud = FindMapHud();
        const auto badges = mapHud ? mapHud->GetComponent<BadgeManager>() : nullptr;
        if (!badges) {
            TypedLogger().Error("BadgeSliderTrigger could not get SliderManager");
            return Complete();
        }
        // The player may have gone on to a level during the steps before this one.
        if (!badges->Host()->IsActiveInHierarchy())
            return Complete();
        // The notices' cooldowns count arrivals on the map. If the map was already at rest, this isn't one.
        if (!ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
            badges->SliderManager().OnMapRefresh();
        if (IsPlayerInHaste())
            return Complete();
        maxTimeRoutine.Stop();
        isRunning = true;
        OnceAllAreThere(*badges, {this, [this, badges = Ref(badges)] {
                                      if (badges)
                                          PlaySliders(*badges);
                                  }});
        // Limits the time of this step. If no badge had a notice to show, the step is complete already.
        if (isRunning)
            maxTimeRoutine = Services::Async()->StartRoutine(
                EndAfter(MaxTime(), Delegate(this, &BadgeSliderTrigger::CompleteFallback)));
    }

    static void Describe(TypeDescription<BadgeSliderTrigger> type) { type.Base<ScriptableSequencedTrigger>(); }

private:
    void PlaySliders(const BadgeManager &badges) {
        if (!isRunning)
            return;
        try {
            badges.SliderManager().PlaySliders(Delegate(this, &BadgeSliderTrigger::Complete));
        } catch (const std::exception &error) {
            TypedLogger().Error("Exception on badge sliders. Exception:{0}", WhatOf(error));
            Complete();
        }
    }
    void CompleteFallback() {
        if (!IsPlayerInHaste())
            TypedLogger().Warn("Completing BadgeSliderTrigger on fallback max time.");
        Complete();
    }
    void Complete() override {
        isRunning = false;
        maxTimeRoutine.Stop();
        ScriptableSequencedTrigger::Complete();
    }

    bool isRunning = false;
    Routine maxTimeRoutine;
};
DESCRIBED_TYPE(BadgeSliderTrigger, "Tarrowby.BadgeSliderTrigger")

// Has each badge play its animation of what has changed.
class BadgeAnimationTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override {
        ScriptableSequencedTrigger::Execute(std::move(onComplete));
        Component *const mapHud = FindMapHud();
        const auto badges = mapHud ? mapHud->GetComponent<BadgeManager>() : nullptr;
        if (!badges) {
            TypedLogger().Error(mapHud ? "BadgeAnimationTrigger could not get badgeManager from mapHudComponent"
                                       : "BadgeAnimationTrigger could not get mapHudComponent from ComponentRegistry");
            return Complete();
        }
        CompleteAfter(MaxTime());
        OnceAllAreThere(*badges, {this, [this, badges = Ref(badges)] {
                                      if (badges)
                                          Play(*badges);
                                  }});
    }

    static void Describe(TypeDescription<BadgeAnimationTrigger> type) { type.Base<ScriptableSequencedTrigger>(); }

private:
    void Play(BadgeManager &badges) {
        float time = 0;
        try {
            const float longest = badges.PlayMapAnimations();
            const float configured = Times().badgeTriggerExecutionTime;
            time = configured >= 0 && longest > 0 ? configured : longest;
        } catch (const std::exception &error) {
            TypedLogger().Error("Exception on badge animations. Exception:{0}", WhatOf(error));
        }
        if (time > 0)
            CompleteAfter(time);
        else
            Complete();
    }
    void CompleteAfter(float seconds) {
        badgeAnimMaxTimeRoutine.Stop();
        badgeAnimMaxTimeRoutine =
            Services::Async()->StartRoutine(EndAfter(seconds, Delegate(this, &BadgeAnimationTrigger::Complete)));
    }
    void Complete() override {
        badgeAnimMaxTimeRoutine.Stop();
        ScriptableSequencedTrigger::Complete();
    }

    Routine badgeAnimMaxTimeRoutine;
};
DESCRIBED_TYPE(BadgeAnimationTrigger, "Tarrowby.BadgeAnimationTrigger")

}
