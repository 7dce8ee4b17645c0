#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace MatchGame {
class AbstractLevelDefinition;
}

namespace Tarrowby {

// Which pets there are, from which level on, and which a level offers.
class PetsConfig final : public Norvex::AbstractConfigRoot {
public:
    // By the identifier under which a pet is stored.
    Norvex::ConfigMap<bool> Available;
    Norvex::ConfigMap<int32_t> UnlockLevel;
    // The player picks one before a level.
    bool AllowSelection = false;
    bool UseNewPetModel = false;
    bool EnableCostumes = true;
    bool EnableChargeReminder = true;

    // The level's own, else those configured under its name, else those under "*". None if there are no such.
    const std::vector<std::string> *GetPetOverrides(const MatchGame::AbstractLevelDefinition *levelDefinition) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PetsConfig> type);

private:
    Norvex::ConfigMap<std::vector<std::string>> petOverrideMappings;
};

}
