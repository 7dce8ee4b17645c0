/*
 * Reads the configuration of pets and works out which pet names a level should favour. FromObject
 * fills the settings and the map of overrides, and GetPetOverrides consults that map after the
 * level's own model.
 */
#include "Game/Pets/PetsConfig.h"

#include "Game/Levels/LevelDefinition.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

const std::vector<std::string> *
PetsConfig::GetPetOverrides(const MatchGame::AbstractLevelDefinition *levelDefinition) const {
    if (!levelDefinition)
        return nullptr;
    const LevelModel *model = levelDefinition->GetModel<LevelModel>();
    // An empty list counts as no list, so the search goes on to the next source. If the model's
    // list is empty and the level's name maps to one pet, that pet wins over the entries under
    // "*".
    for (const std::vector<std::string> *pets :
         {model ? &model->petsOverride : nullptr, petOverrideMappings.Find(levelDefinition->Name()),
          petOverrideMappings.Find("*")}) {
        if (pets && !pets->empty())
            return pets;
    }
    return nullptr;
}

void PetsConfig::FromObject(const Value &value) {
    // The fallback values come from a fresh object's initializers, not from this object, which may
    // hold the values of an earlier read.
    const PetsConfig defaults;
    ConfigReader(value)
        .ReadAnew("available", Available)
        .ReadAnew("unlockLevel", UnlockLevel)
        .ReadDefaulted("allowSelection", AllowSelection, defaults.AllowSelection)
        .ReadDefaulted("useNewPetModel", UseNewPetModel, defaults.UseNewPetModel)
        .ReadDefaulted("enableCostumes", EnableCostumes, defaults.EnableCostumes)
        .ReadDefaulted("enableChargeReminder", EnableChargeReminder, defaults.EnableChargeReminder)
        .ReadAnew("overrides", petOverrideMappings);
}

void PetsConfig::Describe(TypeDescription<PetsConfig> type) { type.Mark(ConfigRootAttribute{"pets"}); }
DESCRIBED_TYPE(PetsConfig, "Tarrowby.PetsConfig")
DESCRIBED_TYPE(ConfigRootHandler<PetsConfig>, "Tarrowby.PetsConfigHandler")

}
