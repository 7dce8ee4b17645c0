/*
 * Decides which pets are available, whether the newer model is used, and when pets are unlocked.
 * NextPetUnlock finds the locked pet that is due first and caches it with the level at which the
 * player can get it. UnlockPet empties that cache, then unlocks the pet and announces it with
 * PetAwarded. The newer model's feature is requested when the map is ready, and counts as usable
 * only once it has been loaded.
 */
#include "Game/Pets/PetModules.h"

#include "Game/Events/PetEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Map/Island/BaseLevelIsland.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static const PetsConfig *FindPetsConfig() {
    const auto service = Services::Config();
    return service ? service->Get<PetsConfig>() : nullptr;
}

// --- Which pets are available ---

bool PetAvailabilityModule::IsAvatarAvailable(const std::string &storageId) const {
    // Without a configuration each pet is available. With one, a pet must be listed as true, so a
    // missing entry makes it unavailable.
    const bool *available = config ? config->Available.Find(storageId) : nullptr;
    return !config || (available && *available);
}

// --- The newer model ---

void NewPetModelModule::Attach() { Services::Event()->AddEventHandler<MapReady>(this, &NewPetModelModule::OnMapReady); }

void NewPetModelModule::OnMapReady() {
    const PetsConfig *config = FindPetsConfig();
    const ServiceRef<Norvex::FeatureService> features;
    if (config && config->UseNewPetModel && features)
        features->LoadBundleOnlyFeature(FEATURE_NAME);
}

// Asked anew on each call, so the answer can turn from false to true while the game runs. Code
// that needs a steady answer has to keep it, as PetModelWrapper does.
bool NewPetModelModule::CanUseNewModel() const {
    const PetsConfig *config = FindPetsConfig();
    const ServiceRef<Norvex::FeatureService> features;
    return config && config->UseNewPetModel && features && features->IsBundleOnlyFeatureReady(FEATURE_NAME, false);
}

bool NewPetModelModule::IsNewModelUsed() {
    const ServiceRef<IPetAvatarManager> pets;
    const auto *models = pets ? pets->GetModule<NewPetModelModule>() : nullptr;
    return models && models->CanUseNewModel();
}

// --- Unlocking ---

void PetUnlockModule::Attach() {
    // Held only from Attach to Detach, so methods that use it must check for null.
    user = Services::Container().Resolve<User>();
    UnlockModule::Attach();
}

void PetUnlockModule::Detach() {
    user = nullptr;
    UnlockModule::Detach();
}

std::vector<Ref<AvatarDefinition>> PetUnlockModule::Avatars() const {
    const auto *pets = dynamic_cast<const IPetAvatarManager *>(Owner());
    return pets ? pets->AvatarDefinitions() : std::vector<Ref<AvatarDefinition>>();
}

bool PetUnlockModule::IsAnyPetUnlocked() const {
    return std::ranges::any_of(Avatars(),
                               [&](const auto &each) { return IsPetUnlocked(DynamicCast<PetDefinition>(each).Get()); });
}

bool PetUnlockModule::IsAllPetUnlocked() const {
    // This is also true for an empty list, thus also if the owner isn't a pet manager.
    return std::ranges::all_of(Avatars(),
                               [&](const auto &each) { return IsPetUnlocked(DynamicCast<PetDefinition>(each).Get()); });
}

bool PetUnlockModule::EpicPetTokenBoosterUnlocked() const {
    if (!user || !storage)
        return false;
    return std::ranges::any_of(Avatars(), [&](const Ref<AvatarDefinition> &avatar) {
        // A pet that the player doesn't have gets level 0 and doesn't count. The distance must be
        // greater than the limit: if that were 10, a pet unlocked at level 20 would count from
        // level 31, not 30.
        const int64_t level = HasAvatar(avatar.Get()) ? storage->GetAvatarUnlockLevel(*avatar) : 0;
        return level > 0 && user->UnlockedLevel() - level > levelsUntilEpicTokenBooster;
    });
}

const IPetUnlockModule::UnlockData &PetUnlockModule::NextPetUnlock(int32_t unlockedLevel, bool forceReset) {
    const ServiceRef<IIslandManager> islands;
    const AbstractWorld *world = islands ? islands->CurrentIsland() : nullptr;
    // Without a current world the last result is returned as it is, even if a reset is forced.
    if (!world)
        return nextUnlock;
    const int32_t island = world->Id();
    // The cached result holds for one island and one unlocked level. A change of either starts a
    // new search.
    if (!forceReset && nextUnlock.IsValid() && nextUnlock.island == island && nextUnlock.unlockedLevel == unlockedLevel)
        return nextUnlock;

    nextUnlock.Reset();
    PetDefinition *next = nullptr;
    for (const Ref<AvatarDefinition> &avatar : Avatars()) {
        auto *pet = dynamic_cast<PetDefinition *>(avatar.Get());
        // Keeps the lowest unlock level, so negative levels come first. Only a higher level is
        // rejected, so the later pet wins a tie: with levels 20, 10 and 10 the third pet is taken.
        if (pet && !IsPetUnlocked(pet) && !(next && pet->UnlockLevel() > next->UnlockLevel()))
            next = pet;
    }
    if (!next)
        return nextUnlock;
    const int32_t level = next->UnlockLevel();
    nextUnlock = {.pet = next, .level = level, .island = island, .unlockedLevel = unlockedLevel};
    // In a rainbow run the pet gets no level. Elsewhere a pet whose level has been passed moves to
    // a later one: with a pet due at 12 and an unlocked level of 15, the search begins above 15. A
    // pet due at 15 keeps its level.
    if (world->Type() == WorldType::RAINBOW_RUN)
        nextUnlock.level = -1;
    else if (level < unlockedLevel)
        nextUnlock.level = FindNextUsableLevel(unlockedLevel, *next);
    return nextUnlock;
}

