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

// Has a pre-warmer try again. There are FeatureBundleReadyPreWarmTrigger, FeatureBundleReadyValidatorPreWarmTrigger and
// GameEventPreWarmTrigger.
class ScriptablePreWarmTrigger : public DataAsset {
public:
    virtual void Initialize() = 0;
    Signal<ScriptablePreWarmTrigger> TryPrewarm;

    static void Describe(TypeDescription<ScriptablePreWarmTrigger> type);

protected:
    void RaiseTryPrewarm() { TryPrewarm.Raise(); }
};

// A component of an event that prepares its screens before they are first used: as soon as its conditions hold, it runs
// its steps once, each when the one before is done. It works with copies of all that it lists.
class FeaturePreWarmer final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using PreWarmingFinishedEvent = Tarrowby::PreWarmingFinishedEvent;

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    // Starts everything.
    void SetEventModel(Norvex::IEventModel *model) override;
    bool IsPreWarmed() const { return isPreWarmed; }

    static void Describe(TypeDescription<FeaturePreWarmer> type);

private:
    void Initialize();
    void InternalTryPreWarm();
    bool AreConditionsMet() const;
    void RunStep(size_t index);
    void FinishedPreWarming();

    // Those that judge an event are asked about this one, after all others.
    std::vector<Ref<Norvex::AssetValidator>> preWarmConditions;
    std::vector<Ref<ScriptablePreWarmTrigger>> preWarmTriggers;
    std::vector<Ref<ScriptablePreWarmStep>> preWarmSteps;

    std::vector<Owned<Norvex::AssetValidator>> instancedPreWarmConditions;
    std::vector<Owned<ScriptablePreWarmTrigger>> instancedPreWarmTriggers;
    std::vector<Owned<ScriptablePreWarmStep>> instancedPreWarmSteps;
    // Those of the run that is under way, which setting the model again does not end.
    std::vector<Owned<ScriptablePreWarmStep>> runningSteps;
    Norvex::IEventModel *eventModel = nullptr;
    bool isPreWarming = false;
    bool isPreWarmed = false;
};

}
