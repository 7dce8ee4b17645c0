/*
 * Takes popups from request to reuse. DisplayImmediate enters a configuration in
 * configsInProgress, ValidateAndShow takes a popup from the pool or has the factory make one, and
 * InitializeAndShow moves it to popupStack. After it closes, OnPopupClosed removes it,
 * PoolOrDestroy keeps or destroys it, and Advance starts the popup in nextPopup or returns to the
 * one underneath. Connection tests and creation answer through callbacks, so a request may have
 * been cleared by then, and the callbacks ask IsInProgress first. The input blockade is derived
 * from both lists.
 */
#include "Game/UI/PopupManager.h"

#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

// The default argument is evaluated where ReportError is called, so the log names the caller's
// place and not this function.
static void ReportError(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<PopupManager>().Error({message, site});
}

static std::string LogNameOf(const PopupConfig &config) {
    return std::string(Type::OfObject(config).Name()) + config.LogDetails();
}

// Must be created before any other handler of PopupClosedEvent, so that it gets the event first. The others may ask it
// for the next popup.
PopupManager::PopupManager(const Settings *settings)
    : preWarmPopups(settings ? settings->preWarmPopups : Definitions()) {
    Services::Event()->AddEventHandler<PopupClosedEvent>(this, &PopupManager::OnPopupClosed);
    Services::Event()->AddEventHandler<RootCanvasViewChangedEvent>(this, &PopupManager::OnRootCanvasViewChanged);
}

// The cast gives null if the current view is something other than a popup.
AbstractPopup *PopupManager::CurrentPopup() const { return dynamic_cast<AbstractPopup *>(uiService->CurrentView()); }

// Searches from the oldest popup up and sees only those on the stack, not those still being made.
AbstractPopup *PopupManager::GetPopupOfType(int32_t type) const {
    for (const Ref<AbstractPopup> &popup : popupStack) {
        if (popup->Config()->type == type)
            return popup.Get();
    }
    return nullptr;
}

// --- Opening ---

bool PopupManager::IsValidAndUnique(const Config &config) const {
    if (!config) {
        ReportError("PopupManager: Popup config is null.");
        return false;
    }
    // Compares the objects, not their contents: two configurations with equal fields count as
    // different popups.
    for (const Ref<AbstractPopup> &popup : popupStack) {
        if (popup->Config() != config)
            continue;
        ReportError(Format("PopupManager: PopupConfig is already in the view stack. PopupConfigToBeDisplayed: {0}, "
                           "popupStack: {1}",
                           LogNameOf(*config), StackText()));
        return false;
    }
    // The type is compared with the current popup alone, not with the whole stack. With types 5
    // and 8 open and 8 the current one, another 8 is refused, but another 5 may open.
    const bool followsItself = config->type == CanvasViewType::BASIC_MESSAGE;
    if (currentPopupConfig && currentPopupConfig->type == config->type && !followsItself) {
        ReportError(Format("PopupManager: config.Type({0}) == CurrentPopupConfig.Type.", config->type));
        return false;
    }
    return true;
}

std::string PopupManager::StackText() const {
    std::string text;
    for (const Ref<AbstractPopup> &popup : popupStack)
        text += Format("{0}{1}-", Type::OfObject(*popup).Name(), popup->Config()->LogDetails());
    return text;
}

// ClearPopups empties configsInProgress, so a connection test or creation that answers later finds
// its configuration gone here and drops the popup.
bool PopupManager::IsInProgress(const Config &config) const {
    return std::ranges::count(configsInProgress, config) > 0;
}

// A null configuration counts as under way while the next slot is empty. Skip therefore tests for
// null itself, and in Advance it makes no difference, since the current configuration is null
// already.
bool PopupManager::IsUnderWay(const Config &config) const {
    return config == nextPopup || IsInProgress(config) ||
           std::ranges::any_of(popupStack, [&](const Ref<AbstractPopup> &popup) { return popup->Config() == config; });
}

// Announces that the popup was skipped. If the same popup is still under way from an earlier request, it isn't skipped,
// so nothing is announced.
void PopupManager::Skip(const Config &config) {
    if (config && !IsUnderWay(config))
        Services::Event()->Dispatch(PopupSkippedEvent(config));
}

