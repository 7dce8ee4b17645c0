#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/AssetRequest.h"
#include "Hostside/Scene/EventList.h"

#include <string_view>
#include <vector>

namespace Norvex {

// Installs all services of the app. The launch instantiates its template, which lists the installers, as soon as the
// client of the game services is ready.
//
// The installers of the first two lists run at once, the weakly referenced ones over the next frames, while the title
// screen appears. Until all have run, the blockade AppInitialized blocks whatever needs all services.
class RootProjectContext final : public Component {
public:
    // Something that happens once in each launch. A callback that is added later is called at once.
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

    // Raised when the first installers have run, and their services exist.
    static Announcement &OnBuiltInServicesResolved();
    // Raised when all installers have run.
    static Announcement &OnAppInitialized();
    // Raised with the share, from 0 to 1, of the weakly referenced installers that have run.
    static Signal<RootProjectContext, float> &OnAssetInstallerLoadProgress();
    // Raised when the app can't be initialised, so that the player can be told.
    static Signal<RootProjectContext> &OnLaunchFailed();

    // Returns the existing object, or null.
    static RootProjectContext *Instance();

    // Loads the weakly referenced installers, those with templates last. Only the first call has an effect.
    Routine InitializeWeakReferencedServices();

    // Ends the launch, since something has failed that it can't do without. After the launch, only logs the reason.
    static void EndLaunch(std::string_view reason);
    // Destroys all services, so that the launch can run again.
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
    // Whether the first installers have run, but the others are not being loaded yet.
    bool areLateInstallersDue = false;
    LoadingState loadingState = LoadingState::WeakAssets;
    // totalInstallers counts all weakly referenced installers, the other two only those that have not run yet.
    int totalInstallers = 0;
    int totalWeakAssetInstallers = 0;
    int totalWeakTemplateInstallers = 0;
};

}
