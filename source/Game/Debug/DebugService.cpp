/*
 * Decides whether this device gets the debug tools, and switches everything registered with the
 * service to match. The decision is made at construction if a configuration exists, and again at
 * each configuration change; the first change from disabled to enabled also loads the main canvas.
 * Canvases, scene objects and hot keys register themselves and are hidden at once if the tools are
 * disabled. The same flag governs the controls that screens ask for, which are loaded
 * asynchronously. The installer merges the run's extra devices into the white list and hands the
 * settings over before the service is built from them.
 */
#include "Game/Debug/DebugService.h"

#include "Game/Accounts/Age/AgeGateService.h"
#include "Game/Debug/BaseState.h"
#include "Game/Debug/DebugCanvasView.h"
#include "Game/Debug/DebugConfig.h"
#include "Game/Debug/DebugHotKey.h"
#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Debug/DebugPersistable.h"
#include "Game/Debug/GenericDebugControls.h"
#include "Game/EventKit/Gem/LiveEventLoggers.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkDebugLogger.h"
#include "Game/Store/ConfigRootWatchers.h"
#include "Game/UI/CanvasViewType.h"
#include "OstrelSdk/OstrelService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/DebugConfigBridge.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

using namespace Norvex;

DebugService::DebugService(const DebugServiceData &data) : data(data) {
    Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &DebugService::OnConfigChange);
    // If there is no configuration yet, OnConfigChange decides when it comes.
    if (Services::Config()->CurrentConfig())
        Decide();
    // Created after the first decision; the watchers are called only from OnConfigChange, not for
    // a configuration that was already there.
    configRootWatchers = {std::make_shared<StoreLayoutConfigRootWatcher>(),
                          std::make_shared<DynamicStorefrontConfigRootWatcher>()};
}

// SetConfigurationObject copies this list into the service's settings, so a device added later
// counts only once the installer runs again.
std::vector<std::string> &DebugService::ListedForThisRun() {
    static constinit ProcessWide<std::vector<std::string>> devices;
    return devices.Get();
}

// --- Whether the tools are enabled ---

void DebugService::OnConfigChange(ConfigChangeEvent &event) {
    // Comes first, so that the watchers are told according to the new configuration: one that
    // enables the tools reaches them, one that disables the tools doesn't.
    Decide();
    if (Enabled())
        for (const auto &watcher : configRootWatchers)
            watcher->OnConfigChangeEvent(event);
}

void DebugService::Decide() {
    // Has to be read before SetEnabled overwrites it, as the canvas is loaded only on the change
    // from disabled to enabled. SetEnabled itself runs every time, so a state set by hand lasts
    // until the next decision.
    const bool wasEnabled = Enabled();
    SetEnabled(MayShow());
    // An empty list of labels leaves activeTests as it was, including tests given through
    // SetActiveTests.
    if (std::vector<std::string> labels = Services::Client()->ConfigLabels(); !labels.empty())
        activeTests = std::move(labels);
    if (Enabled() && !wasEnabled)
        LoadMainDebugCanvas();
}

// Whether this device may show the debug tools. The configuration's black list ignores the letter case, and holds only
// ids of the identifier service, not those of Device::UniqueId.
bool DebugService::MayShow() const {
    // May be null. Then the white list alone decides, and there is no black list to apply.
    const DebugConfig *config = Services::Config()->Get<DebugConfig>();
    const std::string system = Device::UniqueId();
    const std::optional<std::string> device = Kelvane::OstrelSdk::OstrelManager::GetOSTREL();
    // Compares exactly, letter case included. If the identifier service gives no id, the
    // comparison with the empty optional is false, and only the system's id can match.
    const auto isThisDevice = [&](const std::string &listed) { return listed == system || listed == device; };
    const auto isBlack = [&](const std::string &listed) { return device && EqualsIgnoringCase(listed, *device); };
    // The black list wins over both ways in. If the identifier service gives "ab1" and the white
    // list holds "ab1", the first half is true; "AB1" on the black list still makes the result
    // false.
    return ((config && config->Enabled) || std::ranges::any_of(data.debugWhiteList, isThisDevice)) &&
           !(config && std::ranges::any_of(config->BlackList, isBlack));
}

void DebugService::SetEnabled(bool enabled) {
    // The flag changes before the objects are told, so code that runs as a result already reads
    // the new state from Enabled.
    debugEnabled = enabled;
    DebugConfigBridge::SetDebugEnabled(enabled);
    enabled ? Enable() : Disable();
}

// Calls the action for each object that still exists, and removes the others. The action may register further ones.
template <typename T, typename F>
static void ForEachRegistered(std::vector<Ref<T>> &registry, F &&action) {
    // Walks over a copy, because an action that registers something would otherwise grow the
    // vector under the loop. Objects registered meanwhile aren't visited in this round. The second
    // check is for objects that an earlier action destroyed.
    std::erase_if(registry, [](const Ref<T> &item) { return !item; });
    for (const Ref<T> &item : std::vector(registry))
        if (item)
            action(*item);
}

