#pragma once

#include "Game/Events/LiveEvents.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

class IFeaturePreWarmStep {
public:
    virtual ~IFeaturePreWarmStep() = default;
    virtual void Initialize(Norvex::IEventModel *eventModel) = 0;
    // Calls back exactly once, now or later.
    virtual void PreWarm(Action done) = 0;
};

class ScriptablePreWarmStep : public DataAsset, public IFeaturePreWarmStep {
public:
    static void Describe(TypeDescription<ScriptablePreWarmStep> type);
};

// Makes a FeaturePreWarmer check its conditions again. The subclasses are FeatureBundleReadyPreWarmTrigger,
// FeatureBundleReadyValidatorPreWarmTrigger and GameEventPreWarmTrigger.
class ScriptablePreWarmTrigger : public DataAsset {
public:
    virtual void Initialize() = 0;
    Signal<ScriptablePreWarmTrigger> TryPrewarm;

    static void Describe(TypeDescription<ScriptablePreWarmTrigger> type);

protected:
    void RaiseTryPrewarm() { TryPrewarm.Raise(); }
};

// A component of an event that prepares its screens before they are first used: as soon as its conditions hold, it runs
// its steps once, one after another. It works with its own copies of the conditions, triggers and steps.
class FeaturePreWarmer final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using PreWarmingFinishedEvent = Tarrowby::PreWarmingFinishedEvent;

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    // Also starts the pre-warming. If its conditions don't hold yet, a trigger starts it later.
    void SetEventModel(Norvex::IEventModel *model) override;
    bool IsPreWarmed() const { return isPreWarmed; }

    static void Describe(TypeDescription<FeaturePreWarmer> type);

private:
    void Initialize();
    void InternalTryPreWarm();
    bool AreConditionsMet() const;
    void RunStep(size_t index);
    void FinishedPreWarming();

    // What must hold before the steps run. Validators of events are asked about eventModel, and are checked last.
    std::vector<Ref<Norvex::AssetValidator>> preWarmConditions;
    std::vector<Ref<ScriptablePreWarmTrigger>> preWarmTriggers;
    std::vector<Ref<ScriptablePreWarmStep>> preWarmSteps;

    std::vector<Owned<Norvex::AssetValidator>> instancedPreWarmConditions;
    std::vector<Owned<ScriptablePreWarmTrigger>> instancedPreWarmTriggers;
    std::vector<Owned<ScriptablePreWarmStep>> instancedPreWarmSteps;
    // The steps of the current run. They are kept apart, because SetEventModel replaces instancedPreWarmSteps even
    // during a run.
    std::vector<Owned<ScriptablePreWarmStep>> runningSteps;
    Norvex::IEventModel *eventModel = nullptr;
    bool isPreWarming = false;
    bool isPreWarmed = false;
};

}
