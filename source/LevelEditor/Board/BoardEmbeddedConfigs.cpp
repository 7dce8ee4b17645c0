/*
 * Gives each type of configuration that a board can embed its own tab, and keeps these tabs in
 * step with the edited board. UpdateEmbeddedConfigTabs gets the types from FindEmbeddedConfigs,
 * makes as many tabs, and binds the ConfigInspectorManager in each tab's content to one type.
 * Binding also attaches the handlers through which an inspector that opens or closes, or a
 * configuration that is added or deleted, leads to a redrawn board. As the tabs are sorted again
 * when configurations come and go, a bound tab is found by its manager's asset type, not by its
 * position.
 */
#include "LevelEditor/Board/BoardEmbeddedConfigs.h"

#include "Foundation/AddOnce.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Board/Mechanics/ConfigInspectorManager.h"
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include <algorithm>

namespace LevelEditor {

using Tab = Norvex::DesktopTabs::Tab;

// Neither pointer is checked, so the tab's content must still exist and have a
// ConfigInspectorManager.
static ConfigInspectorManager &ManagerOf(const Tab &tab) {
    return *tab->tabObject->GetComponent<ConfigInspectorManager>();
}

// --- The tabs ---

std::vector<BoardEmbeddedConfigs::EmbeddedConfigInfo> BoardEmbeddedConfigs::FindEmbeddedConfigs() const {
    // Types without a configuration are collected apart and appended, so the list begins with
    // those that the board has. New tabs are bound in this order and need no sorting.
    std::vector<EmbeddedConfigInfo> found, missing;
    const DataAsset *const asset = inspector->assetToEdit.Get();
    for (const AssetTypeInfo *const type :
         editorConfig->MainConfig()->GetInspectableAssets(AssetEditCapability::Embeddable_Board, true)) {
        if (!dynamic_cast<const MatchGame::ConfigDefinition *>(type->DefaultTemplate()))
            continue;
        // The board's prefix is used only for types of which more than one may be created.
        const std::string prefix = type->maxToCreate == 1 ? "" : BoardEditingUtil::GetBoardPrefix(asset);
        const auto configs = PexlarUtils::GetSubAssetMap(*type->AssetType(), asset, prefix);
        // If several configurations match, the tab gets the first one in the map's order. A type
        // without a match still gets an entry, with a null configuration, so that it has a tab,
        // too.
        if (configs.empty())
            missing.push_back({type, nullptr});
        else
            found.push_back({type, configs.begin()->second});
    }
    found.insert(found.end(), missing.begin(), missing.end());
    return found;
}

// Returns as many tabs as are needed. New tabs are copies of the first one.
std::vector<Tab> BoardEmbeddedConfigs::CreateConfigTabs(size_t count) {
    // This is a copy, so the strip keeps its former list until the caller passes the result to
    // SetTabObjects.
    std::vector<Tab> tabs = embeddedConfigsTabs->TabObjects();
    // Surplus tabs go from the back, so the first one stays as the model for copies. With 3 tabs
    // and a count of 5, two copies are added; with a count of 2, the third tab is destroyed. The
    // count must be at least 1, which the caller ensures by returning early when there are no
    // configurations.
    while (tabs.size() > count) {
        Destroy(tabs.back()->tabObject.Get());
        tabs.pop_back();
    }
    while (tabs.size() < count) {
        SceneObject *const model = tabs.front()->tabObject.Get();
        Tab tab = std::make_shared<Norvex::DesktopTab>();
        tab->tabObject = Instantiate(model, model->GetTransform()->Parent());
        tabs.push_back(std::move(tab));
    }
    return tabs;
}

void BoardEmbeddedConfigs::UpdateEmbeddedConfigTabs() {
    // The check below looks at the strip's parent, not at the strip, because this method
    // deactivates the strip itself when there is nothing to show. Otherwise a hidden strip could
    // never come back.
    Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    // The tabs are made when the page is first seen.
    if (!strip || !inspector->assetToEdit || !strip->GetTransform()->Parent()->Host()->IsActiveInHierarchy())
        return;
    const std::vector<EmbeddedConfigInfo> configs =
        inspector->HasBoard() ? FindEmbeddedConfigs() : std::vector<EmbeddedConfigInfo>();
    const std::vector<Tab> &before = strip->TabObjects();
    strip->Host()->SetActive(!configs.empty());
    // The tabs' contents lie under a parent of their own, which has to be shown and hidden along
    // with the strip.
    before.front()->tabObject->GetTransform()->Parent()->Host()->SetActive(!configs.empty());
    if (configs.empty())
        return;
    // Tabs can be used again only if their number fits and each manager already knows its type. On
    // the first visit that isn't so, and the tabs are made and bound by position.
    const bool areBound = before.size() == configs.size() &&
                          std::ranges::all_of(before, [](const Tab &tab) { return ManagerOf(tab).AssetType(); });
    if (areBound) {
        for (const EmbeddedConfigInfo &config : configs) {
            // Sorting may have moved the tabs since they were bound, so position i of the list
            // needn't belong to tab i.
            const auto same = std::ranges::find_if(before, [&](const Tab &tab) {
                return ManagerOf(tab).AssetType()->assetType == config.assetTypeInfo->assetType;
            });
            if (same != before.end())
                BindConfigTab(*same, config);
        }
        return RefreshConfigTabOrder();
    }
    const std::vector<Tab> tabs = CreateConfigTabs(configs.size());
    for (size_t i = 0; i < tabs.size(); i++)
        BindConfigTab(tabs[i], configs[i]);
    strip->SetTabObjects(tabs);
}

void BoardEmbeddedConfigs::BindConfigTab(const Tab &tab, const EmbeddedConfigInfo &info) {
    ConfigInspectorManager &manager = ManagerOf(tab);
    // An existing tab is bound again at each update, so the handlers are added with AddOnce. They
    // are attached before Activate, so that they don't miss an inspector that it opens.
    AddOnce(manager.OnConfigInspectorActivate, {this, &BoardEmbeddedConfigs::OnConfigActivated});
    AddOnce(manager.OnConfigInspectorDeactivate, {this, &BoardEmbeddedConfigs::OnConfigClosed});
    AddOnce(manager.OnConfigAddedDeleted, {this, &BoardEmbeddedConfigs::OnConfigAddedDeleted});
    manager.Initialize(*embeddedConfigsTabs, tab, *inspector->assetToEdit);
    // An inspector is only set up while it is visible, so the tab's content is active during this call.
    SceneObject &content = *tab->tabObject;
    // Remembers the content's own flag, so that only the selected tab's content stays visible
    // after the set-up.
    const bool isSelected = content.IsActiveSelf();
    content.SetActive(true);
    manager.Activate(info.configObj.Get(), info.assetTypeInfo, false);
    content.SetActive(isSelected);
}

void BoardEmbeddedConfigs::CloseConfigInspectors() {
    const Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    // The conditional expression yields a copy of the list, so the loop doesn't depend on the
    // strip's list while inspectors close.
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>())
        ManagerOf(tab).CloseInspector();
}

