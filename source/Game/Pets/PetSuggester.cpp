/*
 * Turns the state of the current level and player into a ranked list of pets, then either hands
 * the list to a selector or selects its first pet. ProposePets takes the module's suggestions,
 * moves configured names to the front, keeps the entries that are PetDefinitions, and cuts the
 * list down to one pet if FindNewPet finds a match. Suggest acts on that proposal, and its result
 * tells the caller whether the choice was left to the selector.
 */
#include "Game/Pets/PetSuggester.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Pets/PetModules.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Pets = std::vector<Ref<PetDefinition>>;

namespace {

struct PetProposal {
    // Null if a needed service or module is absent. Suggest then returns without touching the
    // current selection.
    SelectionModule *selection = nullptr;
    // The suggested pets, best first.
    Pets pets;
    bool isNew = false;
};

}

// Finds the pet that was unlocked at this level and whose tutorial is still to come.
static Ref<PetDefinition> FindNewPet(const Pets &pets, const User &user, int32_t levelId) {
    const auto *storage = user.GetModule<AvatarUnlockStorage>();
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    for (const Ref<PetDefinition> &pet : pets) {
        // Without storage or tutorials no pet passes, so the result is null. A pet that has no
        // tutorial is never treated as new.
        if (!storage || !tutorials || !pet->tutorial || tutorials->HasCompleted(pet->tutorial->Name()))
            continue;
        // A stored level of 0 means that none is stored, and the definition's own level counts.
        // With 0 stored and an UnlockLevel() of 12 the pet matches level 12; with 9 stored it
        // matches level 9 instead.
        const int64_t stored = storage->GetAvatarUnlockLevel(*pet);
        if ((stored != 0 ? stored : pet->UnlockLevel()) == levelId)
            return pet;
    }
    return nullptr;
}

static PetProposal ProposePets() {
    const ServiceRef<IPetAvatarManager> manager;
    const ServiceRef<ILevelDataPayload> level;
    const ServiceRef<User> user;
    auto *suggestions = manager ? manager->GetModule<PetLevelSuggestionModule>() : nullptr;
    const auto *progression = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    if (!suggestions || !level || !progression)
        return {};

    PetProposal proposal{.selection = manager->GetModule<SelectionModule>()};
    std::vector<Ref<AvatarDefinition>> avatars;
    suggestions->GetSuggested(avatars, *level, progression->LevelId(), true);
    const auto *config = Norvex::Services::Config()->Get<PetsConfig>();
    if (const LevelDefinition *definition = level->GetLevelDefinition()) {
        // Null when neither the level's model nor the configuration names pets. The list in the
        // level's prototype is then used.
        const std::vector<std::string> *names = config ? config->GetPetOverrides(definition) : nullptr;
        PetSuggester::MoveNamedToFront(avatars, names ? *names : definition->modelPrototype.petsOverride);
    }
    for (const Ref<AvatarDefinition> &avatar : avatars) {
        if (const auto pet = DynamicCast<PetDefinition>(avatar))
            proposal.pets.push_back(pet);
    }

    // Searches the suggestions only, so a pet that the module didn't suggest can't be proposed as
    // new.
    if (const Ref<PetDefinition> newPet = FindNewPet(proposal.pets, *user, progression->LevelId())) {
        proposal.pets = {newPet};
        proposal.isNew = true;
    }
    return proposal;
}

bool PetSuggester::Suggest(IPetSelector *selector) const {
    const PetProposal proposal = ProposePets();
    if (!proposal.selection)
        return false;
    if (proposal.pets.empty()) {
        // Deselects the pet of the last level, which another player on this device may have selected.
        proposal.selection->DeselectAll();
        return false;
    }
    const auto *config = Norvex::Services::Config()->Get<PetsConfig>();
    const bool playerChooses = selector && config && config->AllowSelection;
    if (playerChooses)
        selector->InitializePetSelector(*proposal.selection, proposal.pets, proposal.isNew);
    else
        proposal.selection->SelectAvatar(proposal.pets.front());
    return playerChooses;
}

void PetSuggester::MoveNamedToFront(std::vector<Ref<AvatarDefinition>> &avatars,
                                    const std::vector<std::string> &names) {
    // Goes through the names backwards, because each pet found is put before those moved earlier.
    // With avatars A, B, C, D and names D, B, the first step gives B, A, C, D and the second D, B,
    // A, C. A name that matches no avatar is skipped, and the avatars not named keep their
    // relative order.
    for (auto name = names.rbegin(); name != names.rend(); ++name) {
        const auto avatar = std::ranges::find_if(avatars, [&](const auto &one) { return one->Name() == *name; });
        if (avatar != avatars.end())
            std::rotate(avatars.begin(), avatar, avatar + 1);
    }
}

void PetSuggester::Describe(TypeDescription<PetSuggester> type) { type.Base<Component>().Interface<IPetSuggester>(); }
DESCRIBED_TYPE(PetSuggester, "Tarrowby.PetSuggester")

}
