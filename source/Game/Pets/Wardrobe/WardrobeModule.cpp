/*
 * Indexes all clothes at construction and answers questions about them by joining that index with
 * the player's stored state. The constructor needs only the designers' categories; Attach then
 * fetches the three storages, and whatever concerns ownership, new pieces or outfits must wait for
 * it. State refers to clothes by name, so reads go through the index and a name it lacks counts as
 * nothing. Changes to outfits are stored first and then announced with an OutfitChange, which
 * listeners can answer by reading the slots again.
 */
#include "Game/Pets/Wardrobe/WardrobeModule.h"

#include "Game/Events/PetEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

WardrobeModule::WardrobeModule(const Categories &categories, const Slots &allowedSlots)
    : categories(categories), allowedSlots(allowedSlots) {
    for (const Ref<WearableCategoryDefinition> &category : categories) {
        for (const Ref<WearableCollectionDefinition> &collection : category->collections) {
            // Searches the collections added so far, so a collection listed in two categories is
            // refused as well.
            if (GetCollection(collection->Name()))
                throw DuplicateKeyError("There are two collections " + collection->Name());
            collections.push_back(collection);
            // Starts at 1, so versions 1, 3 and 2 give 3, and no collections at all give 1.
            highestCollectionVersionLoaded = std::max(highestCollectionVersionLoaded, collection->version);
            for (const Ref<WearableDefinition> &wearable : collection->wearables) {
                // The emplace fails if the name is taken. A piece therefore belongs to one
                // collection at most, which makes the answer of GetCollectionFromWearable
                // unambiguous.
                if (!wearables.emplace(wearable->Name(), wearable).second)
                    throw DuplicateKeyError("There are two pieces " + wearable->Name());
            }
        }
    }
}

WardrobeModule *WardrobeModule::Find() {
    const ServiceRef<IPetAvatarManager> pets;
    return pets ? pets->GetModule<WardrobeModule>() : nullptr;
}

void WardrobeModule::Attach() {
    const auto &state = *Owner()->GetModule<AvatarStorageModule>();
    wearablesStorage = state.Find<AvatarWearablesStorage>();
    avatarOutfitStorage = state.Find<AvatarOutfitStorage>();
    newAvatarWearableStorage = state.Find<AvatarNewWearableStorage>();
    // The methods below use these pointers without testing them, so a missing storage has to stop
    // the start here.
    if (!wearablesStorage || !avatarOutfitStorage || !newAvatarWearableStorage)
        throw MissingReferenceError("The player's state has no place for clothes");
    // If the player has seen version 2 and version 3 is loaded, the wardrobe counts as new; with 3
    // seen it doesn't. The comparison is made only here, so storing a higher seen version later
    // leaves the flag alone.
    hasNewCollectionVersion = wearablesStorage->GetLatestWearableVersionSeen() < highestCollectionVersionLoaded;
    // After a change of the state all pets are dressed again: another player may have signed in, or another device may
    // have dressed them.
    Services::Event()->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &WardrobeModule::DressAllAnew);
}

// --- All clothes ---

bool WardrobeModule::HasSlot(const Ref<WearableSlotId> &slot) const {
    // A null slot is never allowed, even if the list itself has an empty entry.
    return slot && std::ranges::count(allowedSlots, slot) > 0;
}

WearableDefinition *WardrobeModule::GetWearable(std::string_view id) const {
    const auto found = wearables.find(id);
    return found == wearables.end() ? nullptr : found->second.Get();
}

// Returns the first fitting asset in list order. Null entries are skipped before the test, so the
// predicates may dereference what they get.
template <typename T>
static T *FindIn(const std::vector<Ref<T>> &assets, const auto &fits) {
    const auto found = std::ranges::find_if(assets, [&](const Ref<T> &asset) { return asset && fits(*asset); });
    return found == assets.end() ? nullptr : found->Get();
}

// Compares by identity, not by name: another asset with the same name isn't found.
template <typename T>
static bool Lists(const std::vector<Ref<T>> &assets, const T &wanted) {
    return std::ranges::any_of(assets, [&](const Ref<T> &asset) { return asset == &wanted; });
}

WearableCollectionDefinition *WardrobeModule::GetCollection(std::string_view id) const {
    return FindIn(collections, [&](const auto &collection) { return collection.Name() == id; });
}

WearableCollectionDefinition *WardrobeModule::GetCollectionFromWearable(const WearableDefinition &wearable) const {
    return FindIn(collections, [&](const auto &collection) { return Lists(collection.wearables, wearable); });
}

WearableCategoryDefinition *WardrobeModule::GetCategory(std::string_view id) const {
    return FindIn(categories, [&](const auto &category) { return category.Name() == id; });
}

WearableCategoryDefinition *
WardrobeModule::GetCategoryFromCollection(const WearableCollectionDefinition &collection) const {
    return FindIn(categories, [&](const auto &category) { return Lists(category.collections, collection); });
}

// --- What the player owns ---

