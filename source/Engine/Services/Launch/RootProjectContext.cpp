/*
 * Runs the launch from the first installer to the announcement that the app is initialised.
 * OnCreated blocks the app with a token, runs the directly referenced installers and creates their
 * services. The weakly referenced asset installers are loaded next, and the template installers
 * only after all of those are installed. Two counters track what is left, and when both reach zero
 * the token is removed. Errors end in EndLaunch. The signals live outside the object, so others
 * can subscribe before it exists.
 */
#include "Engine/Services/Launch/RootProjectContext.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/TimeProfiler.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

// --- Signals of the launch ---

struct RootProjectContext::Statics {
    Ref<RootProjectContext> instance;
    Announcement builtInServicesResolved;
    Announcement appInitialized;
    Signal<RootProjectContext, float> assetInstallerLoadProgress;
    Signal<RootProjectContext> launchFailed;
};

RootProjectContext::Statics &RootProjectContext::State() {
    static constinit ProcessWide<Statics> state;
    return state.Get();
}

RootProjectContext *RootProjectContext::Instance() { return State().instance.Get(); }
RootProjectContext::Announcement &RootProjectContext::OnBuiltInServicesResolved() {
    return State().builtInServicesResolved;
}
RootProjectContext::Announcement &RootProjectContext::OnAppInitialized() { return State().appInitialized; }
Signal<RootProjectContext, float> &RootProjectContext::OnAssetInstallerLoadProgress() {
    return State().assetInstallerLoadProgress;
}
Signal<RootProjectContext> &RootProjectContext::OnLaunchFailed() { return State().launchFailed; }

// A callback that comes late runs at once and isn't stored, so subscribers needn't care whether
// the announcement was already made.
void RootProjectContext::Announcement::Add(const Action &callback) {
    if (isMade)
        callback();
    else
        subscribers.Add(callback);
}

void RootProjectContext::Announcement::Make() {
    // Set before the callbacks run, so that a callback added by one of them runs at once instead
    // of waiting for a second announcement.
    isMade = true;
    subscribers.Raise();
}

void RootProjectContext::Announcement::Reset() {
    isMade = false;
    subscribers.Clear();
}

// If the current exception is about an error in a file, logs its message in one line. A stack trace would tell nothing
// about the file.
static bool HasToldOfWrongFile() {
    try {
        // Only rethrowing reveals the type of the current exception. There is none when an
        // installer simply could not be loaded; the function then returns false.
        if (const std::exception_ptr error = std::current_exception())
            std::rethrow_exception(error);
    } catch (const ConfigurationFileError &error) {
        Console::ContentError(error.Message());
        return true;
    } catch (...) {
    }
    return false;
}

void RootProjectContext::EndLaunch(std::string_view reason) {
    if (!HasToldOfWrongFile())
        Services::GetLogger<RootProjectContext>().Error(reason);
    // An error after the app is initialised is only logged. Before that, the signal can be raised
    // more than once, since several installers can fail.
    if (!State().appInitialized.isMade)
        State().launchFailed.Raise();
}

void RootProjectContext::Reset() {
    // The container is reset first, while the instance and the signals are still in place.
    Services::Container().ResetServicesContainer();
    ResetStatics();
}

void RootProjectContext::ResetStatics() {
    Statics &state = State();
    state.instance = nullptr;
    state.builtInServicesResolved.Reset();
    state.appInitialized.Reset();
    state.assetInstallerLoadProgress.Clear();
    state.launchFailed.Clear();
}

// --- The first installers ---

void RootProjectContext::OnCreated() {
    Statics &state = State();
    // Clears only the flags. Subscribers that were added before this object existed are kept,
    // whereas ResetStatics drops them.
    state.builtInServicesResolved.isMade = state.appInitialized.isMade = false;
    state.instance = this;
    Host()->SurviveSceneLoads();
    // Blocks the app before any installer runs. After a failure the token stays, because only
    // AnnounceAppInitialized removes it.
    Services::Blockade()->Add(appInitializedToken);
    try {
        onPreResolve.Invoke();
        InitializeNonPriorityServices();
        // Creates non-lazy services that callbacks may have bound in the meantime.
        Services::Container().ResolveRoots();
    } catch (...) {
        EndLaunch(Foundation::Describe(std::current_exception()));
    }
}

void RootProjectContext::InitializeNonPriorityServices() {
    // All installers run before ResolveRoots, so a service can depend on one that a later
    // installer binds.
    for (const Ref<AssetInstaller> &installer : assetInstallers)
        installer->InstallBindings();
    for (const Ref<AssetTemplateInstaller<>> &installer : templateInstallers)
        installer->InstallAndInstantiateTemplate();
    Services::Container().ResolveRoots();
    // Must be set before the announcement. If a callback starts the late installers, it clears the
    // flag, and the start below then does nothing.
    areLateInstallersDue = !weakAssetInstallers.empty() || !weakTemplateInstallers.empty();
    State().builtInServicesResolved.Make();

    if (weakAssetInstallers.empty() && weakTemplateInstallers.empty())
        AnnounceAppInitialized();
    else if (autoInitializeWeakReferencedInstallers)
        StartRoutine(InitializeWeakReferencedServices());
}

