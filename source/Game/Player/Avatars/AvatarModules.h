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

// The designer's side of a module.
class AvatarModuleDefinition : public Norvex::ModuleDefinition<IAvatarManager> {
public:
    static void Describe(TypeDescription<AvatarModuleDefinition> type);
};

// Gives the other modules the player's state. It comes before them.
class AvatarStorageModule final : public AvatarModule {
public:
    Norvex::IStorageService *Storage() const {
        return Norvex::Services::Container().Resolve<Norvex::IStorageService>();
    }
    // One of the modules of that state; none where it lacks such a one.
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

// By a root of the live configuration.
template <typename Root>
class ConfiguredAvailabilityModule : public AvailabilityModule {
public:
    void Attach() override {
        const auto service = Norvex::Services::Config();
        config = service ? service->template Get<Root>() : nullptr;
    }

protected:
    // It may be none.
    const Root *config = nullptr;
};

// Who comes along into a level. It is not kept over a restart.
class SelectionModule final : public AvatarModule {
public:
    const std::vector<Ref<AvatarDefinition>> &Selected() const { return selected; }
    // By the name.
    bool HasSelected(const AvatarDefinition &avatar) const;
    // In place of the oldest where there are as many as can be.
    void SelectAvatar(const Ref<AvatarDefinition> &avatar);
    void DeselectAvatar(const Ref<AvatarDefinition> &avatar);
    void DeselectAll() { selected.clear(); }

    // Saves the selection, and brings it back as often as it is asked to.
    void PushSelected() { pushSelected = selected; }
    void PopSelected() { selected = pushSelected; }

    size_t MaxSelectionCount = 1;

    static void Describe(TypeDescription<SelectionModule> type);

private:
    // The oldest first.
    std::vector<Ref<AvatarDefinition>> selected;
    std::vector<Ref<AvatarDefinition>> pushSelected;
};

}