bool WardrobeModule::Has(std::string_view wearableName) const {
    // A name that is missing from the index counts as not owned, whatever the storage holds.
    const WearableDefinition *wearable = GetWearable(wearableName);
    return wearable && wearablesStorage->IsUnlocked(*wearable);
}

bool WardrobeModule::Has(const WearableCollectionDefinition &collection) const {
    // An empty collection counts as owned, while a null entry makes the answer false.
    return std::ranges::all_of(collection.wearables, [&](const auto &wearable) { return wearable && Has(*wearable); });
}

void WardrobeModule::Unlock(const WearableDefinition &wearable) {
    Unlock(wearable, Norvex::DateTimeUtil::GetUnixTime());
}

void WardrobeModule::Unlock(const WearableCollectionDefinition &collection) {
    // Read once, so that all pieces of the collection get the same unlock time.
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    for (const Ref<WearableDefinition> &wearable : collection.wearables)
        Unlock(*wearable, now);
}

// Writes to both storages: the first is what Has reads, the second what HasNewlyUnlockedWearable
// reads. Writing just one would leave a piece owned but not new, or new but not owned.
void WardrobeModule::Unlock(const WearableDefinition &wearable, int64_t now) {
    wearablesStorage->Unlock(wearable, now);
    newAvatarWearableStorage->AddUnlock(wearable, now);
}

WearableDefinition *WardrobeModule::SelectRandomWearable(const WearableCategoryDefinition *category, bool) const {
    std::vector<WearableDefinition *> candidates;
    if (!category)
        return nullptr;
    for (const Ref<WearableCollectionDefinition> &collection : category->collections) {
        for (const Ref<WearableDefinition> &wearable : collection->wearables) {
            if (!Has(*wearable))
                candidates.push_back(wearable.Get());
        }
    }
    // Covers an empty category as well as one the player owns completely; there would be nothing
    // to draw an index for.
    if (candidates.empty())
        return nullptr;
    Norvex::Randomizer random(Norvex::Randomizer::RandomSeed());
    return candidates[size_t(random.CreateInt(0, int32_t(candidates.size())))];
}

// --- What the player has not seen ---

bool WardrobeModule::HasNewlyUnlockedWearable() const {
    // New collections alone are enough. Otherwise only pieces in the index are looked up, so a
    // stored name without a piece can't keep the mark alive.
    return hasNewCollectionVersion || std::ranges::any_of(wearables, [&](const auto &entry) {
               return entry.second && newAvatarWearableStorage->Contains(*entry.second);
           });
}

// Clears both causes of the mark, but the flag only in memory. Unless
// UpdateHighestCollectionVersionSeen has stored the version too, the next Attach sets it again.
void WardrobeModule::ClearNewlyUnlockedWearables() {
    newAvatarWearableStorage->ResetStorage();
    hasNewCollectionVersion = false;
}

void WardrobeModule::UpdateHighestCollectionVersionSeen() {
    wearablesStorage->SetLatestWearableVersionSeen(highestCollectionVersionLoaded);
}

// --- What companions wear ---

static void TellOfChange(const AvatarDefinition &avatar) {
    OutfitChange change;
    change.avatar = &avatar;
    Services::Event()->Dispatch(change);
}

WearableDefinition *WardrobeModule::GetOutfitSlot(const AvatarDefinition &avatar, const WearableSlotId &slot) const {
    const std::optional<std::string> worn = avatarOutfitStorage->GetOutfitSlot(avatar, slot);
    // A stored name that no longer has a piece reads like an empty slot.
    return worn ? GetWearable(*worn) : nullptr;
}

void WardrobeModule::EquipWearable(const AvatarDefinition &avatar, const WearableDefinition &wearable) {
    // The slot comes from the piece itself, so the piece must have one. Whatever was in that slot
    // is replaced.
    avatarOutfitStorage->SetOutfitSlot(avatar, *wearable.slot, &wearable);
    TellOfChange(avatar);
}

void WardrobeModule::ClearOutfitSlot(const AvatarDefinition &avatar, const WearableSlotId &slot) {
    avatarOutfitStorage->SetOutfitSlot(avatar, slot, nullptr);
    TellOfChange(avatar);
}

// Leaves the avatar of the change unset, unlike TellOfChange, because the change concerns all
// companions.
void WardrobeModule::DressAllAnew() { Services::Event()->Dispatch<OutfitChange>(); }

void WardrobeModule::Describe(TypeDescription<WardrobeModule>) {}
// These two lists are what Create passes to the module, which keeps its own copies.
void WardrobeModuleDefinition::Describe(TypeDescription<WardrobeModuleDefinition> type) {
    type.Base<AvatarModuleDefinition>()
        .Fields<&WardrobeModuleDefinition::categories, &WardrobeModuleDefinition::allowedSlots>();
}
DESCRIBED_TYPE(WardrobeModule, "Tarrowby.WardrobeModule")
DESCRIBED_TYPE(WardrobeModuleDefinition, "Tarrowby.WardrobeModuleDefinition")

}
