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
    // The views that show the progress, and the events that are sent to them.
    std::vector<Ref<PowerViewId>> views;
    Ref<Norvex::EventDefinition> progressEvent;
    Ref<Norvex::EventDefinition> fullEvent;
    // Decides which pieces charge the power; if null, all do.
    Ref<MatchGame::BlockDetector> blockDetector;
};

// Counts the pieces that a power still needs, and shows the progress on its views.
class ChargingModule : public PowerModule {
public:
    ChargingModule(const ChargingModuleDefinition &definition, int32_t count)
        : PowerModule(definition.Name()), definition(definition), counter(count) {}

    // How many pieces are missing.
    int32_t Count() const { return counter.Count(); }
    bool IsFull() const { return counter.IsEmpty(); }
    // From 0 to 1.
    float Progress() const { return counter.MaxCount() == 0 ? 1 : counter.Progress(); }
    bool HasView(const PowerViewId *viewId) const;
    // Whether a piece of this kind charges the power.
    bool Detect(std::string_view name, int32_t variantIndex) const;

    void Reset(bool updateViews);
    void Collect(int32_t amount, bool updateViews);
    // Sets how many pieces are missing, from 0 to the maximum.
    void Set(int32_t amount, bool updateViews);
    // Sets the progress, where 1 is full. Values outside 0 to 1 aren't corrected.
    void Set(float setPercent, bool updateViews);
    void UpdateViews() { SendViewProgress(Progress()); }
    virtual void SendViewProgress(float progress);
    // Charges the power completely, whatever the argument says. Returns false if it was full.
    virtual bool Recharge(float progress);
    // Starts again with this many pieces to collect, without updating the views.
    virtual void CounterOverride(int32_t maxCount) { counter = Norvex::Counter(maxCount); }

    void Attach() override { Reset(true); }

private:
    const ChargingModuleDefinition &definition;
    Norvex::Counter counter;
};

}
