#pragma once

#include "Engine/Services/Launch/BootstrapInstaller.h"

namespace Tarrowby {

// Starts its bootables a stage before the others: when the services of the start lists are there.
class HighPriorityBootstrapInstaller final : public Norvex::BootstrapInstaller {
public:
    static void Describe(TypeDescription<HighPriorityBootstrapInstaller> type);

private:
    Norvex::RootProjectContext::Announcement &Occasion() const override;
};

// Installs nothing.
class InitializableScriptablesInstaller final : public Norvex::AssetInstaller {
public:
    // While this is off, assets that start themselves with the app also end that subscription themselves.
    static constexpr bool USE_INSTALLER = false;

    void InstallBindings() override {}
    static void Describe(TypeDescription<InitializableScriptablesInstaller> type);
};

}
