#pragma once

#include "Engine/Utilities/DataId.h"
#include "Engine/Utilities/IOwnedModule.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Norvex {

// Holds modules, one for each type, in the order in which they were added.
template <typename Module>
class ModuleContainer : public IModuleRemover {
public:
    // Adds the module under its own class, or under another type. Throws a DuplicateKeyError if the type is taken.
    void AddModule(const std::shared_ptr<Module> &module) { AddModule(Type::OfObject(*module), module); }
    template <typename M>
    void AddModule(const std::shared_ptr<Module> &module) {
        AddModule(Type::Of<M>(), module);
    }

    void RemoveModule(const Type &type) override {
        std::erase_if(modules, [&](const Entry &entry) { return entry.type == &type; });
    }
    template <typename M>
    void RemoveModule() {
        RemoveModule(Type::Of<M>());
    }

    // Returns the first module that was added under this type or whose class derives from it, or null.
    Module *GetModule(const Type &type) const {
        const auto fits = [&](const Entry &entry) {
            return entry.type == &type || (!type.IsInterface() && Type::OfObject(*entry.module).DerivesFrom(type));
        };
        const auto found = std::ranges::find_if(modules, fits);
        return found == modules.end() ? nullptr : found->module.get();
    }
    template <typename M>
    M *GetModule() const {
        return dynamic_cast<M *>(GetModule(Type::Of<M>()));
    }
    // Returns only a module that was added under exactly this type.
    Module *TryGetModule(const Type &type) const {
        const auto found = std::ranges::find(modules, &type, &Entry::type);
        return found == modules.end() ? nullptr : found->module.get();
    }
    template <typename M>
    M *TryGetModule() const {
        return dynamic_cast<M *>(TryGetModule(Type::Of<M>()));
    }

protected:
    struct Entry {
        const Type *type;
        std::shared_ptr<Module> module;
    };

    void RequireFree(const Type &type) const {
        if (TryGetModule(type))
            throw DuplicateKeyError("There is already a module " + type.FullName());
    }

    std::vector<Entry> modules;

private:
    void AddModule(const Type &type, const std::shared_ptr<Module> &module) {
        RequireFree(type);
        modules.push_back({&type, module});
    }
};

// An object that modules can attach to. It must also be an OwnerType, which is how the modules see it:
//
//     class Player : public IStorageService, public ModuleOwner<IStorageService> { ... };
template <typename OwnerType>
class ModuleOwner : public ModuleContainer<IOwnedModule<OwnerType>> {
public:
    using Module = IOwnedModule<OwnerType>;

    // Throws an ArgumentError if the module already has an owner.
    void AttachModule(const std::shared_ptr<Module> &ownedModule) {
        if (ownedModule->Owner())
            throw ArgumentError("Attempting to attach Module: " + std::string(Type::OfObject(*ownedModule).Name()) +
                                " to ModuleController: " + std::string(Type::OfObject(*this).Name()));
        this->RequireFree(Type::OfObject(*ownedModule));
        ownedModule->SetOwner(&dynamic_cast<OwnerType &>(*this));
        ownedModule->Attach();
        this->AddModule(ownedModule);
    }
    // Registers an attached module under a further type.
    template <typename M>
    void AttachModuleAsAdditionalSubtype(const std::shared_ptr<Module> &attachedModule) {
        this->template AddModule<M>(attachedModule);
    }
    // Calls Detach once for each type that a module was added under. Modules keep their owner.
    void DetachAllModules() {
        // A copy, since modules may remove themselves while they detach.
        for (const auto &[type, module] : std::vector(this->modules))
            module->Detach();
        this->modules.clear();
    }
};

// An asset that creates a module.
template <typename OwnerType>
class ModuleDefinition : public DataId {
public:
    virtual std::shared_ptr<IOwnedModule<OwnerType>> Create() = 0;
    virtual bool CanAttach(const OwnerType &owner, bool blindMode) const { return true; }
};

}