// True means that the popup is on its way, not that it is visible: the connection test or the
// creation can still fail, which Skip then announces. A refusal is not announced here but left to
// the caller, as in SetNextPopup and Advance.
bool PopupManager::DisplayImmediate(const Config &config) {
    if (!IsValidAndUnique(config) || !config->Valid())
        return false;
    // All of this is set before ValidateAndShow. The callbacks look for the configuration in
    // configsInProgress, a second request of the same type is refused while this one loads, and
    // input is already blocked during the wait.
    currentPopupConfig = config;
    configsInProgress.push_back(config);
    UpdateBlockade();
    ValidateAndShow(config);
    return true;
}

// Shows the popup, but first tests the connection if the popup needs one. A popup from the pool is shown without that
// test.
void PopupManager::ValidateAndShow(const Config &config) {
    // Extracting takes the popup out of the pool, so no second request can get the same object. If
    // the entry's popup no longer exists, the entry is dropped and a new popup is made.
    if (const auto pooled = popupPool.extract(config->type); pooled && pooled.mapped())
        return InitializeAndShow(config, *pooled.mapped());
    const PopupDefinition *definition = factory->FindDefinition(config->type);
    if (!definition || !definition->RequiresConnectivity())
        return CreateAndShow(config);
    ServiceRef<IConnectionService>()->Ping(
        {this, [this, config](bool isConnected) { OnConnectionTested(config, isConnected); }});
}

void PopupManager::OnConnectionTested(const Config &config, bool isConnected) {
    if (!IsInProgress(config))
        return;
    if (isConnected)
        return CreateAndShow(config);
    const auto message = BasicMessagePopupConfig::Trouble("network_unavailable_body");
    message->hasCloseButton = true;
    // The message takes the place of the failed popup, so that OnCreated finds it in progress.
    // This has to come before Skip, which would stay silent while the old configuration still
    // counted as under way.
    std::ranges::replace(configsInProgress, config, Config(message));
    UpdateBlockade();
    Skip(config);
    CreateAndShow(message);
}

void PopupManager::CreateAndShow(const Config &config) {
    factory->Create(*config)->WithValue(
        {this, [this, config](const Ref<SceneObject> &object) { OnCreated(config, object); }});
}

void PopupManager::OnCreated(const Config &config, const Ref<SceneObject> &object) {
    // The popups were cleared while this one was being made, so the finished object isn't wanted
    // any more.
    if (!IsInProgress(config))
        return Destroy(object);
    if (const auto popup = object ? object->GetComponent<AbstractPopup>() : nullptr)
        return InitializeAndShow(config, *popup);
    ReportError(Format("CreateAndShow => futurePopup value is null: {0}", config->type));
    Destroy(object);
    // Erased first, so that Advance no longer takes this configuration for the current popup. Skip
    // comes last: whoever handles its event finds the waiting popup already started and the next
    // slot free.
    std::erase(configsInProgress, config);
    Advance();
    Skip(config);
}

// Treats an exception in Setup like a return value of false, so InitializeAndShow closes the popup
// instead of leaving it half set up on the stack.
static bool TrySetup(AbstractPopup &popup, const PopupManager::Config &config) {
    try {
        return popup.Setup(config);
    } catch (...) {
        CaughtExceptionLogger::Error<PopupManager>();
        return false;
    }
}

void PopupManager::InitializeAndShow(const Config &config, AbstractPopup &popup) {
    // Goes on the stack before Setup and Display, because OnPopupClosed reports an error for a
    // popup that it doesn't find there. The configuration leaves configsInProgress only later, so
    // the popup is in at least one of the two lists throughout.
    popupStack.emplace_back(&popup);
    popup.GetTransform()->SetParent(ServiceRef<PopupContainer>()->GetTransform(), false);
    const bool isReady = TrySetup(popup, config);
    // Removed before Display, since a popup that has nothing to show closes within that call.
    std::erase(configsInProgress, config);
    if (isReady)
        popup.Display();
    // A popup whose Setup failed was not displayed and is closed at once. One that closed or began
    // to hide within Display must not be pushed as a view either.
    if (!isReady) {
        popup.ForceClose();
        ReportError(
            Format("PopupManager: popup.Setup returned false. configType: {0} popupName: {1} gameObjectName: {2}",
                   config->type, Type::OfObject(popup).Name(), popup.Name()));
    } else if (popup.IsOpen() && !popup.Hiding())
        uiService->PushCanvasView(popup);
}