void DebugService::Enable() {
    ForEachRegistered(debugCanvases, [](DebugCanvasView &view) { view.ShowView(); });
    ForEachRegistered(debugObjects, [](SceneObject &object) { object.SetActive(true); });
    ForEachRegistered(debugHotKeys, [](DebugHotKey &hotKey) { hotKey.SetEnabled(true); });
}

void DebugService::Disable() {
    // An exception from a tool ends here in the log, so Decide can still go on to the test labels.
    try {
        ForEachRegistered(debugCanvases, [](DebugCanvasView &view) { view.HideView(); });
        ForEachRegistered(debugObjects, [](SceneObject &object) { object.SetActive(false); });
        ForEachRegistered(debugHotKeys, [](DebugHotKey &hotKey) { hotKey.SetEnabled(false); });
    } catch (...) {
        CaughtExceptionLogger::Error<DebugService>();
    }
}

// --- The registries ---

template <typename T>
static void RegisterOnce(std::vector<Ref<T>> &registry, T &item, std::string_view kind) {
    // Compares the objects' addresses, not their names, so two objects with the same name can both
    // be registered. A duplicate throws before the list is changed.
    if (std::ranges::count(registry, &item, &Ref<T>::Get) > 0)
        throw ArgumentError(Format("{0} already registered: {1}", kind, item.Name()));
    registry.emplace_back(&item);
}

template <typename T>
static bool UnregisterFrom(std::vector<Ref<T>> &registry, const T &item) {
    // Returns false, without an error, if the item wasn't registered.
    return std::erase_if(registry, [&](const Ref<T> &registered) { return registered.Get() == &item; }) > 0;
}

void DebugService::Register(DebugCanvasView &view) {
    RegisterOnce(debugCanvases, view, "DebugCanvasView");
    // Registering hides a view while the tools are disabled, but doesn't show it while they are
    // enabled: it stays as it is until the next call of Enable. The other two overloads work the
    // same way.
    if (!Enabled())
        view.HideView();
}

void DebugService::Register(SceneObject &object) {
    RegisterOnce(debugObjects, object, "debugObject");
    if (!Enabled())
        object.SetActive(false);
}

void DebugService::Register(DebugHotKey &hotKey) {
    RegisterOnce(debugHotKeys, hotKey, "debugHotKey");
    if (!Enabled())
        hotKey.SetEnabled(false);
}

bool DebugService::Unregister(DebugCanvasView &view) { return UnregisterFrom(debugCanvases, view); }
bool DebugService::Unregister(SceneObject &object) { return UnregisterFrom(debugObjects, object); }
bool DebugService::Unregister(DebugHotKey &hotKey) { return UnregisterFrom(debugHotKeys, hotKey); }

// --- The canvas ---

void DebugService::LoadMainDebugCanvas() {
    const ServiceRef<IUserInterfaceService> screens;
    if (!Enabled() || mainCanvasLoaded || !screens)
        return;
    // Set before the load starts, so that calls made while it is running don't request a second
    // canvas. Nothing here clears it: after the tools are disabled and enabled again, Enable shows
    // the registered views instead. If the screens service was missing, the function returned
    // above with the flag unset, and a later call can still load.
    mainCanvasLoaded = true;
    const auto config = std::make_shared<CanvasViewConfig>();
    config->type = CanvasViewType::MAIN_DEBUG_CANVAS;
    config->useOverlay = false;
    screens->LoadRootCanvasView(config, [](CanvasView *view) {
        if (view)
            view->Host()->SetActive(true);
    });
}

void DebugService::SetMenu(DebugMenu *newMenu) {
    // Stored before the signal is raised, so that handlers find the new menu through Menu.
    menu = newMenu;
    debugMenuCreated.Raise();
}

void DebugService::CloseMenu() {
    if (menu)
        menu->Show(false);
}

bool DebugService::IsAnyMenuOpen() const {
    const DebugMenuRoot *const pages = DebugMenuRoot::Instance();
    // Two separate menus count: the one on the debug canvas and the paged DebugMenuRoot.
    return (menu && menu->Showing()) || (pages && pages->IsOpen());
}

void DebugService::OnDebugMenuCreated(const Action &handler) {
    // A handler that is called at once isn't added to the signal, so it won't hear of a menu set
    // later.
    if (menu)
        handler();
    else
        debugMenuCreated.Add(handler);
}

// --- Controls for the game's screens ---

