#pragma once

#include "Engine/Services/Launch/BootstrapInstaller.h"

namespace Tarrowby {

// Starts its bootable objects before those of other installers: as soon as the built-in services exist.
class HighPriorityBootstrapInstaller final : public Norvex::BootstrapInstaller {
public:
    static void Describe(TypeDescription<HighPriorityBootstrapInstaller> type);

private:
    Norvex::RootProjectContext::Announcement &Occasion() const override;
};

// Installs nothing, since its assets start with the app by themselves.
class InitializableScriptablesInstaller final : public Norvex::AssetInstaller {
public:
    static constexpr bool USE_INSTALLER = false;

    void InstallBindings() override {}
    static void Describe(TypeDescription<InitializableScriptablesInstaller> type);
};

}
