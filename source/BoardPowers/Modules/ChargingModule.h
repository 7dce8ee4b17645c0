#pragma once

#include "BoardPowers/Modules/IntFieldModifiers.h"
#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/Utilities/Counter.h"

namespace MatchGame {
class BlockDetector;
}
namespace Norvex {
class EventDefinition;
}

namespace BoardPowers {

class ChargingModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    static void Describe(TypeDescription<ChargingModuleDefinition> type);

    int32_t count = 1;
    std::vector<Ref<ModuleIntFieldModifier>> countModifiers;
    // The views that show the progress, and the events which carry it there.
    std::vector<Ref<PowerViewId>> views;
    Ref<Norvex::EventDefinition> progressEvent;
    Ref<Norvex::EventDefinition> fullEvent;
    // Says which pieces charge it; without one, all do.
    Ref<MatchGame::BlockDetector> blockDetector;
};

// Counts down the pieces that a power still needs, and shows that on its views.
class ChargingModule : public PowerModule {
public:
    ChargingModule(const ChargingModuleDefinition &definition, int32_t count)
        : PowerModule(definition.Name()), definition(definition), counter(count) {}

    // What is missing.
    int32_t Count() const { return counter.Count(); }
    bool IsFull() const { return counter.IsEmpty(); }
    // From 0 to 1.
    float Progress() const { return counter.MaxCount() == 0 ? 1 : counter.Progress(); }
    bool HasView(const PowerViewId *viewId) const;
    // Whether such a piece charges it.
    bool Detect(std::string_view name, int32_t variantIndex) const;

    void Reset(bool updateViews);
    void Collect(int32_t amount, bool updateViews);
    // How much is missing, within the limits.
    void Set(int32_t amount, bool updateViews);
    // The share that is there. It is not limited.
    void Set(float setPercent, bool updateViews);
    void UpdateViews() { SendViewProgress(Progress()); }
    virtual void SendViewProgress(float progress);
    // Fills it, whatever the argument says; false when it was full.
    virtual bool Recharge(float progress);
    // Begins anew, with so many to collect. Views don't hear of it.
    virtual void CounterOverride(int32_t maxCount) { counter = Norvex::Counter(maxCount); }

    void Attach() override { Reset(true); }

private:
    const ChargingModuleDefinition &definition;
    Norvex::Counter counter;
};

}