void DebugService::Create(const WeakReference &model, Transform &parent,
                          const Delegate<void(SceneObject &)> &onCreated) {
    // With the tools disabled nothing is loaded and onCreated isn't called, so callers can't count
    // on getting a control.
    if (!Enabled())
        return;
    // The parent may be destroyed while the asset loads. It is therefore held as a Ref and checked
    // again before the object is created under it.
    Services::Asset()->Load<SceneObject>(model)->WithValue(
        {this, [place = Ref(&parent), onCreated](const Ref<SceneObject> &loaded) {
             if (loaded && place)
                 onCreated(*Instantiate(loaded, place.Get()));
         }});
}

void DebugService::CreateDebugButton(Transform &parent, Action clickAction, const std::string &buttonText,
                                     Delegate<void(SceneObject *)> onCreated) {
    Create(data.genericDebugButton, parent, [clickAction, buttonText, onCreated](SceneObject &object) {
        auto &button = *object.GetComponent<GenericDebugButton>();
        button.OnClickAction = clickAction;
        button.SetText(buttonText);
        // Called last, so the caller receives a finished button and can still change its text or
        // action.
        onCreated(&object);
    });
}

void DebugService::CreateDebugButton(Transform &parent, const EventList &clickEvent, const std::string &buttonText) {
    CreateDebugButton(parent, [clickEvent] { clickEvent.Invoke(); }, buttonText, {});
}

void DebugService::CreateDebugInputText(Transform &parent, Delegate<void(const std::string &)> textEditedAction,
                                        const std::string &placeholderText) {
    Create(data.genericDebugInputText, parent, [textEditedAction, placeholderText](SceneObject &object) {
        auto &input = *object.GetComponent<GenericDebugInputText>();
        input.TextEditedAction = textEditedAction;
        input.SetPlaceHolderText(placeholderText);
    });
}

// --- Resetting the player ---

void DebugService::DoGsReset() {
    // The age gate is optional; without its service the rest of the reset still happens. The quit
    // is requested only after a delay, once both resets have been called.
    if (const ServiceRef<AgeGateService> ageGate; ageGate)
        ageGate->Reset();
    RestoreBaseState(data.baseStateWeakRef);
    Services::Async()->AfterDelay(2, [] { Stage::Current().AskToQuit(); });
}

void DebugService::DebugServiceData::Describe(TypeDescription<DebugServiceData> type) {
    using Self = DebugServiceData;
    type.Fields<&Self::genericDebugButton, &Self::genericDebugInputText, &Self::debugWhiteList,
                &Self::baseStateWeakRef>();
}
void DebugService::Describe(TypeDescription<DebugService> type) {
    type.Interface<IDebugService>().Constructor<const DebugServiceData &>().Mark(
        ServiceConfigurationAttribute::Of<DebugServiceData>());
}
DESCRIBED_TYPE(DebugService, "Tarrowby.DebugService")

// --- Installing ---

void DebugServiceInstaller::BindDependencies() {
    // Made through the state handler factory instead of a plain binding, so the factory service
    // has to be available when the interface is first asked for.
    Services().BindFromMethod<IDebugPersistable>(
        [](const Type &) { return ServiceRef<IStateHandlerFactory>()->Create<DebugPersistable>(); });
    // These loggers write for every player, not only for testers.
    Services().Bind<IDuplicateGemModelDebugLogger, DuplicateGemModelDebugLogger>();
    Services().Bind<IBiscaneWalkDebugLogger, BiscaneWalkDebugLogger>();
    Services().Bind<CompletedEventGemModelDebugLogger>();
}

void DebugServiceInstaller::SetConfigurationObject() {
    // Extends a copy and leaves the installer's own data alone. With two devices in data and one
    // listed for this run, the service gets three, and installing again gives three once more, not
    // four.
    const auto shared = std::make_shared<DebugService::DebugServiceData>(data);
    const std::vector<std::string> &more = DebugService::ListedForThisRun();
    shared->debugWhiteList.insert(shared->debugWhiteList.end(), more.begin(), more.end());
    Services().SetServiceConfigurationObject<IDebugService>(shared);
}

void DebugServiceInstaller::Describe(TypeDescription<DebugServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IDebugService, DebugService>>().Fields<&DebugServiceInstaller::data>();
}
DESCRIBED_TYPE(DebugServiceInstaller, "Tarrowby.DebugServiceInstaller")

// --- Objects that belong to the tools ---

void DebugObject::OnCreated() {
    // Without the service nobody could activate the object later, so it is simply switched off.
    if (const ServiceRef<IDebugService> debug; debug)
        debug->Register(*Host());
    else
        Host()->SetActive(false);
}

// Takes the object off the list as it goes; ForEachRegistered would otherwise drop the dead
// reference at its next round.
void DebugObject::OnDestroyed() {
    if (const ServiceRef<IDebugService> debug; debug)
        debug->Unregister(*Host());
}

void DebugObject::Describe(TypeDescription<DebugObject> type) { type.Base<Component>(); }
DESCRIBED_TYPE(DebugObject, "Tarrowby.DebugObject")

}