void BoardEmbeddedConfigs::RefreshConfigTabOrder() {
    Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    if (!strip)
        return;
    std::vector<Tab> tabs = strip->TabObjects();
    // The partition is stable, so tabs keep their order within both groups: if only B and D of A,
    // B, C, D have an inspector, the result is B, D, A, C.
    std::ranges::stable_partition(tabs, [](const Tab &tab) { return ManagerOf(tab).HasActiveInspector(); });
    strip->SetTabObjects(std::move(tabs));
}

void BoardEmbeddedConfigs::RefreshConfigTabs() {
    const Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>())
        ManagerOf(tab).Refresh();
}

bool BoardEmbeddedConfigs::InEmbeddedConfigWorkflow() const {
    const Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    return strip &&
           std::ranges::any_of(strip->TabObjects(), [](const Tab &tab) { return ManagerOf(tab).InWorkflow(); });
}

// Returns null both for a type without a tab and for a tab without an active inspector. Types are
// compared by their assetType, not by the address of the AssetTypeInfo.
AbstractInspectorController *BoardEmbeddedConfigs::ConfigInspectorFor(const AssetTypeInfo &type) const {
    const Norvex::DesktopTabs *const strip = embeddedConfigsTabs.Get();
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>()) {
        const ConfigInspectorManager &manager = ManagerOf(tab);
        if (manager.AssetType() && manager.AssetType()->assetType == type.assetType)
            return manager.HasActiveInspector() ? manager.InspectorController() : nullptr;
    }
    return nullptr;
}

