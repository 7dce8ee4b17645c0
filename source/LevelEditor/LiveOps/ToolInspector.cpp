/*
 * Gives tool inspectors their shared behaviour: following the settings, locking the controls,
 * asking for confirmation and running long work. A change of the settings leads to FollowSettings,
 * which compares hashes and has the derived class list its resources anew if they differ. While
 * the controls are disabled the change waits, and SetElementsInteractable picks it up when it
 * enables them. Derived classes must select an environment before they use the manager or ask for
 * confirmation.
 */
#include "LevelEditor/LiveOps/ToolInspector.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor {

void ToolInspector::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    settingsInspector->InitializeWithParent(assetToEdit.Get(), config, this);
    RegisterSubAssetInspector(settingsInspector.Get());
    // With settings of another type nothing is bound, so no resources are listed.
    if (!SettingsAs<PexlarCommonSettings>())
        return;
    // This must come before BindSettings, which already calls FollowSettings and so may start
    // listing resources in the view.
    PrepareView();
    BindSettings();
}

void ToolInspector::OnDestroyed() {
    // The routine may be running on the workbench's object, so it has to be stopped explicitly.
    work.Stop();
    if (auto *const settings = SettingsAs<PexlarCommonSettings>()) {
        settings->SetSettingsUpdateAction({});
        settings->SetLogAction({});
    }
    AbstractInspectorController::OnDestroyed();
}

// Only the settings have changes to save.
bool ToolInspector::OnSave() { return settingsInspector->OnSave(); }

// --- The settings ---

void ToolInspector::BindSettings() {
    auto &settings = *SettingsAs<PexlarCommonSettings>();
    settings.SetLogAction(
        IfOpen([this](std::string_view message, const LogOptions &logOptions) { LogMessage(message, logOptions); }));
    settings.SetSettingsUpdateAction(IfOpen([this](const PexlarCommonSettings &) { FollowSettings(); }));
    FollowSettings();
}

void ToolInspector::FollowSettings() {
    const auto *const settings = SettingsAs<PexlarCommonSettings>();
    if (!settings)
        return;
    if (consoleLogger)
        consoleLogger->SetLogLevel(settings->logLevel);
    const size_t hash = settings->GetHashCode();
    // The hash isn't stored while the controls are disabled, so the change is still noticed later.
    // The log level above takes effect even then.
    if (!interactable || hash == currentSettingsHash)
        return;
    // Stored before the refresh: if that disables and enables the controls, FollowSettings runs
    // again, finds the same hash and stops instead of refreshing endlessly.
    currentSettingsHash = hash;
    OnRefreshTavroResources();
}

// Until the first call the manager is null, and Manager() would dereference it. The settings must
// be of type PexlarCommonSettings here.
PexlarTavroManager &ToolInspector::SelectEnvironment() {
    const auto environment = SettingsAs<PexlarCommonSettings>()->tavroEnvironment;
    manager = PexlarTavroManager::For(environment);
    return *manager;
}

// --- Running the tool ---

void ToolInspector::SetElementsInteractable(bool is) {
    // Set first, since FollowSettings at the end does nothing while this is false.
    interactable = is;
    for (const Ref<Selectable> &element : interactionElements)
        element->SetInteractable(is);
    if (!is)
        return;
    if (settingsGroup)
        settingsGroup->SetInteractable(true);
    FollowSettings();
}

void ToolInspector::LockSettings() {
    SetElementsInteractable(false);
    if (settingsGroup)
        settingsGroup->SetInteractable(false);
}

Norvex::PexlarConsoleLogger &ToolInspector::Confirm(std::string_view title, std::string_view question, Action onOk) {
    LockSettings();
    // After OK the settings stay locked, so the work started by onOk must end with
    // SetElementsInteractable(true), also when it fails. Until then InWorkflow stays true and the
    // inspector can't be closed.
    const auto goOn = [onOk] {
        onOk();
        return true;
    };
    const auto onCancel = [this] {
        LogMessage("Cancelled..", {.logLevel = LogLevel::Info});
        SetElementsInteractable(true);
        return true;
    };
    const Norvex::DesktopDialog *const dialog = PexlarUtils::ShowOKCancelDialog(
        GetTransform(), title, question, {this, goOn}, {this, onCancel},
        editorConfig->MainConfig()->uiSettings.infoListDialogTemplate.Get(), nullptr, false);
    Norvex::PexlarConsoleLogger &console = *dialog->GetComponent<Norvex::DialogInfoList>()->ConsoleLogger();
    console.Clear();
    const auto *const environment = Manager().EnvironmentInfo();
    if (environment && environment->environmentType == PexlarTavroManager::EnvironmentType::Production)
        console.NewLine("Production: this reaches players", nullptr, Norvex::InfoType::Warning);
    else
        console.NewLine("Staging");
    return console;
}

void ToolInspector::Run(const Routine &newWork) {
    // The workbench's object runs the routine, since one on this object would end when the tab is hidden.
    GameBeside *const workbench = editorConfig->configInjector.Get();
    // The handle is kept wherever the routine runs, so that OnDestroyed can stop it.
    work = workbench ? workbench->StartRoutine(newWork) : StartRoutine(newWork);
}

void ToolInspector::LogMessage(std::string_view message, const LogOptions &logOptions) {
    if (consoleLogger)
        consoleLogger->LogMessage(message, logOptions);
}

void ToolInspector::Describe(TypeDescription<ToolInspector> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&ToolInspector::settingsInspector, &ToolInspector::settingsGroup, &ToolInspector::consoleLogger,
                &ToolInspector::interactionElements>()
        .Methods<&ToolInspector::OnRefreshTavroResources>();
}
DESCRIBED_TYPE(ToolInspector, "LevelEditor.ToolInspector")

}
