#include "Game/Pets/PetSuggester.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/IAvatarManager.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetsConfig.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

static void MoveNamedPetsToFront(std::vector<Ref<DataAsset>> &pets, const std::vector<std::string> &names) {
    for (auto name = names.rbegin(); name != names.rend(); ++name) {
        const auto pet = std::ranges::find_if(pets, [&](const Ref<DataAsset> &one) { return one->Name() == *name; });
        if (pet != pets.end())
            std::rotate(pets.begin(), pet, pet + 1);
    }
}

// It was unlocked at this level, and its tutorial is still to come.
static Ref<DataAsset> FindNewPet(const std::vector<Ref<DataAsset>> &pets, int32_t levelId) {
    const auto storage = ServiceRef<User>()->GetComponent<IAvatarUnlockStorage>();
    if (!storage)
        return nullptr;
    for (const Ref<DataAsset> &asset : pets) {
        const auto &pet = dynamic_cast<const IPetDefinition &>(*asset);
        if (pet.TutorialId().empty() || ServiceRef<Norvex::ITutorialManager>()->HasCompleted(pet.TutorialId()))
            continue;
        const int32_t stored = storage->GetAvatarUnlockLevel(*asset);
        if ((stored != 0 ? stored : pet.UnlockLevel()) == levelId)
            return asset;
    }
    return nullptr;
}

bool PetSuggester::Suggest(IPetSelector *selector) const {
    const ServiceRef<IPetAvatarManager> manager;
    const ServiceRef<ILevelDataPayload> level;
    const ServiceRef<User> user;
    if (!manager || !level || !user || !manager->PetSelectionModule() || !manager->PetLevelSuggestionModule())
        return false;
    const auto progression = user->GetComponent<ILevelProgressionManager>();
    if (!progression)
        return false;

    auto pets = manager->PetLevelSuggestionModule()->GetSuggested(*level, progression->LevelId(), true);
    std::erase_if(pets, [](const Ref<DataAsset> &one) { return !dynamic_cast<IPetDefinition *>(one.Get()); });
    if (pets.empty())
        return false;

    const auto config = Norvex::Services::Config()->Get<PetsConfig>();
    if (const LevelDefinition *definition = level->GetLevelDefinition()) {
        const std::vector<std::string> *names = config ? config->GetPetOverrides(definition) : nullptr;
        MoveNamedPetsToFront(pets, names ? *names : definition->modelPrototype.petsOverride);
    }
    const Ref<DataAsset> newPet = FindNewPet(pets, progression->LevelId());
    if (newPet)
        pets = {newPet};

    const bool playerChooses = selector && config && config->AllowSelection;
    if (playerChooses)
        selector->InitializePetSelector(*manager->PetSelectionModule(), pets, bool(newPet));
    else
        manager->PetSelectionModule()->SelectAvatar(pets.front());
    return playerChooses;
}

void PetSuggester::Describe(TypeDescription<PetSuggester> type) { type.Base<Component>().Interface<IPetSuggester>(); }
DESCRIBED_TYPE(PetSuggester, "Tarrowby.PetSuggester")

}
