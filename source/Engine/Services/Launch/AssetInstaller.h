#pragma once

#include "Engine/Services/Services.h"
#include "Engine/State/StateHandler.h"
#include "Foundation/Asset.h"

namespace Norvex {

// Records the bindings of one feature in the service container. Designers choose what is installed by listing these
// assets; one that runs again just records the same again.
class AssetInstallerBase : public DataAsset {
public:
    virtual void InstallBindings();
    static void Describe(TypeDescription<AssetInstallerBase> type);

protected:
    static Norvex::Services &Services() { return Norvex::Services::Container(); }
    // One shared object answers for every interface of the class, but not for the class itself.
    static void BindAllInterfaces(const Type &type, bool nonLazy);

    // Whether the service is built at the start, not when somebody first asks for it.
    bool bindServiceNonLazy = false;
};

// The kind that is installed before the others.
class AssetInstaller : public AssetInstallerBase {
public:
    static void Describe(TypeDescription<AssetInstaller> type);
};

// Binds a service, under an interface or its own class, and gives it its settings:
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
    // What the service needs.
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
    // The service is bound by now, and not built yet.
    virtual void SetConfigurationObject() {}
    // None where designers named a class that does not exist: the container then reports the missing service.
    virtual const Type *GetImplementationType() const { return &Type::Of<TImplementation>(); }
};

// Also binds the service's settings, which the device remembers.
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
