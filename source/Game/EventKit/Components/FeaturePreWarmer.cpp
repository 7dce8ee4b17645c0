/*
 * Prepares an event's features by running configured steps in sequence once all conditions hold,
 * and then announces the end with PreWarmingFinishedEvent. Setting the model makes fresh copies of
 * the configured assets and tries at once; after that, each trigger that raises TryPrewarm causes
 * another try. Two flags ensure that only one run is ever started. The triggers below listen to
 * the event service and differ in what makes them raise.
 */
#include "Game/EventKit/Components/FeaturePreWarmer.h"

#include "Game/EventKit/EventValidators.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static void TracePreWarmer(std::string_view function, std::string_view message) {
    Services::GetLogger<FeaturePreWarmer>().Debug("[FeaturePreWarmer][{0}] {1}", function, message);
}

// Null entries are dropped, so callers can use each copy without a check.
template <typename T>
static std::vector<Owned<T>> CopiesOf(const std::vector<Ref<T>> &assets) {
    std::vector<Owned<T>> copies;
    for (const Ref<T> &asset : assets) {
        if (asset)
            copies.push_back(CopyOf(*asset));
    }
    return copies;
}

static AbstractEventModelValidator *AsEventCondition(const Owned<AssetValidator> &condition) {
    return dynamic_cast<AbstractEventModelValidator *>(condition.get());
}

void FeaturePreWarmer::SetEventModel(IEventModel *model) {
    eventModel = model;
    Initialize();
}

void FeaturePreWarmer::Initialize() {
    instancedPreWarmConditions = CopiesOf(preWarmConditions);
    // Moves the validators of events to the end and otherwise keeps the order. With E for these
    // and P for plain ones, E1, P1, E2, P2 becomes P1, P2, E1, E2.
    std::ranges::stable_partition(instancedPreWarmConditions, std::not_fn(AsEventCondition));
    instancedPreWarmSteps = CopiesOf(preWarmSteps);
    for (const auto &step : instancedPreWarmSteps)
        step->Initialize(eventModel);
    instancedPreWarmTriggers = CopiesOf(preWarmTriggers);
    for (const auto &trigger : instancedPreWarmTriggers) {
        // Connected before the trigger starts to listen, so that nothing it raises is missed.
        trigger->TryPrewarm.Add(Delegate(this, &FeaturePreWarmer::InternalTryPreWarm));
        trigger->Initialize();
    }
    // The conditions may hold already, and then no trigger needs to fire.
    InternalTryPreWarm();
}

void FeaturePreWarmer::InternalTryPreWarm() {
    const auto trace = [](std::string_view message) { TracePreWarmer("InternalTryPreWarm", message); };
    trace("Call");
    if (!AreConditionsMet())
        return trace("Condition not met to pre warm");
    // This flag is never cleared, so setting another model later doesn't run the steps again.
    if (isPreWarmed)
        return trace("Is PreWarmed");
    if (isPreWarming)
        return trace("Is already pre warming");
    trace(instancedPreWarmSteps.empty() ? "No PreWarm steps" : "Pre warm start");
    // Set before the first step, since a step may itself cause an event that fires a trigger and
    // leads back here.
    isPreWarming = true;
    // Moving the steps out keeps them alive until their callbacks arrive, even if SetEventModel
    // refills the other list meanwhile.
    runningSteps = std::move(instancedPreWarmSteps);
    RunStep(0);
}

bool FeaturePreWarmer::AreConditionsMet() const {
    for (const Owned<AssetValidator> &condition : instancedPreWarmConditions) {
        AbstractEventModelValidator *ofEvent = AsEventCondition(condition);
        // Validators of events judge the model, the others need no argument. The first one that
        // fails ends the check and is named in the trace.
        if (ofEvent ? ofEvent->IsDataValid(eventModel) : condition->IsValid())
            continue;
        TracePreWarmer("InternalTryPreWarm", "Condition not met to pre warm - validator:" + condition->Name());
        return false;
    }
    return true;
}

void FeaturePreWarmer::RunStep(size_t index) {
    // Each step's callback starts the next one, so two steps run as RunStep(0), RunStep(1), and
    // RunStep(2) finishes. An empty list finishes at once. If a step didn't call back, the run
    // would stay open and block further tries.
    if (index < runningSteps.size())
        runningSteps[index]->PreWarm({this, [this, index] { RunStep(index + 1); }});
    else
        FinishedPreWarming();
}

void FeaturePreWarmer::FinishedPreWarming() {
    TracePreWarmer("FinishedPreWarming", "Pre warm finished");
    // Both flags change before the dispatch, so that a handler asking IsPreWarmed already gets
    // true.
    isPreWarming = false;
    isPreWarmed = true;
    PreWarmingFinishedEvent event;
    event.EventModel = eventModel;
    Services::Event()->Dispatch(event);
}

