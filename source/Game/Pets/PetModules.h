#pragma once

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetDefinition.h"
#include "Game/Pets/PetsConfig.h"

// The abilities of the manager of pets.
namespace Tarrowby {

class User;

// All are there without the configuration, and only those that it lists with it.
class PetAvailabilityModule final : public ConfiguredAvailabilityModule<PetsConfig> {
public:
    bool IsAvatarAvailable(const AvatarDefinition &avatar) const override {
        return IsAvatarAvailable(avatar.storageId);
    }
    bool IsAvatarAvailable(const std::string &storageId) const override;

    static void Describe(TypeDescription<PetAvailabilityModule> type);
};

// A newer model of the pets is a download of its own, which the live configuration can switch on.
class NewPetModelModule final : public AvatarModule, public Target {
public:
    static constexpr const char *FEATURE_NAME = "newPetModel";

    void Attach() override;
    bool CanUseNewModel() const;
    // Whether there is such a module, and it can.
    static bool IsNewModelUsed();

    static void Describe(TypeDescription<NewPetModelModule> type);

private:
    void OnMapReady();
};

// Pets come one after the other, each at its level of the main map.
class PetUnlockModule final : public UnlockModule, public IPetUnlockModule {
public:
    explicit PetUnlockModule(const Ref<Norvex::View> &nextUnlockMapView) : nextUnlockMapView(nextUnlockMapView) {}

    void Attach() override;
    void Detach() override;

    // --- Those that the player has ---

    bool IsPetUnlocked(const PetDefinition *pet) const { return HasAvatar(pet); }
    bool IsAnyPetUnlocked() const override;
    bool IsAllPetUnlocked() const override;
    // He has had one for more levels than that.
    bool EpicPetTokenBoosterUnlocked() const;
    int32_t levelsUntilEpicTokenBooster = 5;

    // --- The next one ---

    // One whose level the player has passed waits at the first free level of this page that it would help in.
    const UnlockData &NextPetUnlock(int32_t unlockedLevel, bool forceReset) override;
    Norvex::View *NextUnlockMapView() const override { return nextUnlockMapView.Get(); }
    // These three go by the last answer of NextPetUnlock.
    bool CanUnlockPet(int32_t level) const { return nextUnlock.IsValid() && level == nextUnlock.level; }
    PetDefinition *PreviewUnlockPet(int32_t level) const { return CanUnlockPet(level) ? nextUnlock.pet : nullptr; }
    void UnlockPet(int32_t level);

    // --- Unlocking ---

    void AwardPetForLevel(int32_t levelNumber, PetDefinition &pet);
    // In silence.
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
