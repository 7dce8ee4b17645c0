#pragma once

#include "Engine/Services/Services.h"
#include "Engine/State/StateHandler.h"
#include "Foundation/Asset.h"

namespace Norvex {

// Adds one feature's bindings to the service container. Designers list the installers to run. Running one twice has no
// further effect.
class AssetInstallerBase : public DataAsset {
public:
    virtual void InstallBindings();
    static void Describe(TypeDescription<AssetInstallerBase> type);

protected:
    static Norvex::Services &Services() { return Norvex::Services::Container(); }
    // Binds all interfaces of the class, but not the class itself, to one shared object.
    static void BindAllInterfaces(const Type &type, bool nonLazy);

    // Whether the service is created at the start, instead of at its first use.
    bool bindServiceNonLazy = false;
};

// An installer that creates no scene object from a template. These installers run before those that do.
class AssetInstaller : public AssetInstallerBase {
public:
    static void Describe(TypeDescription<AssetInstaller> type);
};

// Binds a service to an interface or to its own class, and sets its configuration:
//
//     class SoundServiceInstaller : public AbstractServiceInstaller<SoundService> {};
template <typename TInterface, typename TImplementation = TInterface>
class AbstractServiceInstaller : public AssetInstaller {
public:
    void InstallBindings() override {
        BindDependencies();
        BindService();
    }
    static void Describe(TypeDescription<AbstractServiceInstaller> type) { type.template Base<AssetInstaller>(); }

protected:
    virtual void BindDependencies() {}
    virtual void BindService() {
        const Type *implementation = GetImplementationType();
        if (!implementation)
            return;
        Services().Bind(Type::Of<TInterface>(), *implementation);
        if (bindServiceNonLazy)
            Services().NonLazy();
        SetConfigurationObject();
    }
    // Fills the service's configuration object. Called when the service is bound, but not created yet.
    virtual void SetConfigurationObject() {}
    // The class of the service. Null if designers have named a class that does not exist: the container then reports
    // the missing service.
    virtual const Type *GetImplementationType() const { return &Type::Of<TImplementation>(); }
};

// An installer that also binds the service's settings, which are stored on the device.
template <typename TImplementation, std::derived_from<StateHandler> TSettings, typename TInterface = TImplementation,
          typename TSettingsInterface = TSettings>
class ServiceWithSettingsInstaller : public AbstractServiceInstaller<TInterface, TImplementation> {
public:
    static void Describe(TypeDescription<ServiceWithSettingsInstaller> type) {
        type.template Base<AbstractServiceInstaller<TInterface, TImplementation>>();
    }

protected:
    void BindDependencies() override {
        this->Services().template BindFromMethod<TSettingsInterface>(
            [](const Type &) { return ServiceRef<IStateHandlerFactory>()->template Create<TSettings>(); });
    }
};

}
