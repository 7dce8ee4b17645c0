#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/AssetRequest.h"
#include "Hostside/Scene/EventList.h"

#include <string_view>
#include <vector>

namespace Norvex {

// Makes the whole app out of the first services. Its template lists the installers, and the launch instantiates it as
// soon as the client of the game services is ready.
//
// The installers of the start lists run at once. The late ones are loaded over the next frames, while the title screen
// comes up. Until all are installed, the blockade AppInitialized holds back what needs the full set of services.
class RootProjectContext final : public Component {
public:
    // Something that comes once in each launch. Who subscribes later is called at once, and not kept.
    class Announcement {
    public:
        void Add(const Action &callback);
        void Remove(const Action &callback) { subscribers.Remove(callback); }

    private:
        friend RootProjectContext;
        void Make();
        void Reset();

        bool isMade = false;
        Signal<Announcement> subscribers;
    };

    // The installers of the start lists have run, and their services are there.
    static Announcement &OnBuiltInServicesResolved();
    // So are the late ones.
    static Announcement &OnAppInitialized();
    // With the share of the late installers that are installed.
    static Signal<RootProjectContext, float> &OnAssetInstallerLoadProgress();
    // The app will never be initialised: somebody has to tell the player.
    static Signal<RootProjectContext> &OnLaunchFailed();

    // The present one, or none.
    static RootProjectContext *Instance();

    // Loads the late installers, the assets before the templates. Only the first start counts.
    Routine InitializeWeakReferencedServices();

    // For whatever the launch cannot do without. What goes wrong after it is only logged.
    static void EndLaunch(std::string_view reason);
    // Ends all services, so that the launch can run again.
    static void Reset();
    static void ResetStatics();

    static void Describe(TypeDescription<RootProjectContext> type);

protected:
    void OnCreated() override;

private:
    enum class LoadingState : int32_t { WeakAssets, WeakTemplates };
    struct Statics;
    static Statics &State();

    void InitializeNonPriorityServices();
    Routine InitializeWeakTemplateInstallers();
    template <typename Installer>
    void Load(const WeakReference &reference, LoadPriority priority, void (RootProjectContext::*install)(Installer &));
    void Install(AssetInstaller &installer);
    void InstallTemplate(AssetTemplateInstaller<> &installer);
    void OnTemplateInstalled();
    void CheckForWeakInstallerCompletion();
    void AnnounceAppInitialized();

    bool autoInitializeWeakReferencedInstallers = false;
    EventList onPreResolve;
    std::vector<Ref<AssetInstaller>> assetInstallers;
    std::vector<Ref<AssetTemplateInstaller<>>> templateInstallers;
    std::vector<WeakReference> weakAssetInstallers;
    std::vector<WeakReference> weakTemplateInstallers;

    TypedBlockadeToken<BlockadeType> appInitializedToken{this, BlockadeType::AppInitialized};
    // The start lists are done, and nobody has started with these.
    bool areLateInstallersDue = false;
    LoadingState loadingState = LoadingState::WeakAssets;
    // The late ones, and how many of each kind are not installed yet.
    int totalInstallers = 0;
    int totalWeakAssetInstallers = 0;
    int totalWeakTemplateInstallers = 0;
};

}
