/*
 * Gives the service container an IRainbowRunManager that reports the run as inactive and refuses
 * both transitions, so that code asking for the interface finds an object to call.
 */
#include "Game/RainbowRun/IRainbowRunManager.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

// Keeps no state, so one instance can serve every caller, in any order of calls.
class NoRainbowRun final : public IRainbowRunManager {
public:
    bool IsActive() const override { return false; }
    bool TransitionToDefault() const override { return false; }
    bool TransitionToRainbowRun() const override { return false; }
    bool UnlockedNewIsland() const override { return false; }
    void CheckForEndState() override {}
};

}

// Binds what holds the place of features that are still to come.
class InterimInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override { Services().BindInstance<IRainbowRunManager>(std::make_shared<NoRainbowRun>()); }

    static void Describe(TypeDescription<InterimInstaller> type) { type.Base<AssetInstaller>(); }
};
DESCRIBED_TYPE(InterimInstaller, "Tarrowby.InterimInstaller")

}