void PopupManager::SetNextPopup(const Config &config) {
    // The first popup in the slot wins. If A waits and B is set, A stays and B is skipped. If A is
    // set again, the error is logged, but Skip announces nothing, since A is still under way.
    if (nextPopup) {
        ReportError(
            Format("PopupManager::SetNextPopup : Next Popup is already set, only 1 popup is allowed to be set next "
                   "at any given time, as set popups are guaranteed to show next you may have an order of operation "
                   "problem. ({0})",
                   Type::OfObject(*nextPopup).Name()));
    } else if (popupStack.empty() && configsInProgress.empty()) {
        if (DisplayImmediate(config))
            return;
    } else if (IsValidAndUnique(config)) {
        // The configuration is tested again by DisplayImmediate when its turn comes, since the
        // stack may have changed by then.
        nextPopup = config;
        return Services::Event()->Dispatch(PopupEnqueuedEvent(config));
    }
    Skip(config);
}

void PopupManager::ClearNextPopup() {
    if (!nextPopup)
        return;
    // The slot is emptied before Skip runs. Otherwise the configuration would still count as under
    // way, and its skipping would not be announced.
    Skip(std::exchange(nextPopup, nullptr));
    Services::Event()->Dispatch<PopupQueueClearedEvent>();
}

// --- Closing ---

void PopupManager::OnPopupClosed(PopupClosedEvent &event) {
    AbstractPopup &popup = *event.Popup;
    // A popup that is no longer on the stack is reported and goes no further, so it can't be
    // pooled twice or advance the queue twice.
    if (std::erase(popupStack, &popup) == 0)
        return ReportError(Format("OnPopupClosed: Popup {0} is not found in current popupStack", popup.Name()));
    // Done before Advance, so that a next popup of the same type can reuse this object from the
    // pool.
    PoolOrDestroy(popup);
    Advance();
}

// Each popup ends here, also one that was closed without its OnHideComplete: its countdowns must not go on unseen.
void PopupManager::PoolOrDestroy(AbstractPopup &popup) {
    SecondTicker::LeaveAll(popup);
    // Erased whether or not the popup uses pooling, so that the list keeps no closed popups. The
    // test for isOutdated must precede try_emplace, which would already put the popup into the
    // pool. The pool holds one popup per type, so a second one of type 5 is destroyed.
    const bool isOutdated = std::erase(outdatedPopups, &popup) > 0;
    if (popup.Config()->usePooling && !isOutdated && popupPool.try_emplace(popup.Config()->type, &popup).second)
        popup.Host()->SetActive(false);
    else
        Destroy(popup.Host());
}

void PopupManager::Advance() {
    const Config next = std::exchange(nextPopup, nullptr);
    // An action of the closed popup may have opened another, which stays the current one.
    if (!IsUnderWay(currentPopupConfig))
        currentPopupConfig = nullptr;
    // The closed popup's configuration has been reset above, so a next popup of the same type
    // passes the test for uniqueness. DisplayImmediate sets the current configuration and the
    // blockade itself; what follows is for when nothing new was started.
    if (next && DisplayImmediate(next))
        return;
    if (!currentPopupConfig && !popupStack.empty())
        currentPopupConfig = popupStack.back()->Config();
    UpdateBlockade();
    Skip(next);
}