// --- Events of the configurations' inspectors ---

void BoardEmbeddedConfigs::OnConfigActivated(AbstractInspectorController *config) {
    // The inspector may be null. Then there is nothing to register, but the board is still redrawn
    // below.
    if (config) {
        inspector->RegisterSubAssetInspector(config);
        AddOnce(config->OnAssetSaved, {this, &BoardEmbeddedConfigs::OnConfigSaved});
        AddOnce(config->OnWorkflowComplete, {this, &BoardEmbeddedConfigs::OnConfigClosed});
        if (auto *const belts = dynamic_cast<ConveyorBeltConfigInspectorController *>(config))
            belts->SetBoardData(&inspector->Viewer(), inspector->BoardState());
    }
    OnConfigClosed();
}

// Shows the board as usual again, whatever an inspector has shown on it.
void BoardEmbeddedConfigs::OnConfigClosed() {
    const MatchGame::BoardController *const edited = inspector->editorBoardController();
    if (!edited)
        return;
    BoardOverlayManager &overlays = *inspector->Viewer().BoardOverlayMgr();
    overlays.Redraw(edited->Board(), inspector->GetOverlayRedrawFlags());
    inspector->Overlays().Redraw();
    if (const std::optional<Vector2Int> &seen = inspector->XRay().Position())
        overlays.SelectBlock(*seen, false);
    else
        overlays.DisableAllSelectors();
    // The x-ray may still have a position while another tool is chosen, so this comes after
    // SelectBlock and has the last word.
    if (inspector->SelectMode() != ESelectMode::XRay)
        overlays.SetSelectorActive(false);
}

void BoardEmbeddedConfigs::OnConfigAddedDeleted() {
    if (!inspector->HasBoard())
        return;
    MatchGame::BoardStateDefinition &state = *inspector->BoardState();
    // The definitions must be listed first, as OnDefinitionsChanged builds a new editor from them
    // and, except during a stroke, stores the board again with letters that depend on them.
    BoardDefinitions::ListOwn(state);
    inspector->OnDefinitionsChanged();
    // Undo doesn't take back this change, so it gets no step of its own.
    inspector->ExtendLastChange();
    inspector->NoteLastingChange();
    inspector->Viewer().SyncBoardViewWithModel(inspector->GetOverlayRedrawFlags());
    inspector->TellAddedDeletedConfig();
    constexpr float untilItIsShown = 0.01f;
    // The order depends on which managers have an active inspector, so the sorting waits a moment
    // instead of running within the event.
    inspector->StartRoutine(
        inspector->WaitAndExecute(untilItIsShown, {this, &BoardEmbeddedConfigs::RefreshConfigTabOrder}));
}

void BoardEmbeddedConfigs::Describe(TypeDescription<BoardEmbeddedConfigs> type) {
    type.Base<Component>().Fields<&BoardEmbeddedConfigs::embeddedConfigsTabs>();
}
DESCRIBED_TYPE(BoardEmbeddedConfigs, "LevelEditor.BoardEmbeddedConfigs")

}
