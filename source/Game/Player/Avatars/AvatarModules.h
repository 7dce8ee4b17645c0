#pragma once

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Modules.h"
#include "Game/Player/Avatars/AvatarStorages.h"

// What can be done with companions of one kind: each ability is a module of the manager that keeps them.
//
//     if (const auto *unlocks = manager->GetModule<UnlockModule>(); unlocks && unlocks->HasAvatar(fox))
namespace Tarrowby {

class IAvatarManager : public Norvex::ModuleOwner<IAvatarManager> {
public:
    static void Describe(TypeDescription<IAvatarManager> type);
};

using IAvatarModule = Norvex::IOwnedModule<IAvatarManager>;

class AvatarModule : public IAvatarModule {
public:
    IAvatarManager *Owner() const override { return owner; }
    void SetOwner(IAvatarManager *newOwner) override { owner = newOwner; }
    void Attach() override {}
    void Detach() override {}

private:
    IAvatarManager *owner = nullptr;
};

// The asset by which designers add a module.
class AvatarModuleDefinition : public Norvex::ModuleDefinition<IAvatarManager> {
public:
    static void Describe(TypeDescription<AvatarModuleDefinition> type);
};

// Gives the player's state to the other modules, so it must be attached before them.
class AvatarStorageModule final : public AvatarModule {
public:
    Norvex::IStorageService *Storage() const {
        return Norvex::Services::Container().Resolve<Norvex::IStorageService>();
    }
    // A module of the player's state, or null.
    template <typename T>
    T *Find() const {
        const auto *modules = dynamic_cast<Norvex::ModuleOwner<Norvex::IStorageService> *>(Storage());
        return modules ? modules->GetModule<T>() : nullptr;
    }
    static void Describe(TypeDescription<AvatarStorageModule> type);
};

// Which companions the player has.
class UnlockModule : public AvatarModule {
public:
    void Attach() override;
    virtual bool HasAvatar(const AvatarDefinition *avatar) const { return storage && storage->HasAvatar(avatar); }
    virtual bool HasAvatar(const std::string &storageId) const { return storage && storage->HasAvatar(storageId); }
    virtual void UnlockAvatar(const AvatarDefinition &avatar, int32_t level);

    static void Describe(TypeDescription<UnlockModule> type);

protected:
    AvatarUnlockStorage *storage = nullptr;
};

// Which companions there are at the moment.
class AvailabilityModule : public AvatarModule {
public:
    virtual bool IsAvatarAvailable(const AvatarDefinition &avatar) const { return true; }
    virtual bool IsAvatarAvailable(const std::string &storageId) const { return true; }

    static void Describe(TypeDescription<AvailabilityModule> type);
};

// Reads Root from the live configuration. Subclasses decide by it which companions are available.
template <typename Root>
class ConfiguredAvailabilityModule : public AvailabilityModule {
public:
    void Attach() override {
        const auto service = Norvex::Services::Config();
        config = service ? service->template Get<Root>() : nullptr;
    }

protected:
    // Null if the configuration has no Root.
    const Root *config = nullptr;
};

// The companions that the player takes into a level. Not kept over a restart.
class SelectionModule final : public AvatarModule {
public:
    const std::vector<Ref<AvatarDefinition>> &Selected() const { return selected; }
    // Whether the companion is selected, judged by its name.
    bool HasSelected(const AvatarDefinition &avatar) const;
    // Selects the companion. If MaxSelectionCount is reached, it replaces the one that was selected first.
    void SelectAvatar(const Ref<AvatarDefinition> &avatar);
    void DeselectAvatar(const Ref<AvatarDefinition> &avatar);
    void DeselectAll() { selected.clear(); }

    // PushSelected saves the selection. PopSelected restores it, any number of times.
    void PushSelected() { pushSelected = selected; }
    void PopSelected() { selected = pushSelected; }

    size_t MaxSelectionCount = 1;

    static void Describe(TypeDescription<SelectionModule> type);

private:
    // In the order in which they were selected, the oldest first.
    std::vector<Ref<AvatarDefinition>> selected;
    std::vector<Ref<AvatarDefinition>> pushSelected;
};

}