// Returns the first level, in the island's own order, that lies above unlockedLevel, isn't taken
// by an event on the map and suits the pet. Returns -1 if there is none or if something needed for
// the search is missing.
int32_t PetUnlockModule::FindNextUsableLevel(int32_t unlockedLevel, const PetDefinition &pet) const {
    const ServiceRef<IIslandManager> islands;
    const auto *island = islands ? dynamic_cast<BaseLevelIsland *>(islands->CurrentIsland()) : nullptr;
    const auto *suggestions = Owner()->GetModule<PetLevelSuggestionModule>();
    const ServiceRef<ILevelDataPayload> payload;
    if (!island || !suggestions || !payload)
        return -1;
    const auto quests = Services::QuestModelManager();
    const std::vector<IOnMapProgression *> events =
        quests ? quests->GetByType<IOnMapProgression>() : std::vector<IOnMapProgression *>();
    const auto isTaken = [&](int32_t level) {
        return std::ranges::any_of(events, [&](const auto *event) { return event->CanShowForLevel(level, true); });
    };
    for (const int32_t level : island->LevelNumbers()) {
        // The number is compared first, so events and rankings aren't asked about levels that are
        // already unlocked.
        if (level > unlockedLevel && !isTaken(level) && suggestions->GetLevelRanking(*payload, pet, level) > 0)
            return level;
    }
    return -1;
}

void PetUnlockModule::UnlockPet(int32_t level) {
    // Held in a reference of its own, because the cached entry is emptied before the pet is
    // awarded.
    const Ref<PetDefinition> pet = PreviewUnlockPet(level);
    if (!pet)
        return;
    // Emptied before the event is sent, so that a handler of PetAwarded that asks for the next pet
    // doesn't get this one from the cache.
    nextUnlock.Reset();
    AwardPetForLevel(level, *pet);
    LastUnlockedPet = pet;
}

void PetUnlockModule::AwardPetForLevel(int32_t levelNumber, PetDefinition &pet) {
    // Comes first, so that the handlers of PetAwarded and the check of the quests run when the pet
    // has already been unlocked.
    UnlockAvatar(pet, levelNumber);
    PetAwarded awarded;
    awarded.PetAvatar = &pet;
    Services::Event()->Dispatch(awarded);
    if (const ServiceRef<Norvex::QuestStateController> quests; quests)
        quests->Check();
}

// Returns how many pets were newly unlocked. It doesn't go through AwardPetForLevel, so it sends
// no PetAwarded itself and doesn't check the quests. A negative upToLevel means no limit; with 20,
// a pet due at 20 is included and one due at 21 isn't.
int32_t PetUnlockModule::UnlockAllPets(bool markTutorialCompleted, int32_t upToLevel) {
    auto *tutorials = user ? user->GetComponent<Tarrowby::Tutorials>() : nullptr;
    int32_t count = 0;
    for (const Ref<AvatarDefinition> &avatar : Avatars()) {
        const auto *pet = dynamic_cast<PetDefinition *>(avatar.Get());
        if (!pet || IsPetUnlocked(pet) || (upToLevel >= 0 && pet->UnlockLevel() > upToLevel))
            continue;
        UnlockAvatar(*pet, pet->UnlockLevel());
        ++count;
        if (markTutorialCompleted && tutorials && pet->tutorial)
            tutorials->MarkCompleted(pet->tutorial->Name());
    }
    return count;
}

void PetAvailabilityModule::Describe(TypeDescription<PetAvailabilityModule> type) { type.Base<AvailabilityModule>(); }
void PetUnlockModule::Describe(TypeDescription<PetUnlockModule> type) { type.Base<UnlockModule>(); }
void NewPetModelModule::Describe(TypeDescription<NewPetModelModule>) {}
DESCRIBED_TYPE(PetAvailabilityModule, "Tarrowby.PetAvailabilityModule")
DESCRIBED_TYPE(NewPetModelModule, "Tarrowby.NewPetModelModule")
DESCRIBED_TYPE(PetUnlockModule, "Tarrowby.PetUnlockModule")

}
