/*
 * Tracks how far a power is charged with a counter that runs down from the pieces needed to zero,
 * where zero means full. Whatever changes the counter can then pass the new progress on to the
 * power's views, which are looked up through its ViewsModule and receive it as an event.
 */
#include "BoardPowers/Modules/ChargingModule.h"

#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "MatchGame/Levels/BlockGoal.h"

namespace BoardPowers {

bool ChargingModule::HasView(const PowerViewId *viewId) const {
    // Compares addresses, so only the very same id asset matches.
    return std::ranges::any_of(definition.views, [&](const auto &view) { return view.Get() == viewId; });
}

bool ChargingModule::Detect(std::string_view name, int32_t variantIndex) const {
    return !definition.blockDetector || definition.blockDetector->Detect(MatchGame::NameId(name), variantIndex);
}

void ChargingModule::Reset(bool updateViews) {
    counter.Reset();
    if (updateViews)
        UpdateViews();
}

void ChargingModule::Collect(int32_t amount, bool updateViews) {
    counter.Consume(amount);
    if (updateViews)
        UpdateViews();
}

void ChargingModule::Set(int32_t amount, bool updateViews) {
    // The amount is what is still missing, so with a maximum of 10, 12 becomes 10, which is an
    // uncharged power, and -1 becomes 0, which is a full one.
    counter.Set(std::clamp(amount, 0, counter.MaxCount()));
    if (updateViews)
        UpdateViews();
}

// The argument's type picks the overload: Set(1, true) leaves one piece missing, while Set(1.0f,
// true) fills the power.
void ChargingModule::Set(float setPercent, bool updateViews) {
    const auto maximum = static_cast<float>(counter.MaxCount());
    // The cast drops the fraction, in favour of the player: with a maximum of 10 and 0.25, 7.5
    // becomes 7 missing pieces.
    counter.Set(static_cast<int32_t>(maximum - maximum * setPercent));
    if (updateViews)
        UpdateViews();
}

void ChargingModule::SendViewProgress(float progress) {
    const auto *views = Power().Modules().GetModule<ViewsModule>();
    // Without a progressEvent nothing is sent at all, not even the fullEvent.
    if (!definition.progressEvent || !views)
        return;
    for (const Ref<PowerViewId> &id : definition.views) {
        const Norvex::View *view = views->GetActiveView(*id);
        auto *broker = view ? view->GetComponent<Norvex::EventBroker>() : nullptr;
        // A full power gets the fullEvent instead of the progressEvent, not both. At 0.7 the views
        // receive the progressEvent with 0.7, at 1 the fullEvent with 1. If fullEvent is null,
        // they hear nothing of the last step.
        const auto &event = progress >= 1 ? definition.fullEvent : definition.progressEvent;
        if (broker && event)
            broker->HandleEvent(*event, progress);
    }
}

bool ChargingModule::Recharge(float) {
    if (IsFull())
        return false;
    // Logged before the counter is set, as Progress() would give 100% afterwards.
    Norvex::Services::GetLogger<ChargingModule>().Info("Recharging power {0} from: {1}%", Power().Name(),
                                                       Progress() * 100);
    counter.Set(0);
    UpdateViews();
    return true;
}

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> ChargingModuleDefinition::Create() {
    // The modifiers are applied once, when the module is created, so conditions that change later
    // don't alter its count.
    return std::make_shared<ChargingModule>(*this, ModuleIntFieldModifier::ApplyAll(countModifiers, count));
}

void ChargingModuleDefinition::Describe(TypeDescription<ChargingModuleDefinition> type) {
    type.Base<PowerModuleDefinition>()
        .Fields<&ChargingModuleDefinition::count, &ChargingModuleDefinition::countModifiers,
                &ChargingModuleDefinition::views, &ChargingModuleDefinition::progressEvent,
                &ChargingModuleDefinition::fullEvent, &ChargingModuleDefinition::blockDetector>();
}
DESCRIBED_TYPE(ChargingModuleDefinition, "BoardPowers.ChargingModuleDefinition")

}
