#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Norvex {
class View;
}

namespace Tarrowby {

class IAvatarSelectionModule;
class IPetLevelSuggestionModule;

class IPetUnlockModule {
public:
    struct UnlockData {
        bool IsValid = false;
        int32_t level = 0;
    };

    virtual ~IPetUnlockModule() = default;
    virtual int32_t LevelsUntilEpicTokenBooster() const { return 5; }
    virtual bool IsAnyPetUnlocked() const = 0;
    virtual bool IsAllPetUnlocked() const { return false; }
    // By its definition.
    virtual bool HasAvatar(const DataAsset &avatar) const { return false; }
    // For a player who has come to this level.
    virtual bool CanUnlockPet(int32_t unlockedLevel) const = 0;
    // Those that come up to this level, or all for a negative one. Answers how many were new.
    virtual int32_t UnlockAllPets(bool markTutorialCompleted, int32_t upToLevel) = 0;

    // Where the next one comes, and the template of the box that the map shows there.
    virtual UnlockData NextPetUnlock(int32_t unlockedLevel, bool forceReset) { return {}; }
    virtual Norvex::View *NextUnlockMapView() const { return nullptr; }
};

class IPetAvailabilityModule {
public:
    virtual ~IPetAvailabilityModule() = default;
    virtual bool IsAvatarAvailable(const DataAsset &avatar) const = 0;
};

// What pets can wear.
class IWardrobeModule {
public:
    virtual ~IWardrobeModule() = default;
    virtual bool KnowsCollection(std::string_view collectionId) const = 0;
    // The player owns it.
    virtual bool Has(std::string_view collectionId) const = 0;
    virtual bool IsValidWearable(std::string_view id) const = 0;
    // The player has seen what is new.
    virtual void ClearNewlyUnlockedWearables() const {}
};

class IPetAvatarManager {
public:
    virtual ~IPetAvatarManager() = default;
    // Each may be none.
    virtual IAvatarSelectionModule *PetSelectionModule() const { return nullptr; }
    virtual const IPetLevelSuggestionModule *PetLevelSuggestionModule() const { return nullptr; }
    virtual IPetUnlockModule *PetUnlockModule() const = 0;
    virtual const IWardrobeModule *WardrobeModule() const = 0;
    virtual const IPetAvailabilityModule *PetAvailabilityModule() const { return nullptr; }
};

class IPetsTokenQuestModel : public virtual Norvex::IEventModel {};

}
