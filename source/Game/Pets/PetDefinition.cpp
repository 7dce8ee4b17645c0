/*
 * Works out at which level a pet is unlocked and which view stands for it. The level comes from
 * the first source that has one. The view depends on the live configuration and on whether the
 * newer model can be used, with the UI view as the fallback.
 */
#include "Game/Pets/PetDefinition.h"

#include "Game/Pets/PetModules.h"
#include "Game/Pets/PetsConfig.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/UI/Motion/NewPetAnimationConfig.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

int32_t PetDefinition::UnlockLevel() const {
    // The order of the entries matters: if entries for 30 and 20 are both valid, the one listed
    // first wins. An entry without a validator is skipped.
    for (const UnlockLevelMap &map : unlockLevelMaps) {
        if (map.Validator && map.Validator->IsValid())
            return map.UnlockLevel;
    }
    const auto service = Services::Config();
    const auto *config = service ? service->Get<PetsConfig>() : nullptr;
    // A pointer tells a missing entry from a configured 0 or negative level, which is used as it
    // is.
    const int32_t *configured = config ? config->UnlockLevel.Find(storageId) : nullptr;
    return configured ? *configured : unlockLevel;
}

AvatarView *PetDefinition::GetUiView() const {
    return newUiView && Norvex::NewPetAnimationConfig::IsActive(key) ? newUiView.Get() : uiView.Get();
}

void PetDefinition::InstantiateTemplateAndGetAvatarView(Transform &parent, const ViewCreated &callback) const {
    const auto create = [&parent, callback](AvatarView *view) {
        callback(view ? Instantiate(view, &parent) : nullptr);
    };
    if (newModelTemplate.IsEmpty() || !NewPetModelModule::IsNewModelUsed())
        return create(GetUiView());
    // A failed load falls back to the UI view. If the definition is gone as well, the callback
    // gets null.
    const auto onLoaded = [pet = Ref<const PetDefinition>(this), create](const Ref<AvatarView> &model) {
        create(model || !pet ? model.Get() : pet->GetUiView());
    };
    Services::Asset()->Load<AvatarView>(newModelTemplate)->WithValue({&parent, onLoaded});
}

void PetDefinition::UnlockLevelMap::Describe(TypeDescription<UnlockLevelMap> type) {
    type.Fields<&UnlockLevelMap::Validator, &UnlockLevelMap::UnlockLevel>();
}
void PetDefinition::Describe(TypeDescription<PetDefinition> type) {
    type.Base<AvatarDefinition>()
        .Fields<&PetDefinition::uiObjectiveThumbNail, &PetDefinition::uiView, &PetDefinition::newUiView,
                &PetDefinition::newModelTemplate, &PetDefinition::key, &PetDefinition::unlockLevel,
                &PetDefinition::unlockLevelMaps, &PetDefinition::tutorial, &PetDefinition::suggestionWeightBonus>();
}
DESCRIBED_TYPE(PetDefinition, "Tarrowby.PetDefinition")

}