void FeaturePreWarmer::Describe(TypeDescription<FeaturePreWarmer> type) {
    using Self = FeaturePreWarmer;
    type.Base<DataAsset>().Fields<&Self::preWarmConditions, &Self::preWarmTriggers, &Self::preWarmSteps>();
}
DESCRIBED_TYPE(FeaturePreWarmer, "Tarrowby.FeaturePreWarmer")

void ScriptablePreWarmStep::Describe(TypeDescription<ScriptablePreWarmStep> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptablePreWarmStep, "Tarrowby.ScriptablePreWarmStep")

void ScriptablePreWarmTrigger::Describe(TypeDescription<ScriptablePreWarmTrigger> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptablePreWarmTrigger, "Tarrowby.ScriptablePreWarmTrigger")

// --- Triggers ---

using FeatureStateChange = FeatureService::FeatureStateChangeEvent;

// Fires whenever its asset bundle becomes ready.
class FeatureBundleReadyPreWarmTrigger final : public ScriptablePreWarmTrigger {
public:
    void Initialize() override {
        Services::Event()->AddEventHandler<FeatureStateChange>(this, &FeatureBundleReadyPreWarmTrigger::OnChange);
    }

    static void Describe(TypeDescription<FeatureBundleReadyPreWarmTrigger> type) {
        type.Base<ScriptablePreWarmTrigger>().Fields<&FeatureBundleReadyPreWarmTrigger::assetBundleName>();
    }

private:
    void OnChange(FeatureStateChange &event) {
        // The bundle's name must match, too, as this handler hears the state changes of all
        // features.
        if (event.CurrentState->Status == FeatureStatus::Ready && event.CurrentState->AssetBundle == assetBundleName)
            RaiseTryPrewarm();
    }

    std::string assetBundleName;
};
DESCRIBED_TYPE(FeatureBundleReadyPreWarmTrigger, "Tarrowby.FeatureBundleReadyPreWarmTrigger")

// Checks the validator whenever a feature changes its state. Fires the first time that the check succeeds, and never
// again.
class FeatureBundleReadyValidatorPreWarmTrigger final : public ScriptablePreWarmTrigger {
public:
    void Initialize() override {
        // The connection is kept so that OnChange can remove this handler later.
        listening = Services::Event()->AddEventHandler<FeatureStateChange>(
            this, &FeatureBundleReadyValidatorPreWarmTrigger::OnChange);
    }

    static void Describe(TypeDescription<FeatureBundleReadyValidatorPreWarmTrigger> type) {
        type.Base<ScriptablePreWarmTrigger>().Fields<&FeatureBundleReadyValidatorPreWarmTrigger::validator>();
    }

private:
    void OnChange() {
        if (!validator || !validator->IsValid())
            return;
        // Removed before raising, because the steps that start may change a feature's state and
        // would otherwise bring the trigger back here.
        Services::Event()->RemoveEventHandler<FeatureStateChange>(listening);
        RaiseTryPrewarm();
    }

    Ref<AssetValidator> validator;
    Connection listening;
};
DESCRIBED_TYPE(FeatureBundleReadyValidatorPreWarmTrigger, "Tarrowby.FeatureBundleReadyValidatorPreWarmTrigger")

// Fires at every event whose class is listed in preWarmEvents.
class GameEventPreWarmTrigger final : public ScriptablePreWarmTrigger {
public:
    struct SerializedGameEvent {
        static void Describe(TypeDescription<SerializedGameEvent> type) {
            type.Fields<&SerializedGameEvent::eventName>();
        }

        const Type *eventName = nullptr;
    };

    void Initialize() override {
        for (const SerializedGameEvent &entry : preWarmEvents) {
            // An entry without a class is skipped, as there is nothing to subscribe to.
            if (!entry.eventName)
                continue;
            Services::Event()->AddEventHandler(*entry.eventName, this, &GameEventPreWarmTrigger::GameEventHandler);
            TracePreWarmer("Initialize", "New handler for:" + entry.eventName->FullName());
        }
    }

    static void Describe(TypeDescription<GameEventPreWarmTrigger> type) {
        type.Base<ScriptablePreWarmTrigger>().Fields<&GameEventPreWarmTrigger::preWarmEvents>();
    }

private:
    void GameEventHandler(IGameEvent &event) {
        // The event serves only for the trace; its arrival alone is enough to raise.
        TracePreWarmer("GameEventHandler", "Call - event:" + Type::OfObject(event).FullName());
        RaiseTryPrewarm();
    }

    std::vector<SerializedGameEvent> preWarmEvents;
};
DESCRIBED_TYPE(GameEventPreWarmTrigger, "Tarrowby.GameEventPreWarmTrigger")

}
