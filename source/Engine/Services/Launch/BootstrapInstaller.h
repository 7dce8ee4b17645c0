#pragma once

#include "Engine/Services/Bootable.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Launch/RootProjectContext.h"

namespace Norvex {

// Starts the listed bootable objects, in their order, as soon as the app is initialised.
class BootstrapInstaller : public AssetInstaller, public IInitializable {
public:
    void InstallBindings() override;
    void Initialize() override;
    static void Describe(TypeDescription<BootstrapInstaller> type);

private:
    virtual RootProjectContext::Announcement &Occasion() const { return RootProjectContext::OnAppInitialized(); }

    std::vector<Ref<AbstractBootableObject>> bootables;
};

}
