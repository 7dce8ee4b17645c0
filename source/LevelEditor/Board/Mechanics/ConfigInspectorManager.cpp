/*
 * Runs one tab of the board inspector, which shows either a configuration or an offer to add one.
 * Activate chooses between the two, and SetTabName then brings label, bold type and offer into
 * line with whether the inspector is visible. Adding and deleting first pass through AskFirst,
 * then change the parent asset's file, run the type's post-processors, raise OnConfigAddedDeleted
 * and update the tab. Initialize has to come first, because the tab, its container and the parent
 * asset are used by the later steps.
 */
#include "LevelEditor/Board/Mechanics/ConfigInspectorManager.h"

#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/Workbench/Dialogs.h"

namespace LevelEditor {

void ConfigInspectorManager::Initialize(Norvex::DesktopTabs &tabs, const Norvex::DesktopTabs::Tab &tab,
                                        DataAsset &ownerAsset) {
    tabsContainer = &tabs;
    curTab = tab;
    parentAsset = &ownerAsset;
}

void ConfigInspectorManager::Activate(DataAsset *configAsset, const AssetTypeInfo *assetTypeInfo, bool refreshButtons) {
    if (configAsset) {
        // The type is taken from the asset itself; the assetTypeInfo parameter counts only when
        // there is no asset.
        assetType = PexlarConfig::Instance()->MainConfig()->GetAssetTypeInfo(configAsset);
        AbstractInspectorController *const inspector = inspectorContainer->ShowAssetInspector(
            *configAsset, "Config: " + configAsset->Name(),
            {{std::string(Norvex::DialogSettings::BUTTON_DELETE), {this, &ConfigInspectorManager::OnDeleteConfig}}},
            false);
        OnConfigInspectorActivate.Raise(inspector);
    } else {
        assetType = assetTypeInfo;
        inspectorContainer->CloseInspector();
    }
    // Has to follow the showing or closing above, since the label, the bold type and the offer
    // depend on HasActiveInspector.
    SetTabName(refreshButtons);
}

void ConfigInspectorManager::CloseInspector() { inspectorContainer->CloseInspector(); }

// --- Display ---

bool ConfigInspectorManager::HasActiveInspector() const { return inspectorContainer->Host()->IsActiveSelf(); }

AbstractInspectorController *ConfigInspectorManager::InspectorController() const {
    return inspectorContainer->AssetInspectorController();
}

bool ConfigInspectorManager::InWorkflow() const {
    return HasActiveInspector() && InspectorController() && InspectorController()->InWorkflow();
}

std::string ConfigInspectorManager::TabLabel() const {
    // The name of a shown configuration goes first. Without one, the tab bears the name of its
    // type, or none before a type is known.
    if (HasActiveInspector() && inspectorContainer->CurrentAsset())
        return inspectorContainer->CurrentAsset()->Name();
    return assetType ? assetType->DisplayName() : "";
}

void ConfigInspectorManager::SetTabName(bool doRefresh) {
    curTab->name = TabLabel();
    curTab->isBold = HasActiveInspector();
    if (offer)
        offer->SetActive(!HasActiveInspector());
    // For a type that is displayed as "Belts", the text is "Belts: this board has none".
    if (offerText && assetType)
        offerText->SetText(assetType->DisplayName() + ": this board has none");
    if (doRefresh)
        tabsContainer->RefreshTab(curTab);
}

void ConfigInspectorManager::Refresh() {
    if (!assetType)
        return;
    SetTabName(true);
    // Uses the name that SetTabName has just stored, so the order of these two calls matters.
    inspectorContainer->SetTitle("Config: " + curTab->name);
}

void ConfigInspectorManager::OnShowInfo() { PexlarUtils::ShowReleaseNotes(assetType); }

// --- Adding and deleting ---

// Asks the user first, unless he has switched warnings off.
static void AskFirst(const Transform *transform, std::string_view title, std::string_view question,
                     Norvex::DialogSettings::Action action) {
    // With warnings off, the action runs before this function returns; otherwise it is handed to
    // the dialog. Callers shouldn't rely on its result right after the call.
    if (UserSettingsDefinition::Instance().bypassDialogWarnings)
        action();
    else
        PexlarUtils::ShowOKCancelDialog(transform, title, question, std::move(action));
}

void ConfigInspectorManager::OnCreateConfig() {
    if (!assetType) {
        PexlarConfig::Instance()->ShowNotifyAutohide("assetType not set!");
        return;
    }
    AskFirst(GetTransform(), "Add Config?", "Continue?", {this, &ConfigInspectorManager::CreateConfig});
}

bool ConfigInspectorManager::CreateConfig() {
    // Returns true on all paths, even if nothing was added. A type without a template, or a tab
    // without a parent asset, ends this without a message.
    const DataAsset *const model = assetType->DefaultTemplate();
    if (!model || !parentAsset)
        return true;
    // The new configuration replaces a shared one of its type. It begins as a copy of that, so that blocks still find
    // the entries that they refer to.
    const DataAsset *const shared = BoardDefinitions::ListedOfKind(*parentAsset, *model);
    const Owned<DataAsset> copy = CopyOf(shared ? *shared : *model);
    // A type that allows one configuration has a fixed name. Others get the board's prefix: "A_"
    // and "Belts" give "A_Belts".
    copy->SetName(assetType->maxToCreate == 1
                      ? assetType->DefaultAssetName()
                      : BoardEditingUtil::GetBoardPrefix(parentAsset.Get(), true) + assetType->DisplayName());
    // The name is kept to find the added object in the file afterwards. The steps below work with
    // that object and not with `copy`, which this method owns and which ends with it.
    const std::string name = copy->Name();
    const std::string problem = PexlarAssetDatabase::AddObjectToAsset(*copy, *parentAsset);
    if (!problem.empty()) {
        PexlarConfig::Instance()->ShowNotifyAutohide(problem);
        return true;
    }
    const Ref<DataAsset> added = PexlarUtils::GetSubAssetMap<DataAsset>(parentAsset.Get())[name];
    // The second argument tells the post-processor what happened: true for an addition, false for
    // a deletion.
    if (assetType->addDeletePostProcessor.IsValid())
        assetType->addDeletePostProcessor.ExecuteStatic({ToValue(added.Get()), Value(true)})
            .ShowNotification(*PexlarConfig::Instance());
    OnConfigAddedDeleted.Raise();
    Activate(added.Get(), nullptr, true);
    return true;
}

bool ConfigInspectorManager::OnDeleteConfig() {
    if (assetType && inspectorContainer && inspectorContainer->CurrentAsset())
        AskFirst(GetTransform(), "Delete Config?", "You can't undo this action. Continue?",
                 {this, &ConfigInspectorManager::DeleteConfig});
    return false;
}

bool ConfigInspectorManager::DeleteConfig() {
    // Read again here, because the inspector may have changed while the question was open. The Ref
    // is also needed below, for the pre-processor and the removal.
    const Ref<DataAsset> config = inspectorContainer->CurrentAsset();
    if (!config)
        return true;
    PexlarConfig &workbench = *PexlarConfig::Instance();
    // Runs while the configuration is still in the file, so it can look at what will be lost. It
    // has already run if the removal then fails.
    if (assetType->preDeletePostProcessor.IsValid())
        assetType->preDeletePostProcessor.ExecuteStatic({ToValue(config.Get())}).ShowNotification(workbench);
    const std::string problem = PexlarAssetDatabase::RemoveObjectFromAsset(config.Get());
    // On failure the inspector stays open and no signal is raised, as the configuration is still
    // there.
    if (!problem.empty()) {
        workbench.ShowNotifyAutohide(problem);
        return true;
    }
    // Gets the parent asset, unlike after an addition, because the configuration has already been
    // removed from it.
    if (assetType->addDeletePostProcessor.IsValid())
        assetType->addDeletePostProcessor.ExecuteStatic({ToValue(parentAsset.Get()), Value(false)})
            .ShowNotification(workbench);
    OnConfigAddedDeleted.Raise();
    inspectorContainer->CloseInspector();
    OnConfigInspectorDeactivate.Raise();
    // The inspector is closed by now, so the tab returns to the name of its type and shows the
    // offer again. assetType is kept, which lets the user add a new configuration at once.
    SetTabName(true);
    return true;
}

void ConfigInspectorManager::Describe(TypeDescription<ConfigInspectorManager> type) {
    using Self = ConfigInspectorManager;
    // No code of this class assigns these three fields, and it doesn't call the two methods
    // itself: they are reached through this description.
    type.Base<Component>()
        .Fields<&Self::inspectorContainer, &Self::offer, &Self::offerText>()
        .Methods<&Self::OnCreateConfig, &Self::OnShowInfo>();
}
DESCRIBED_TYPE(ConfigInspectorManager, "LevelEditor.ConfigInspectorManager")

}
