#pragma once

#include "Game/Pets/IPetAvatarManager.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Views/View.h"

namespace Tarrowby {

class PetAvatarManagerDefinition final : public DataAsset {
public:
    static void Describe(TypeDescription<PetAvatarManagerDefinition> type);

    std::vector<Ref<PetDefinition>> avatars;
    // The box on the map in which the next pet waits.
    Ref<Norvex::View> nextUnlockMapView;
    // Attached after the manager's own modules. A module that can't be created is logged and left out.
    std::vector<Ref<AvatarModuleDefinition>> modules;
};

// Manages the player's pets. content/pets/README.md tells how a pet is made.
class PetAvatarManager final : public IPetAvatarManager, public Target {
public:
    explicit PetAvatarManager(const PetAvatarManagerDefinition &definition);
    ~PetAvatarManager() override;

    std::vector<Ref<AvatarDefinition>> AvatarDefinitions() const override;

    bool EnableCostumes() const { return enableCostumes; }
    void SetEnableCostumes(bool enabled) { enableCostumes = enabled; }
    // Switches costumes on or off as the live configuration says. Sends an event if that has changed or is forced.
    void UpdateEnableCostumesConfig(bool forceConfigChangeEvent);

    static void Describe(TypeDescription<PetAvatarManager> type);

private:
    void AttachDesignedModules(const PetAvatarManagerDefinition &definition);
    void OnMapReady() { UpdateEnableCostumesConfig(false); }

    std::vector<Ref<AvatarDefinition>> avatars;
    bool enableCostumes = false;
};

class PetAvatarManagerInstaller final : public Norvex::AbstractServiceInstaller<IPetAvatarManager, PetAvatarManager> {
public:
    static void Describe(TypeDescription<PetAvatarManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    Ref<PetAvatarManagerDefinition> avatarManager;
};

}
