#include "Game/Launch/SoftReset.h"

#include "Game/UI/Sprites/SpriteService.h"

#include "CommonSdk/Injection/Scope.h"
#include "Engine/Native/ISoftResetPlugin.h"
#include "Engine/Services/Launch/GameHost.h"
#include "Engine/Services/Launch/IRuntimeResettable.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/State/ClientStore.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Bundles/BundleCache.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby::AppUpdate {

namespace {

constexpr std::string_view keptRoots[] = {"ScriptErrorDebugWidget", "HostsideFacebookSDKPlugin",
                                          "hostsideNotificationService"};

std::filesystem::path MarkerFile() { return Folders::PersistentData() / "last_soft_reset.txt"; }

// Removes the marker file. Returns whether it was there.
bool TakeMarker() {
    std::error_code ignored;
    return std::filesystem::remove(MarkerFile(), ignored);
}

struct LastLaunch {
    // Logged as an error, so that shipped builds show the line, too.
    LastLaunch() { Console::Error(Format("LastLaunchWasSoftReset: {0}", wasSoftReset)); }

    bool wasSoftReset = TakeMarker();
};
constinit ProcessWide<LastLaunch> lastLaunch;

void AnnounceStep(std::string_view step) { Console::Warning(Format("--------------- {0} ------------", step)); }

}

bool SoftReset::LastLaunchWasSoftReset() { return lastLaunch.Get().wasSoftReset; }

void SoftReset::PerformSoftReset(bool forceDoNoSaveState) {
    if (!forceDoNoSaveState)
        Norvex::WriteClientStore();
    lastLaunch.Get().wasSoftReset = true;
    if (const Action restart = Norvex::GameHost::Current().restart)
        return restart();
    WriteFile(MarkerFile(), ToText(Norvex::DateTimeUtil::GetUnixTime()));

    const Type *plugin = Type::Find(Norvex::ISoftResetPlugin::ClassName);
    if (!plugin)
        throw InvalidOperationError("This program cannot restart itself");
    plugin->Create<Norvex::ISoftResetPlugin>()->performReset();
}

void SoftReset::EndObjects(const std::function<bool(const SceneObject &root)> &isKept) {
    AnnounceStep("destroying all SceneObjects");
    for (const std::unique_ptr<Scene> &scene : Stage::Current().Scenes()) {
        for (const Transform *root : scene->Roots()) {
            SceneObject *object = root->Host();
            if (object->IsActiveSelf() && std::ranges::count(keptRoots, object->Name()) == 0 && !isKept(*object))
                Destroy(object);
        }
    }
}

void SoftReset::EndServices(const Action &unloadContent) {
    AnnounceStep("resetting RPC");
    Norvex::RootProjectContext::Reset();
    AnnounceStep("unloading AssetBundles");
    AssetBundle::UnloadAll(true);
    unloadContent();
    Caching::RemoveAddedCaches();
}

void SoftReset::ResetStatics() {
    AnnounceStep("resetting statics");
    // Ends a fast-forward, as the level that would have ended it is gone.
    FrameTime::SetScale(1);
    SpriteService::InitializeAtlasTracking();
    gs::GS::Reset();
    Kelvane::CommonSdk::InjectorScope::ResetDefaultScope();
    Norvex::IRuntimeResettable::RuntimeResetAll();
}

Routine SoftReset::TearDownAndReload() {
    // Removes the marker file, or the next process would believe that it follows a soft reset. LastLaunchWasSoftReset
    // must be called first, since it looks for the file.
    LastLaunchWasSoftReset();
    TakeMarker();

    EndObjects([this](const SceneObject &root) { return &root == Host(); });
    co_await NextFrame();
    // Also unloads content that came with the program, as assets that start themselves have to start again.
    EndServices([] { ContentLoader::Current().Unload(""); });
    co_await NextFrame();
    ResetStatics();
    // Waits two frames, in which the old objects and the unloaded content are freed.
    co_await NextFrame();
    co_await NextFrame();

    AnnounceStep("loading next Scene");
    Stage::Current().LoadScene(0);
}

void SoftReset::Describe(TypeDescription<SoftReset> type) { type.Base<Component>(); }
DESCRIBED_TYPE(SoftReset, "Tarrowby.AppUpdate.SoftReset")

}
