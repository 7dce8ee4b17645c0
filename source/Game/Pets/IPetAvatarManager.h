#pragma once

#include "Game/Player/Avatars/AvatarModules.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {
class View;
}

namespace Tarrowby {

class PetDefinition;

// Which pets the player has, and where the next one waits. For the lower floors; the module is PetUnlockModule.
class IPetUnlockModule {
public:
    struct UnlockData {
        bool IsValid() const { return pet && level > 0 && island > 0; }
        void Reset() { *this = {.unlockedLevel = unlockedLevel}; }

        PetDefinition *pet = nullptr;
        // At which it comes.
        int32_t level = 0;
        // The page of the map, and how far the player was.
        int32_t island = 0;
        int32_t unlockedLevel = 0;
    };

    virtual ~IPetUnlockModule() = default;
    virtual bool IsAnyPetUnlocked() const = 0;
    virtual bool IsAllPetUnlocked() const = 0;
    // Those that come up to this level, or all for a negative one. Answers how many were new.
    virtual int32_t UnlockAllPets(bool markTutorialCompleted, int32_t upToLevel) = 0;
    // The answer is kept until the player gets further or to another page, or a reset is forced.
    virtual const UnlockData &NextPetUnlock(int32_t unlockedLevel, bool forceReset) = 0;
    // The template of the box that the map shows there.
    virtual Norvex::View *NextUnlockMapView() const = 0;
};

class IPetAvatarManager : public IAvatarManager {
public:
    // Those that there are at the moment, in the designers' order.
    virtual std::vector<Ref<AvatarDefinition>> AvatarDefinitions() const = 0;
    static void Describe(TypeDescription<IPetAvatarManager>) {}
};

// What pets can wear. For other features; the module is WardrobeModule.
class IWardrobeModule {
public:
    virtual ~IWardrobeModule() = default;
    virtual bool IsValidWearable(std::string_view id) const = 0;
    // The player owns all of it.
    virtual bool HasWholeCollection(std::string_view id) const = 0;
};

class IPetsTokenQuestModel : public virtual Norvex::IEventModel {};

}