// Closes the current popup in the normal way and removes the others without a PopupClosedEvent,
// announcing them as skipped. Popups that are already hiding are left to finish. The slot for the
// next popup isn't cleared, so that popup can still open afterwards.
void PopupManager::ClearPopups(Action whenClosed) {
    AbstractPopup *const current = CurrentPopup();
    // Popups that haven't appeared yet mustn't open over what the player has chosen. He hasn't seen them, so they can
    // come another time.
    std::vector<Config> forgotten = std::exchange(configsInProgress, {});
    // Runs over a copy, because the loop erases from popupStack.
    for (const Ref<AbstractPopup> &popup : std::vector(popupStack)) {
        if (popup == current || popup->Hiding())
            continue;
        std::erase(popupStack, popup);
        popup->HideView();
        popup->Config()->Cleanup();
        forgotten.push_back(popup->Config());
        PoolOrDestroy(*popup);
    }
    // Called after the clearing, since a handler of PopupSkippedEvent may ask for new popups, and
    // these must not be swept away with the old ones.
    const auto skipForgotten = [&] {
        for (const Config &config : forgotten)
            Skip(config);
    };
    // With no current popup to close, no PopupClosedEvent is to be expected from one, so Advance
    // is called directly if anything was removed.
    if (!current) {
        if (!forgotten.empty())
            Advance();
        skipForgotten();
        return whenClosed();
    }
    // A popup that is hiding may have been answered with yes, and then doesn't run its close actions. So whenClosed
    // waits for the event.
    if (whenClosed && current->Hiding())
        Services::Event()->OnNextDispatch<PopupClosedEvent>([whenClosed] { whenClosed(); });
    else if (whenClosed)
        current->Config()->closeActions = {whenClosed};
    current->Close();
    skipForgotten();
}

// Closes the popups that the UI service has hidden with the old screen.
void PopupManager::OnRootCanvasViewChanged() {
    // A copy, since closing a popup can lead to OnPopupClosed, which erases from popupStack. The
    // loop tests for null because a popup may be gone by the time its turn comes.
    const std::vector<Ref<AbstractPopup>> popups = popupStack;
    for (const Ref<AbstractPopup> &popup : popups) {
        if (popup && !popup->IsShowing())
            popup->ForceClose();
    }
}

// --- Template overrides and preloading ---

void PopupManager::SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *group) {
    for (const Ref<AbstractPopup> &popup : std::vector(popupStack)) {
        if (popup)
            popup->Close();
    }
    // Nothing has to be made again, but the event is still sent for those who wait for it.
    if (factory->CurrentPopupOverrideGroup() == group && preWarmComplete)
        return Services::Event()->Dispatch<PopupPreWarmCompleteEvent>();

    BlockadeToken loadingBlockadeToken(this, int(BlockadeType::Loading));
    Services::Blockade()->Add(loadingBlockadeToken);
    // Must be worked out before the factory gets the new group, because AffectedBy asks the
    // factory for the present one.
    const Definitions affected = AffectedBy(group);
    for (const Ref<PopupDefinition> &definition : affected)
        Discard(definition->Type());
    factory->SetPopupOverrideGroup(group);
    // Until a first round is complete the whole list from the settings is made, later only the
    // popups whose templates have changed.
    PreWarmPopups(preWarmComplete ? affected : preWarmPopups);
}

PopupManager::Definitions PopupManager::AffectedBy(const PopupOverrideGroup *group) const {
    Definitions affected;
    const PopupOverrideGroup *present = factory->CurrentPopupOverrideGroup();
    // Both groups count: popups of the new one get other templates, and those of the present one
    // lose theirs. If the present group overrides A and B and the new one B and C, the result is
    // B, C, A. A null group overrides nothing.
    for (const PopupOverrideGroup *changing : {group, present}) {
        for (size_t i = 0; changing && i < changing->overrideGroup.size(); ++i) {
            const Ref<PopupDefinition> &definition = changing->overrideGroup[i].defaultPopupDefinition;
            if (definition && std::ranges::count(affected, definition) == 0)
                affected.push_back(definition);
        }
    }
    return affected;
}

void PopupManager::Discard(int32_t type) {
    // Open popups can't be replaced now. They are marked, and PoolOrDestroy destroys them when
    // they close.
    for (const Ref<AbstractPopup> &popup : popupStack) {
        if (popup->Config()->type == type)
            outdatedPopups.push_back(popup);
    }
    const auto pooled = popupPool.extract(type);
    if (!pooled)
        return;
    if (!pooled.mapped())
        return ReportError(Format("PopupManager: Could not find pooled popup to destroy of type {0}", type));
    // A popup that was made in advance and not yet shown may have no configuration.
    if (const Config &config = pooled.mapped()->Config())
        config->Cleanup();
    Destroy(pooled.mapped()->Host());
}