// --- The weakly referenced installers ---

Routine RootProjectContext::InitializeWeakReferencedServices() {
    // Lets only the first call go on, so that no installer is loaded twice.
    if (!std::exchange(areLateInstallersDue, false))
        co_return;
    // The counters must be complete before the first load, because finished installers count them
    // down.
    totalWeakAssetInstallers = int(weakAssetInstallers.size());
    totalWeakTemplateInstallers = int(weakTemplateInstallers.size());
    totalInstallers = totalWeakAssetInstallers + totalWeakTemplateInstallers;
    // Without asset installers no call of Install would follow, so this check is what starts the
    // templates.
    if (weakAssetInstallers.empty())
        CheckForWeakInstallerCompletion();

    for (const WeakReference &reference : weakAssetInstallers) {
        Load(reference, LoadPriority::High, &RootProjectContext::Install);
        // Starts at most one load per frame. The loads may overlap, as nothing here waits for one
        // to finish.
        co_await NextFrame();
    }
    co_await WaitWhile([this] { return totalWeakAssetInstallers > 0; });
}

Routine RootProjectContext::InitializeWeakTemplateInstallers() {
    for (const WeakReference &reference : weakTemplateInstallers) {
        Load(reference, LoadPriority::Low, &RootProjectContext::InstallTemplate);
        co_await NextFrame();
    }
}

template <typename Installer>
void RootProjectContext::Load(const WeakReference &reference, LoadPriority priority,
                              void (RootProjectContext::*install)(Installer &)) {
    // Keeps a copy of the name for the error message, since the callback can run much later. By
    // then the try block in OnCreated may have ended, so the callback catches exceptions itself.
    const auto onLoaded = [this, install, name = reference.Identifier()](const Ref<Installer> &installer) {
        if (!installer)
            return EndLaunch("The installer " + name + " could not be loaded");
        try {
            (this->*install)(*installer);
        } catch (...) {
            EndLaunch(Foundation::Describe(std::current_exception()));
        }
    };
    Services::Asset()->Load<Installer>(reference, priority)->WithValue({this, onLoaded});
}

void RootProjectContext::Install(AssetInstaller &installer) {
    // Counted only after it succeeds. If it throws, the counter stays above zero and the app is
    // never announced as initialised.
    installer.InstallBindings();
    --totalWeakAssetInstallers;
    CheckForWeakInstallerCompletion();
}

void RootProjectContext::InstallTemplate(AssetTemplateInstaller<> &installer) {
    // A template counts as installed when the callback comes, not when this call returns.
    installer.InstallAndInstantiateTemplate(Delegate(this, &RootProjectContext::OnTemplateInstalled));
}

void RootProjectContext::OnTemplateInstalled() {
    --totalWeakTemplateInstallers;
    CheckForWeakInstallerCompletion();
}

void RootProjectContext::CheckForWeakInstallerCompletion() {
    const int remaining = totalWeakAssetInstallers + totalWeakTemplateInstallers;
    // The total can't be zero, because this is reached only with at least one weak installer. With
    // 3 asset and 2 template installers, the progress after two of them is (5 - 3) / 5 = 0.4.
    State().assetInstallerLoadProgress.Raise(float(totalInstallers - remaining) / float(totalInstallers));
    if (remaining == 0) {
        // Creates the non-lazy services of the late installers before anybody hears that the app
        // is ready.
        Services::Container().ResolveRoots();
        AnnounceAppInitialized();
    } else if (totalWeakAssetInstallers == 0 && loadingState == LoadingState::WeakAssets) {
        // Each finished template comes through here again with no asset installers left. The
        // changed state keeps the templates from being started a second time.
        loadingState = LoadingState::WeakTemplates;
        StartRoutine(InitializeWeakTemplateInstallers());
    }
}

void RootProjectContext::AnnounceAppInitialized() {
    TimeProfiler::AddTimeSinceStartupSample();
    TimeProfiler::OnAppInitialized();
    // The token goes first, so that callbacks of the announcement no longer find the app blocked
    // by it.
    Services::Blockade()->Remove(appInitializedToken);
    State().appInitialized.Make();
}

void RootProjectContext::Describe(TypeDescription<RootProjectContext> type) {
    type.Base<Component>()
        .Fields<&RootProjectContext::autoInitializeWeakReferencedInstallers, &RootProjectContext::onPreResolve,
                &RootProjectContext::assetInstallers, &RootProjectContext::templateInstallers,
                &RootProjectContext::weakAssetInstallers, &RootProjectContext::weakTemplateInstallers>();
}
DESCRIBED_TYPE(RootProjectContext, "Norvex.RootProjectContext")

}
