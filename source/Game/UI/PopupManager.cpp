#include "Game/UI/PopupManager.h"

#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportError(std::string_view message, CallSite site = std::source_location::current()) {
    if (ILogProvider *log = Services::GetLogger<PopupManager>().Error())
        log->Log(message, site);
}

PopupManager::PopupManager() {
    Services::Event()->AddEventHandler<PopupClosedEvent>(this, &PopupManager::OnPopupClosed);
    Services::Event()->AddEventHandler<RootCanvasViewChangedEvent>(this, &PopupManager::OnRootCanvasViewChanged);
}

AbstractPopup *PopupManager::CurrentPopup() const { return dynamic_cast<AbstractPopup *>(uiService->CurrentView()); }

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
    for (const Ref<AbstractPopup> &popup : popupStack) {
        if (popup->Config() != config)
            continue;
        ReportError(Format("PopupManager: PopupConfig is already in the view stack. PopupConfigToBeDisplayed: {0}, "
                           "popupStack: {1}",
                           popup->Name(), StackText()));
        return false;
    }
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
        text += popup->Name() + "-";
    return text;
}

bool PopupManager::DisplayImmediate(const Config &config) {
    if (!IsValidAndUnique(config) || !config->Valid())
        return false;
    currentPopupConfig = config;
    configsInProgress.push_back(config);
    UpdateBlockade();
    if (const auto pooled = popupPool.extract(config->type); pooled && pooled.mapped())
        InitializeAndShow(config, *pooled.mapped());
    else
        factory->CreateByType(config->type)->WithValue({this, [this, config](const Ref<SceneObject> &object) {
                                                            OnCreated(config, object);
                                                        }});
    return true;
}

void PopupManager::OnCreated(const Config &config, const Ref<SceneObject> &object) {
    if (const auto popup = object ? object->GetComponent<AbstractPopup>() : nullptr)
        return InitializeAndShow(config, *popup);
    ReportError(Format("CreateAndShow => futurePopup value is null: {0}", config->type));
    std::erase(configsInProgress, config);
    if (currentPopupConfig == config)
        currentPopupConfig = nullptr;
    Advance();
}

static bool TrySetup(AbstractPopup &popup, const PopupManager::Config &config) {
    try {
        return popup.Setup(config);
    } catch (...) {
        CaughtExceptionLogger::Error<PopupManager>();
        return false;
    }
}

void PopupManager::InitializeAndShow(const Config &config, AbstractPopup &popup) {
    popupStack.emplace_back(&popup);
    popup.GetTransform()->SetParent(ServiceRef<PopupContainer>()->GetTransform(), false);
    const bool isReady = TrySetup(popup, config);
    if (isReady)
        popup.Display();
    std::erase(configsInProgress, config);
    if (!isReady) {
        popup.ForceClose();
        ReportError(
            Format("PopupManager: popup.Setup returned false. configType: {0} popupName: {1} gameObjectName: {2}",
                   config->type, Type::OfObject(popup).Name(), popup.Name()));
    } else if (popup.IsOpen() && !popup.Hiding())
        uiService->PushCanvasView(popup);
}

void PopupManager::SetNextPopup(const Config &config) {
    if (nextPopup)
        ReportError(
            Format("PopupManager::SetNextPopup : Next Popup is already set, only 1 popup is allowed to be set next "
                   "at any given time, as set popups are guaranteed to show next you may have an order of operation "
                   "problem. ({0})",
                   nextPopup->type));
    else if (popupStack.empty() && configsInProgress.empty())
        DisplayImmediate(config);
    else if (IsValidAndUnique(config))
        nextPopup = config;
}

// --- Closing ---

void PopupManager::OnPopupClosed(PopupClosedEvent &event) {
    AbstractPopup &popup = *event.Popup;
    // One of its actions may have opened another.
    if (currentPopupConfig == popup.Config())
        currentPopupConfig = nullptr;
    if (std::erase(popupStack, &popup) == 0)
        return ReportError(Format("OnPopupClosed: Popup {0} is not found in current popupStack", popup.Name()));
    PoolOrDestroy(popup);
    Advance();
}

void PopupManager::PoolOrDestroy(AbstractPopup &popup) {
    Ref<AbstractPopup> &pooled = popupPool[popup.Config()->type];
    if (popup.Config()->usePooling && !pooled) {
        pooled = &popup;
        popup.Host()->SetActive(false);
    } else
        Destroy(popup.Host());
}

void PopupManager::Advance() {
    if (const Config next = std::exchange(nextPopup, nullptr); next && DisplayImmediate(next))
        return;
    if (!currentPopupConfig && !popupStack.empty())
        currentPopupConfig = popupStack.back()->Config();
    UpdateBlockade();
}

void PopupManager::ClearPopups(Action whenClosed) {
    AbstractPopup *current = CurrentPopup();
    if (!current)
        return whenClosed();
    for (const Ref<AbstractPopup> &popup : std::exchange(popupStack, {current})) {
        if (popup == current)
            continue;
        popup->HideView();
        popup->Config()->Cleanup();
        PoolOrDestroy(*popup);
    }
    if (whenClosed)
        current->Config()->closeActions = {whenClosed};
    current->Close();
}

// The UI manager hides what was open on the old screen.
void PopupManager::OnRootCanvasViewChanged() {
    const std::vector<Ref<AbstractPopup>> popups = popupStack;
    for (const Ref<AbstractPopup> &popup : popups) {
        if (popup && !popup->IsShowing())
            popup->ForceClose();
    }
}

// --- Input ---

bool PopupManager::IsToast(const Config &config) const {
    const PopupDefinition *definition = factory->FindDefinition(config->type);
    return definition && definition->Toast();
}

void PopupManager::UpdateBlockade() {
    const bool isBlocking =
        !std::ranges::all_of(configsInProgress, [this](const Config &config) { return IsToast(config); }) ||
        !std::ranges::all_of(popupStack, [this](const Ref<AbstractPopup> &popup) { return IsToast(popup->Config()); });
    if (!isBlocking)
        blockadeToken = nullptr;
    else if (!blockadeToken) {
        blockadeToken = std::make_unique<BlockadeToken>(this, int(BlockadeType::Input));
        Services::Blockade()->Add(*blockadeToken);
    }
}

void PopupManager::Describe(TypeDescription<PopupManager> type) { type.Interface<IPopupService>(); }
DESCRIBED_TYPE(PopupManager, "Tarrowby.PopupManager")

void PopupServiceInstaller::BindDependencies() { Services().BindInstance(popupFactory.Get()); }

void PopupServiceInstaller::Describe(TypeDescription<PopupServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IPopupService, PopupManager>>().Field<&PopupServiceInstaller::popupFactory>(
        "popupFactory");
}
DESCRIBED_TYPE(PopupServiceInstaller, "Tarrowby.PopupServiceInstaller")

}
