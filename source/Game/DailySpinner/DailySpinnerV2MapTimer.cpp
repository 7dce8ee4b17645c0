/*
 * Counts down to the next free spin on the map. One component waits until the wheel is enabled,
 * then loads the timer's template and places a copy under its parent. The copy refreshes its own
 * text each second. Both run their Bind again on DailySpinnerV2Changed, so a change can start the
 * loading or restart a countdown that has stopped. The copy leaves the ticker once a spin is free
 * or the wheel is disabled.
 */
#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/Events/DailyEvents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Shows beside the wheel's button how long it takes until the next free spin, or that there is one.
class DailySpinnerV2MapHudTimer final : public AbstractBindableComponent {
public:
    static constexpr std::string_view freeKey = "all_free_lower";

    void Bind() override {
        // Follows the ticker before the first refresh, because RefreshUI may call Unbind at once.
        // In the other order, the ticker would keep running although a spin is already free.
        SecondTicker::Follow({this, &DailySpinnerV2MapHudTimer::RefreshUI});
        RefreshUI();
    }
    void Unbind() override { SecondTicker::Leave({this, &DailySpinnerV2MapHudTimer::RefreshUI}); }

    static void Describe(TypeDescription<DailySpinnerV2MapHudTimer> type) {
        type.Base<AbstractBindableComponent>().Fields<&DailySpinnerV2MapHudTimer::timerText>();
    }

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        // The countdown stops itself at a free spin, so this event has to start it again once that
        // spin is used.
        Services::Event()->AddEventHandler<DailySpinnerV2Changed>(this, &DailySpinnerV2MapHudTimer::Bind);
    }
    void OnDestroyed() override {
        Unbind();
        AbstractBindableComponent::OnDestroyed();
    }

private:
    void RefreshUI() {
        if (!SetupUI())
            Unbind();
    }
    // Updates the timer. Returns whether the countdown goes on.
    bool SetupUI() {
        const DailySpinnerV2Manager &wheel = *ServiceRef<DailySpinnerV2Manager>();
        const bool isEnabled = wheel.Enabled(), isFree = isEnabled && wheel.FreeSpinAvailable();
        const bool isShown = isFree || (isEnabled && wheel.MapHudTimerEnabled());
        Host()->SetActive(isShown);
        if (isShown)
            timerText->SetText(isFree
                                   ? Services::Translation()->Translate(freeKey)
                                   : TimeFormat::SecondsToStandardizedHumanReadable(wheel.SecondsUntilNextFreeSpin()));
        // Goes on even while MapHudTimerEnabled keeps the timer hidden, so that the free label can
        // still appear when the seconds reach 0.
        return isEnabled && !isFree;
    }

    Ref<Label> timerText;
};

// Loads the timer as soon as the player has the wheel.
class DailySpinnerV2MapTimerManager final : public AbstractBindableComponent {
public:
    void Bind() override {
        const ServiceRef<DailySpinnerV2Manager> wheel;
        if (!shouldLoad || !wheel || !wheel->Enabled())
            return;
        // Cleared before the load starts: another Bind in the meantime must not load a second
        // timer, and a callback that fails at once must be able to set it again.
        shouldLoad = false;
        const auto load = Services::Asset()->Load<SceneObject>(timerTemplate);
        load->WithValue({this, [this](const Ref<SceneObject> &model) { OnLoadComplete(model.Get()); }});
    }
    void Unbind() override {}

    static void Describe(TypeDescription<DailySpinnerV2MapTimerManager> type) {
        using Self = DailySpinnerV2MapTimerManager;
        type.Base<AbstractBindableComponent>().Fields<&Self::timerParent, &Self::timerTemplate, &Self::timer>();
    }

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        Services::Event()->AddEventHandler<DailySpinnerV2Changed>(this, &DailySpinnerV2MapTimerManager::Bind);
    }

private:
    // After a failure, the next Bind tries again.
    void OnLoadComplete(SceneObject *model) {
        shouldLoad = !model;
        if (!model)
            return;
        timer = Instantiate(model, timerParent.Get())->GetComponent<DailySpinnerV2MapHudTimer>();
        timer->Bind();
    }

    Ref<Transform> timerParent;
    WeakReference timerTemplate;
    Ref<DailySpinnerV2MapHudTimer> timer;
    bool shouldLoad = true;
};

DESCRIBED_TYPE(DailySpinnerV2MapHudTimer, "Tarrowby.DailySpinnerV2MapHudTimer")
DESCRIBED_TYPE(DailySpinnerV2MapTimerManager, "Tarrowby.DailySpinnerV2MapTimerManager")

}
