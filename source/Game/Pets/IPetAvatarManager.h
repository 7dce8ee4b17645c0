#pragma once

#include "Game/Player/Avatars/AvatarModules.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {
class View;
}

namespace Tarrowby {

class PetDefinition;

// Tells lower floors which pets the player has, and where the next one waits. Implemented by PetUnlockModule.
class IPetUnlockModule {
public:
    struct UnlockData {
        bool IsValid() const { return pet && level > 0 && island > 0; }
        void Reset() { *this = {.unlockedLevel = unlockedLevel}; }

        PetDefinition *pet = nullptr;
        // The level at which the next pet waits.
        int32_t level = 0;
        // The map page and the player's progress for which this data was computed.
        int32_t island = 0;
        int32_t unlockedLevel = 0;
    };

    virtual ~IPetUnlockModule() = default;
    virtual bool IsAnyPetUnlocked() const = 0;
    virtual bool IsAllPetUnlocked() const = 0;
    // Unlocks the pets of all levels up to upToLevel, or every pet if it is negative. Returns how many were new.
    virtual int32_t UnlockAllPets(bool markTutorialCompleted, int32_t upToLevel) = 0;
    // Finds where the next pet waits. The result is cached until the player gets further or to another page of the map,
    // or forceReset is true.
    virtual const UnlockData &NextPetUnlock(int32_t unlockedLevel, bool forceReset) = 0;
    // The template of the box in which the next pet waits on the map.
    virtual Norvex::View *NextUnlockMapView() const = 0;
};

class IPetAvatarManager : public IAvatarManager {
public:
    // The pets that are available at the moment, in the designers' order.
    virtual std::vector<Ref<AvatarDefinition>> AvatarDefinitions() const = 0;
    static void Describe(TypeDescription<IPetAvatarManager>) {}
};

// Tells other features about the pets' clothes. Implemented by WardrobeModule.
class IWardrobeModule {
public:
    virtual ~IWardrobeModule() = default;
    virtual bool IsValidWearable(std::string_view id) const = 0;
    virtual bool HasWholeCollection(std::string_view id) const = 0;
};

class IPetsTokenQuestModel : public virtual Norvex::IEventModel {};

}
