#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace Tarrowby {

// Which pets are available, the level that unlocks each, and which pets a level suggests first.
class PetsConfig final : public Norvex::AbstractConfigRoot {
public:
    // Keyed by the identifier under which a pet is stored.
    Norvex::ConfigMap<bool> Available;
    Norvex::ConfigMap<int32_t> UnlockLevel;
    // Whether the player picks a pet before a level.
    bool AllowSelection = false;
    bool UseNewPetModel = false;
    bool EnableCostumes = true;
    bool EnableChargeReminder = true;

    // The level's own pets, otherwise those configured under its name, otherwise those under "*". Null if there are
    // none.
    const std::vector<std::string> *GetPetOverrides(const MatchGame::AbstractLevelDefinition *levelDefinition) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PetsConfig> type);

private:
    Norvex::ConfigMap<std::vector<std::string>> petOverrideMappings;
};

}
