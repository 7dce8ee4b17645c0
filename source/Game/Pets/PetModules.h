#pragma once

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/PetsConfig.h"

// The modules of the PetAvatarManager.
namespace Tarrowby {

class User;

// Makes the pets available that the configuration lists, or all pets if there is no configuration.
class PetAvailabilityModule final : public ConfiguredAvailabilityModule<PetsConfig> {
public:
    bool IsAvatarAvailable(const AvatarDefinition &avatar) const override {
        return IsAvatarAvailable(avatar.storageId);
    }
    bool IsAvatarAvailable(const std::string &storageId) const override;

    static void Describe(TypeDescription<PetAvailabilityModule> type);
};

// Loads the newer model of the pets, which is a download of its own, if the live configuration switches it on.
class NewPetModelModule final : public AvatarModule, public Target {
public:
    static constexpr const char *FEATURE_NAME = "newPetModel";

    void Attach() override;
    bool CanUseNewModel() const;
    // Whether pets that have a newer model are shown with it. False if there is no NewPetModelModule.
    static bool IsNewModelUsed();

    static void Describe(TypeDescription<NewPetModelModule> type);

private:
    void OnMapReady();
};

// Pets are unlocked one after the other, each at its level of the main map.
class PetUnlockModule final : public UnlockModule, public IPetUnlockModule {
public:
    explicit PetUnlockModule(const Ref<Norvex::View> &nextUnlockMapView) : nextUnlockMapView(nextUnlockMapView) {}

    void Attach() override;
    void Detach() override;

    // --- The player's pets ---

    bool IsPetUnlocked(const PetDefinition *pet) const { return HasAvatar(pet); }
    bool IsAnyPetUnlocked() const override;
    bool IsAllPetUnlocked() const override;
    // Whether the player got a pet more than levelsUntilEpicTokenBooster levels ago.
    bool EpicPetTokenBoosterUnlocked() const;
    int32_t levelsUntilEpicTokenBooster = 5;

    // --- The next pet ---

    // Finds the next pet and the level that unlocks it. If the player has passed that level, another one replaces it:
    // the next level of the current island that suits the pet and that no event uses.
    const UnlockData &NextPetUnlock(int32_t unlockedLevel, bool forceReset) override;
    Norvex::View *NextUnlockMapView() const override { return nextUnlockMapView.Get(); }
    // CanUnlockPet, PreviewUnlockPet and UnlockPet use the last result of NextPetUnlock.
    bool CanUnlockPet(int32_t level) const { return nextUnlock.IsValid() && level == nextUnlock.level; }
    PetDefinition *PreviewUnlockPet(int32_t level) const { return CanUnlockPet(level) ? nextUnlock.pet : nullptr; }
    void UnlockPet(int32_t level);

    // --- Unlocking ---

    void AwardPetForLevel(int32_t levelNumber, PetDefinition &pet);
    // Unlocks the pets of all levels up to upToLevel, or all pets if that is below 0. Returns how many, and sends no
    // PetAwarded events.
    int32_t UnlockAllPets(bool markTutorialCompleted, int32_t upToLevel) override;

    Ref<PetDefinition> LastUnlockedPet;

    static void Describe(TypeDescription<PetUnlockModule> type);

private:
    std::vector<Ref<AvatarDefinition>> Avatars() const;
    int32_t FindNextUsableLevel(int32_t unlockedLevel, const PetDefinition &pet) const;

    User *user = nullptr;
    const Ref<Norvex::View> nextUnlockMapView;
    UnlockData nextUnlock;
};

}
