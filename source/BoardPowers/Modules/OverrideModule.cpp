/*
 * Lets a power put its own action in the place of one in a shared tree. The definition turns its
 * list into a map keyed by the id's address, and the module creates a new action from it on each
 * request.
 */
#include "BoardPowers/Modules/OverrideModule.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

std::unique_ptr<IPowerAction> OverrideModule::CreateOverrideActionInstance(const PowerActionOverrideId *id) const {
    const auto found = actionOverrides.find(id);
    // An entry without an action gives null too, just like an id that isn't listed.
    return found != actionOverrides.end() && found->second ? found->second->CreatePowerAction() : nullptr;
}

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> OverrideModuleDefinition::Create() {
    OverrideModule::ActionOverrides overrides;
    for (const ActionOverrideEntry &entry : actionOverrides) {
        // The map holds plain pointers, so the definition's references must keep the assets alive.
        // Two entries without an id also count as duplicates.
        if (!overrides.emplace(entry.id.Get(), entry.action.Get()).second)
            throw DuplicateKeyError("An action is overridden twice in " + Name());
    }
    return std::make_shared<OverrideModule>(Name(), std::move(overrides));
}

void ActionOverrideEntry::Describe(TypeDescription<ActionOverrideEntry> type) {
    type.Fields<&ActionOverrideEntry::id, &ActionOverrideEntry::action>();
}

void OverrideModuleDefinition::Describe(TypeDescription<OverrideModuleDefinition> type) {
    type.Base<PowerModuleDefinition>().Fields<&OverrideModuleDefinition::actionOverrides>();
}
DESCRIBED_TYPE(OverrideModuleDefinition, "BoardPowers.OverrideModuleDefinition")

}
