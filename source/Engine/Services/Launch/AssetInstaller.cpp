/*
 * Holds what installers share, chiefly the binding of one class to each interface listed in its
 * type description.
 */
#include "Engine/Services/Launch/AssetInstaller.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AssetInstallerBase::InstallBindings() { throw NotImplementedError("subclasses should implement InstallBindings"); }

void AssetInstallerBase::BindAllInterfaces(const Type &type, bool nonLazy) {
    for (const Type *interface : type.Interfaces()) {
        Services().Bind(*interface, type);
        // NonLazy names no binding, so it has to follow directly after the Bind that it belongs
        // to.
        if (nonLazy)
            Services().NonLazy();
    }
}

void AssetInstallerBase::Describe(TypeDescription<AssetInstallerBase> type) {
    type.Base<DataAsset>().Fields<&AssetInstallerBase::bindServiceNonLazy>();
}

void AssetInstaller::Describe(TypeDescription<AssetInstaller> type) { type.Base<AssetInstallerBase>(); }

}
