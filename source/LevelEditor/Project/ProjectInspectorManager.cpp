/*
 * Keeps the tabs of the workbench in step with the project's files, the favourites and the user's
 * settings. Once created, the manager mostly reacts to events: changed assets, applied settings, a
 * selected tab or a window about to close. It passes them on to a shared list of registered
 * inspectors, which Initialize and OnAddTab fill and DeleteTab shortens. Initialize has to supply
 * the configuration before a tab is selected or a message is shown, since both read it. Deleting a
 * tab and closing the window first go through OpenInspectors::Leave and go on in its callback. A
 * small routine for the buttons of the filter mode comes first.
 */
#include "LevelEditor/Project/ProjectInspectorManager.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/WindowClosing.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/FavoritesCacheManager.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Project/ProjectInspector.h"
#include "LevelEditor/Project/ProjectInspectorMenuController.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/WorkbenchLists.h"

#include <algorithm>

namespace LevelEditor {

using Norvex::DesktopTab;

// The two lists react in opposite ways: buttons of the first stay in place but can't be clicked
// while the filter is on, whereas those of the second have their whole scene object switched on
// with the filter and off without it.
void ProjectInspectorMenuController::SetFilterModeEnable(bool enabled) {
    for (const Ref<Button> &button : filterModeOffList)
        button->SetInteractable(!enabled);
    for (const Ref<Button> &button : filterModeEnabledList)
        button->Host()->SetActive(enabled);
}

void ProjectInspectorMenuController::Describe(TypeDescription<ProjectInspectorMenuController> type) {
    using Self = ProjectInspectorMenuController;
    type.Base<Component>().Fields<&Self::filterModeOffList, &Self::filterModeEnabledList>();
}
DESCRIBED_TYPE(ProjectInspectorMenuController, "LevelEditor.ProjectInspectorMenuController")

// --- Start and end ---

void ProjectInspectorManager::OnCreated() {
    AssetStore::Current().Changing.Add({this, &WorkbenchLists::KeepEntries});
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add({this, &ProjectInspectorManager::AssetUpdated});
    DialogUserSettings::OnAppliedSettings().Add({this, &ProjectInspectorManager::OnAppliedSettings});
    // There is one question for the window, not a list of listeners, so OnDestroyed takes it back
    // by setting an empty one instead of removing an entry.
    WindowClosing::SetQuestion({this, &ProjectInspectorManager::MayCloseWindow});
    projectInspectorTabs->OnTabSelect.Add({this, &ProjectInspectorManager::OnTabSelect});
}

void ProjectInspectorManager::OnDestroyed() {
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Remove({this, &ProjectInspectorManager::AssetUpdated});
    DialogUserSettings::OnAppliedSettings().Remove({this, &ProjectInspectorManager::OnAppliedSettings});
    WindowClosing::SetQuestion({});
}

void ProjectInspectorManager::Initialize(PexlarConfig *config) {
    // This has to come first, since AddProjectInspector hands this member on to each inspector it
    // registers.
    editorConfig = config;
    config->ProjectInspectorMgr = this;
    for (ProjectInspector *inspector : GetComponentsInChildren<ProjectInspector>())
        AddProjectInspector(inspector);
    for (const Ref<PexlarAbstractConfig> &part : config->configDB) {
        if (part)
            part->Initialize();
    }
    // These hot keys are for dialogs, which lie directly on the canvas, outside all tabs.
    const Canvas *const canvas = PexlarUtils::TopmostCanvas(GetTransform());
    // Without a canvas above, the keys are created on the manager's own object. Without a key map,
    // no such keys are created at all.
    if (PexlarHotKeyMappingDefinition *const keys = config->MainConfig()->uiSettings.baseKeyMapSettings.Get())
        keys->Create(canvas ? canvas->Host() : Host(), true);
    FavoritesCacheManager::Instance().Initialize();
}

// An inspector can be passed in twice without being listed twice, which matters because each entry
// gets every broadcast. The configuration is handed over in both cases.
void ProjectInspectorManager::AddProjectInspector(ProjectInspector *inst) {
    if (std::ranges::count(projectInspectorInstances, inst) == 0)
        projectInspectorInstances.emplace_back(inst);
    inst->editorConfig = editorConfig;
}
void ProjectInspectorManager::RemoveProjectInspector(ProjectInspector *inst) {
    std::erase(projectInspectorInstances, inst);
}

void ProjectInspectorManager::Notify(std::string_view message, Norvex::InfoType logType) const {
    editorConfig->ShowNotifyAutohide(message, 3, Norvex::NotifySequence::None, logType);
}

// --- Tabs ---

ProjectInspector *ProjectInspectorManager::InspectorOf(const Tab &tab) {
    // Gives null for a missing tab, a tab without content, and content without an inspector, so
    // callers have to check the result.
    return tab && tab->tabObject ? tab->tabObject->GetComponentInChildren<ProjectInspector>(true) : nullptr;
}
ProjectInspector *ProjectInspectorManager::CurrentProjectInspector() const {
    return InspectorOf(projectInspectorTabs->SelectedTab());
}

// Ignores the index it is given and asks the tab strip instead. The loop first switches off the
// keys of the other tabs and tells their inspectors that they are deselected; only then is the
// current inspector told that it is selected.
void ProjectInspectorManager::OnTabSelect(int32_t) {
    const Tab selected = projectInspectorTabs->SelectedTab();
    for (const Tab &tab : projectInspectorTabs->TabObjects()) {
        if (!tab->tabObject)
            continue;
        auto *keys = tab->tabObject->GetComponent<PexlarHotKeyManager>();
        PexlarHotKeyMappingDefinition *const map = editorConfig->MainConfig()->uiSettings.baseKeyMapSettings.Get();
        // A tab gets its key manager when it is first selected, not when it is added. Later
        // selections find that component again and merely enable it, so the key map is applied
        // once per tab.
        if (tab == selected && !keys && map)
            keys = map->Create(tab->tabObject.Get());
        if (keys)
            keys->SetEnabled(tab == selected);
        if (ProjectInspector *const inspector = InspectorOf(tab); inspector && tab != selected)
            inspector->OnProjectTabDeselect();
    }
    ProjectInspector *const current = CurrentProjectInspector();
    if (!current)
        return;
    current->OnProjectTabSelect();
    GreetUser();
    UpdateFavoritesIcon(current->selectedNode().get());
}

void ProjectInspectorManager::GreetUser() {
    UserSettingsDefinition &user = UserSettingsDefinition::Instance();
    const bool isFirstUse = user.doFTUE;
    // For example, if version 3 was shown last and the configuration says 4, the user is asked; 4
    // is then stored, so the next selection of a tab returns here.
    if (!isFirstUse && user.releaseVersionShown >= editorConfig->releaseVersion)
        return;
    // Stored before anything is shown, so that the question about the notes isn't repeated,
    // whatever the user answers.
    user.releaseVersionShown = editorConfig->releaseVersion;
    user.SaveSettings();
    // At the first use, the settings are opened, which also contain the release notes.
    if (isFirstUse)
        return CurrentProjectInspector()->OnUserSettingsButtonClick();
    const auto openNotes = [this] {
        const std::string &address = editorConfig->releaseNotesURL;
        // An empty address isn't opened at all. In that case, or if opening fails, the notes are
        // shown in the settings dialog instead.
        if (address.empty() || !Device::OpenAddress(address))
            CurrentProjectInspector()->ShowUserSettingsDialog()->SettingsTabs()->SelectTab(
                int32_t(DialogUserSettings::ETabs::ReleaseNotes));
        return true;
    };
    PexlarUtils::ShowOKCancelDialog(GetTransform(), "New Features Available", "Open Release Notes?", {this, openNotes},
                                    {}, nullptr, editorConfig->MainConfig()->uiSettings.defaultIcon.Get());
}

void ProjectInspectorManager::OnAddTab() {
    std::vector<Tab> tabs = projectInspectorTabs->TabObjects();
    // With a maximum of 10, a tenth tab can still be added when there are nine, and the next
    // attempt is refused.
    if (int32_t(tabs.size()) >= maxTabs)
        return Notify("Max number of tabs reached!");
    // The counter starts at 2 and never goes back, so a number isn't used again after its tab was
    // deleted: after "Tab 2" and "Tab 3", the next is "Tab 4" even if "Tab 3" is gone.
    const std::string name = "Tab " + std::to_string(uniqueIdx++);
    SceneObject *const content = Instantiate(tabTemplate.Get(), tabContainer.Get());
    content->SetName(name);
    content->SetActive(true);
    // Initialize only registered the inspectors that existed at that time, so a new one has to be
    // added here to get the configuration and later broadcasts.
    AddProjectInspector(content->GetComponentInChildren<ProjectInspector>(true));
    tabs.push_back(std::make_shared<DesktopTab>(DesktopTab{.name = name, .tabObject = content}));
    projectInspectorTabs->SetTabObjects(std::move(tabs));
}

void ProjectInspectorManager::OnDeleteTab() {
    if (projectInspectorTabs->TabObjects().size() < 2)
        return Notify("Can't delete last tab!");
    // The callback keeps this tab rather than asking for the selected one later, as the selection
    // may have changed by the time the user has decided.
    const Tab selected = projectInspectorTabs->SelectedTab();
    OpenInspectors::Leave(OpenInspectors::All(selected->tabObject->GetTransform()),
                          {this, [this, selected] { DeleteTab(selected); }});
}

void ProjectInspectorManager::DeleteTab(const Tab &tab) {
    std::vector<Tab> tabs = projectInspectorTabs->TabObjects();
    // The tab may already be gone when the callback arrives; then nothing is left to do.
    if (std::erase(tabs, tab) == 0)
        return;
    if (ProjectInspector *const inspector = InspectorOf(tab))
        RemoveProjectInspector(inspector);
    // The strip gets the shortened list before the content is destroyed, so that it doesn't hold a
    // tab whose object is gone.
    projectInspectorTabs->SetTabObjects(std::move(tabs));
    Destroy(tab->tabObject);
}

bool ProjectInspectorManager::MayCloseWindow() {
    // Text that is still being typed counts as a change, even without the Enter key.
    if (TextField *const typed = TextField::Focused())
        typed->Deactivate();
    // While a question is already open, another attempt to close the window doesn't ask again. If
    // Leave runs its action at once, the result below is already true; otherwise it stays false
    // until the action has asked the stage to quit.
    if (!OpenInspectors::IsAsking())
        OpenInspectors::Leave(OpenInspectors::All(), [] { Stage::Current().AskToQuit(); });
    return Stage::Current().IsAskedToQuit();
}

std::string ProjectInspectorManager::TabOf(const Component &part) const {
    const auto *const tab = part.GetComponentInParent<ProjectInspector>(true);
    // OnAddTab gives the content object the same name as its tab, so this is the name the user
    // sees on the strip.
    return tab ? tab->Host()->Name() : "another window";
}

void ProjectInspectorManager::SelectTabOf(const Component &part) {
    const auto hasPart = [&part](const Tab &tab) {
        return tab && tab->tabObject && part.GetTransform()->IsChildOf(tab->tabObject->GetTransform());
    };
    // Also selects the right tab within pages that have tabs of their own.
    for (Norvex::DesktopTabs *const strip : GetComponentsInChildren<Norvex::DesktopTabs>(true)) {
        const std::vector<Tab> tabs = strip->TabObjects();
        const auto own = std::ranges::find_if(tabs, hasPart);
        // A strip that already shows the part is left alone, which spares its listeners a needless
        // selection.
        if (own != tabs.end() && !hasPart(strip->SelectedTab()))
            strip->SelectTab(*own);
    }
    // The part may lie in a panel that was closed with unsaved changes.
    if (auto *const panel = part.GetComponentInParent<Norvex::DesktopDialog>(true))
        panel->ShowAgain();
}

// --- Changes of the project ---

void ProjectInspectorManager::AssetUpdated(const PexlarAssetPostprocessor::Paths &updatedObjects) {
    // New types are announced before the changed files, so that the inspectors handle the update
    // below with the current list.
    if (WorkbenchLists::TakeOver(updatedObjects)) {
        for (const Ref<ProjectInspector> &inspector : projectInspectorInstances)
            inspector->RenewTypes();
    }
    FavoritesCacheManager &favorites = FavoritesCacheManager::Instance();
    const bool haveMoved = favorites.Follow(updatedObjects);
    // Both calls have to run, hence the order: with haveMoved on the left of the operator, a moved
    // favourite would keep ValidateFavorites from being called.
    const bool areFavoritesDirty = favorites.ValidateFavorites() || haveMoved;
    for (const Ref<ProjectInspector> &inspector : projectInspectorInstances)
        inspector->AssetUpdated(updatedObjects, areFavoritesDirty);
}

void ProjectInspectorManager::EnableHierarchyReload(bool reloadHierarchies) {
    // This is a plain flag, not a counter: one call ends the pause, however often
    // DisableHierarchyReload was called before.
    HierarchyReloadDisabled = false;
    // Tabs may have been closed in the meantime.
    std::erase(projectInspectorInstances, nullptr);
    if (!reloadHierarchies)
        return;
    for (const Ref<ProjectInspector> &inspector : projectInspectorInstances)
        inspector->ReloadProjectHierarchy(false);
}

void ProjectInspectorManager::ForceReloadProjectHierarchy() {
    for (const Ref<ProjectInspector> &inspector : projectInspectorInstances) {
        // The mark is needed because a tree that isn't dirty would not be rebuilt.
        inspector->SetHierarchyDirty();
        inspector->ReloadProjectHierarchy(true);
    }
}

void ProjectInspectorManager::OnAppliedSettings(const DialogUserSettings::Applied &applied) {
    if (applied.isChanged)
        ForceReloadProjectHierarchy();
}

void ProjectInspectorManager::OnForceSaveAssets() {
    bool mustStoreSave = false;
    // The call stands on the left so that each inspector saves its changes, even after an earlier
    // one has returned true.
    for (const Ref<ProjectInspector> &inspector : projectInspectorInstances)
        mustStoreSave = inspector->ForceSaveAssets() || mustStoreSave;
    std::vector<std::string> problems;
    if (mustStoreSave) {
        // Trees aren't to be rebuilt in the middle of saving. The pause ends without a reload of
        // its own.
        DisableHierarchyReload();
        problems = PexlarAssetDatabase::SaveAssets();
        EnableHierarchyReload(false);
    }
    for (const Ref<AbstractInspectorController> &inspector : OpenInspectors::All()) {
        const auto *const tab = inspector->GetComponentInParent<ProjectInspector>(true);
        // The page open in a tab had its turn in ForceSaveAssets above. What remains are
        // inspectors elsewhere, such as in panels, which are saved here. Whatever is still dirty
        // afterwards is reported, pages included.
        const bool isPage = tab && tab->GetCurrentInspector() == inspector;
        if (inspector->Dirty() && !isPage)
            inspector->OnSave();
        if (inspector->Dirty())
            problems.push_back("Not saved: " + inspector->assetToEdit->Name());
    }
    if (problems.empty())
        Notify("Save All Complete!");
    else
        Notify(Join("\n", problems), Norvex::InfoType::Error);
}

// --- Favourites ---

void ProjectInspectorManager::OnToggleFavorites() {
    const ProjectInspector *const inspector = CurrentProjectInspector();
    std::vector<std::string> guids;
    for (const auto &node : inspector ? inspector->SelectedNodes() : std::vector<ProjectInspector::Node>()) {
        if (const std::string guid = node->ObjectGUID(); !guid.empty() && !node->IsSpecialFolder())
            guids.push_back(guid);
    }
    // The first asset that passed the filter decides, not the first selected node: if a special
    // folder is selected before a favourite, the favourite counts and the whole list is removed.
    if (!guids.empty())
        ModifyFavorites(guids, !FavoritesCacheManager::Instance().IsFavorite(guids.front()));
}

void ProjectInspectorManager::ModifyFavorites(const std::vector<std::string> &guidList, bool isAdd) {
    FavoritesCacheManager &favorites = FavoritesCacheManager::Instance();
    // When the cache reports false, the icon and the trees stay as they are.
    if (guidList.empty() || !(isAdd ? favorites.AddFavorites(guidList) : favorites.RemoveFavorites(guidList)))
        return;
    UpdateFavoritesIcon(guidList.front());
    DisableHierarchyReload();
    for (const Ref<ProjectInspector> &inspector : projectInspectorInstances)
        inspector->ReloadFavorites();
    EnableHierarchyReload(false);
}

void ProjectInspectorManager::OnChangedSelection(const TreeNode *node) {
    // Losing the selection leaves the icon unchanged, whereas UpdateFavoritesIcon would look up an
    // empty GUID for a null node.
    if (node)
        UpdateFavoritesIcon(node);
}
void ProjectInspectorManager::UpdateFavoritesIcon(const TreeNode *node) {
    UpdateFavoritesIcon(node ? node->ObjectGUID() : "");
}
// The button has to contain at least one image, since the last element of the list is taken
// without a check.
void ProjectInspectorManager::UpdateFavoritesIcon(const std::string &assetGuid) {
    const bool isFavorite = FavoritesCacheManager::Instance().IsFavorite(assetGuid);
    // The first image is the button's background, and the last one its icon.
    if (Image *const icon = favoritesToggleButton->GetComponentsInChildren<Image>(true).back())
        icon->SetSprite((isFavorite ? favoritesOnSprite : favoritesOffSprite).Get());
}

void ProjectInspectorManager::Describe(TypeDescription<ProjectInspectorManager> type) {
    using Self = ProjectInspectorManager;
    // The listed fields are those this code reads but doesn't assign, such as the template and the
    // sprites. State that arises while running, such as the registered inspectors and the tab
    // counter, is left out.
    type.Base<Component>()
        .Fields<&Self::projectInspectorTabs, &Self::tabContainer, &Self::tabTemplate, &Self::maxTabs,
                &Self::favoritesToggleButton, &Self::favoritesOnSprite, &Self::favoritesOffSprite,
                &Self::releaseNotes>()
        .Methods<&Self::OnAddTab, &Self::OnDeleteTab, &Self::OnToggleFavorites, &Self::OnForceSaveAssets>();
}
DESCRIBED_TYPE(ProjectInspectorManager, "LevelEditor.ProjectInspectorManager")

}