void PopupManager::PreWarmPopups(const Definitions &definitions) {
    if (definitions.empty())
        return Services::Event()->Dispatch<PopupPreWarmCompleteEvent>();
    // One counter shared by all callbacks, set to the full number before the first creation, since
    // a callback may come at once. With three definitions the third answer sends the event. Failed
    // creations count too, so they don't hold it up.
    const auto missing = std::make_shared<size_t>(definitions.size());
    const Ref<PopupOverrideGroup> group = factory->CurrentPopupOverrideGroup();
    for (const Ref<PopupDefinition> &definition : definitions) {
        // The type is all that is known in advance. The real configuration arrives with Setup when
        // the popup is shown.
        PopupConfig config;
        config.type = definition->Type();
        const auto onCreated = [this, missing, group, type = config.type](const Ref<SceneObject> &object) {
            // Only keeps the popup if the override group hasn't changed while it was being created.
            if (object && group.Get() == factory->CurrentPopupOverrideGroup())
                PoolPreWarmed(type, *object);
            else
                Destroy(object);
            if (--*missing > 0)
                return;
            preWarmComplete = true;
            Services::Event()->Dispatch<PopupPreWarmCompleteEvent>();
        };
        factory->Create(config)->WithValue({this, onCreated});
    }
}

void PopupManager::PoolPreWarmed(int32_t type, SceneObject &object) {
    const auto popup = object.GetComponent<AbstractPopup>();
    // A popup of this type may have been closed and pooled in the meantime. The pool keeps that
    // one, and the new object is destroyed.
    if (!popup || !popupPool.try_emplace(type, popup).second)
        return Destroy(&object);
    popup->HideView();
    object.SetActive(false);
}

// --- Blocking input ---

bool PopupManager::IsToast(const Config &config) const {
    // A type without a definition doesn't count as a toast, so it blocks input.
    const PopupDefinition *definition = factory->FindDefinition(config->type);
    return definition && definition->Toast();
}

void PopupManager::UpdateBlockade() {
    // Input stays free only if each popup, open or being made, is a toast; one ordinary popup
    // among toasts blocks it. With both lists empty the tests hold as well, and the blockade ends.
    const bool isBlocking =
        !std::ranges::all_of(configsInProgress, [this](const Config &config) { return IsToast(config); }) ||
        !std::ranges::all_of(popupStack, [this](const Ref<AbstractPopup> &popup) { return IsToast(popup->Config()); });
    if (!isBlocking)
        blockadeToken = nullptr;
    else if (!blockadeToken) {
        // One token serves all popups and is kept while any of them blocks, so there is no gap
        // between one popup and the next. Showing also reads it, so an open toast alone doesn't
        // count as showing.
        blockadeToken = std::make_unique<BlockadeToken>(this, int(BlockadeType::Input));
        Services::Blockade()->Add(*blockadeToken);
    }
}

void PopupManager::Describe(TypeDescription<PopupManager> type) {
    // Marks Settings as the configuration object of this service, the one that
    // PopupManagerInstaller fills in.
    type.Interface<IPopupService>().Constructor<const Settings *>().Mark(ServiceConfigurationAttribute::Of<Settings>());
}
DESCRIBED_TYPE(PopupManager, "Tarrowby.PopupManager")

// Binds a copy of the factory, since PopupManager changes it, and the asset must stay as it was loaded.
void PopupManagerInstaller::BindDependencies() {
    Services().BindInstance(std::shared_ptr<PopupFactory>(CopyOf(*factory)));
}

// The constructor of PopupManager copies this list, so it must be filled in before the service is
// created.
void PopupManagerInstaller::SetConfigurationObject() {
    Services().GetServiceConfigurationObject<IPopupService, PopupManager::Settings>()->preWarmPopups =
        preWarmPopupsDefinitions;
}

void PopupManagerInstaller::Describe(TypeDescription<PopupManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IPopupService, PopupManager>>()
        .Fields<&PopupManagerInstaller::factory, &PopupManagerInstaller::preWarmPopupsDefinitions>();
}
DESCRIBED_TYPE(PopupManagerInstaller, "Tarrowby.PopupManagerInstaller")

}
