#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/PowerModule.h"

#include <map>

namespace BoardPowers {

// The actions with which a power replaces parts of a tree that several powers share.
class OverrideModule final : public PowerModule {
public:
    using ActionOverrides = std::map<const PowerActionOverrideId *, const PowerActionDefinition *>;

    OverrideModule(std::string name, ActionOverrides actionOverrides)
        : PowerModule(std::move(name)), actionOverrides(std::move(actionOverrides)) {}

    // Creates the action for the id; null if there is none.
    std::unique_ptr<IPowerAction> CreateOverrideActionInstance(const PowerActionOverrideId *id) const;

private:
    const ActionOverrides actionOverrides;
};

struct ActionOverrideEntry {
    Ref<PowerActionOverrideId> id;
    Ref<PowerActionDefinition> action;
    static void Describe(TypeDescription<ActionOverrideEntry> type);
};

class OverrideModuleDefinition final : public PowerModuleDefinition {
public:
    // Throws a DuplicateKeyError if an id is listed twice.
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    static void Describe(TypeDescription<OverrideModuleDefinition> type);

    std::vector<ActionOverrideEntry> actionOverrides;
};

}
