#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Norvex {

// Starts the bootables of its list, in their order, as soon as the app is initialised.
class BootstrapInstaller final : public AssetInstaller, public IInitializable {
public:
    void InstallBindings() override;
    void Initialize() override;
    static void Describe(TypeDescription<BootstrapInstaller> type);

private:
    std::vector<Ref<AbstractBootableObject>> bootables;
};

}
