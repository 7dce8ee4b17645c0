#include "LevelEditor/Board/BoardInspectorController.h"

#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Board/Mechanics/ConfigInspectorManager.h"
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"
#include "LevelEditor/Board/Mechanics/FactoriesConfigInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"

#include <algorithm>

// The tabs for what configures the mechanics of the edited board.
namespace LevelEditor {

using Tab = Norvex::DesktopTabs::Tab;

static ConfigInspectorManager &ManagerOf(const Tab &tab) {
    return *tab->tabObject->GetComponent<ConfigInspectorManager>();
}

// A signal has each of these once, however often a tab is bound.
template <typename SignalType, typename Handler>
static void Follow(SignalType &signal, const Handler &handler) {
    signal.Remove(handler);
    signal.Add(handler);
}

// --- The tabs ---

std::vector<BoardInspectorController::EmbeddedConfigInfo> BoardInspectorController::FindEmbeddedConfigs() const {
    std::vector<EmbeddedConfigInfo> found, missing;
    const DataAsset *const asset = assetToEdit.Get();
    for (const AssetTypeInfo *const type :
         editorConfig->MainConfig()->GetInspectableAssets(AssetEditCapability::Embeddable_Board, true)) {
        if (!dynamic_cast<const MatchGame::ConfigDefinition *>(type->DefaultTemplate()))
            continue;
        const std::string prefix = type->maxToCreate == 1 ? "" : BoardEditingUtil::GetBoardPrefix(asset);
        const auto configs = PexlarUtils::GetSubAssetMap(*type->AssetType(), asset, prefix);
        if (configs.empty())
            missing.push_back({type, nullptr});
        else
            found.push_back({type, configs.begin()->second});
    }
    found.insert(found.end(), missing.begin(), missing.end());
    return found;
}

// The first one is the model for all others.
std::vector<Tab> BoardInspectorController::CreateConfigTabs(size_t count) {
    std::vector<Tab> tabs = otherDataSettings.embeddedConfigsTabs->TabObjects();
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

void BoardInspectorController::UpdateEmbeddedConfigTabs() {
    Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    // They are made when they are to be seen for the first time.
    if (!strip || !assetToEdit || !strip->GetTransform()->Parent()->Host()->IsActiveInHierarchy())
        return;
    // They belong to a board.
    const std::vector<EmbeddedConfigInfo> configs = editor ? FindEmbeddedConfigs() : std::vector<EmbeddedConfigInfo>();
    const std::vector<Tab> &before = strip->TabObjects();
    strip->Host()->SetActive(!configs.empty());
    before.front()->tabObject->GetTransform()->Parent()->Host()->SetActive(!configs.empty());
    if (configs.empty())
        return;
    const bool areBound = before.size() == configs.size() &&
                          std::ranges::all_of(before, [](const Tab &tab) { return ManagerOf(tab).AssetType(); });
    if (areBound) {
        for (const EmbeddedConfigInfo &config : configs) {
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

void BoardInspectorController::BindConfigTab(const Tab &tab, const EmbeddedConfigInfo &info) {
    using Self = BoardInspectorController;
    ConfigInspectorManager &manager = ManagerOf(tab);
    Follow(manager.OnConfigInspectorActivate, Delegate(this, &Self::OnConfigActivated));
    Follow(manager.OnConfigInspectorDeactivate, Delegate(this, &Self::OnConfigClosed));
    Follow(manager.OnConfigAddedDeleted, Delegate(this, &Self::OnConfigAddedDeleted));
    manager.Initialize(*otherDataSettings.embeddedConfigsTabs, tab, *assetToEdit);
    // Inspectors begin only where they can be seen.
    SceneObject &content = *tab->tabObject;
    const bool isSelected = content.IsActiveSelf();
    content.SetActive(true);
    manager.Activate(info.configObj.Get(), info.assetTypeInfo, false);
    content.SetActive(isSelected);
}

void BoardInspectorController::CloseConfigInspectors() {
    const Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>())
        ManagerOf(tab).CloseInspector();
}

void BoardInspectorController::RefreshConfigTabOrder() {
    Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    if (!strip)
        return;
    std::vector<Tab> tabs = strip->TabObjects();
    std::ranges::stable_partition(tabs, [](const Tab &tab) { return ManagerOf(tab).HasActiveInspector(); });
    strip->SetTabObjects(std::move(tabs));
}

void BoardInspectorController::RefreshConfigTabs() {
    const Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>())
        ManagerOf(tab).Refresh();
}

bool BoardInspectorController::InEmbeddedConfigWorkflow() const {
    const Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    return strip &&
           std::ranges::any_of(strip->TabObjects(), [](const Tab &tab) { return ManagerOf(tab).InWorkflow(); });
}

AbstractInspectorController *BoardInspectorController::ConfigInspectorFor(const AssetTypeInfo &type) const {
    const Norvex::DesktopTabs *const strip = otherDataSettings.embeddedConfigsTabs.Get();
    for (const Tab &tab : strip ? strip->TabObjects() : std::vector<Tab>()) {
        const ConfigInspectorManager &manager = ManagerOf(tab);
        if (manager.AssetType() && manager.AssetType()->assetType == type.assetType)
            return manager.HasActiveInspector() ? manager.InspectorController() : nullptr;
    }
    return nullptr;
}

// --- What their inspectors do ---

void BoardInspectorController::OnConfigActivated(AbstractInspectorController *inspector) {
    if (inspector) {
        RegisterSubAssetInspector(inspector);
        Follow(inspector->OnAssetSaved, Delegate(this, &BoardInspectorController::OnConfigSaved));
        Follow(inspector->OnWorkflowComplete, Delegate(this, &BoardInspectorController::OnConfigClosed));
        if (auto *const belts = dynamic_cast<ConveyorBeltConfigInspectorController *>(inspector))
            belts->SetBoardData(boardViewer.Get(), BoardState());
    }
    OnConfigClosed();
}

void BoardInspectorController::OnConfigSaved(AbstractInspectorController &inspector) {
    OnConfigClosed();
    // Links that were shifted fit only the board that was.
    if (!isSaving && cellShift != Vector2Int::Zero &&
        dynamic_cast<const ConveyorBeltConfigInspectorController *>(&inspector))
        OnSave();
    if (const auto *const factories = dynamic_cast<const FactoriesConfigInspectorController *>(&inspector))
        StartRoutine(WaitAndExecute(0, {this, [this, before = factories->preSaveFactories(),
                                               after = factories->postSaveFactories()] { Relink(before, after); }}));
}

void BoardInspectorController::Relink(const std::vector<std::string> &before, const std::vector<std::string> &after) {
    if (!boardController || !FactoriesConfigInspectorController::RelinkBlocks(boardController->Board(), before, after))
        return;
    editorConfig->ShowNotifyAutohide("Re-linked referenced spawner id's. Please verify and save.", 5);
    ApplyEdit();
}

void BoardInspectorController::ShiftNamedCells(const Vector2Int &delta) {
    cellShift += delta;
    const EditedFile *const file = FileOfAsset();
    for (const Ref<DataAsset> &definition : BoardState()->definitions) {
        auto *const links = dynamic_cast<MatchGame::ConveyorBeltConfigDefinition *>(definition.Get());
        if (!links)
            continue;
        // Others of its kind don't count here, and what many levels share isn't this board's.
        if (delta != Vector2Int::Zero && file && AssetStore::Current().EditedWith(*links) == file) {
            links->Shift(delta);
            if (auto *const inspector = GetComponentInChildren<ConveyorBeltConfigInspectorController>(true))
                inspector->OnShifted(delta);
        }
        return;
    }
}

// Whatever an inspector has shown on the board, the board is seen as before.
void BoardInspectorController::OnConfigClosed() {
    if (!boardController)
        return;
    BoardOverlayManager &overlays = *boardViewer->BoardOverlayMgr();
    overlays.Redraw(boardController->Board(), GetOverlayRedrawFlags());
    RedrawOverlays();
    if (xRayCellInfo.gridPos)
        overlays.SelectBlock(*xRayCellInfo.gridPos, false);
    else
        overlays.DisableAllSelectors();
    if (curSelectMode != ESelectMode::XRay)
        overlays.SetSelectorActive(false);
}

void BoardInspectorController::OnConfigAddedDeleted() {
    if (!editor)
        return;
    MatchGame::BoardStateDefinition &state = *BoardState();
    BoardDefinitions::ListOwn(state);
    OnDefinitionsChanged();
    // The file has it at once, but nothing of what else was changed. So it can't be undone, and is no step of its own.
    const std::string problem = FileOfAsset()->SaveList(state, "definitions");
    hasOtherParts = !problem.empty();
    if (problem.empty())
        addedWithBlocks.clear();
    else
        editorConfig->ShowNotifyAutohide(problem, 8, Norvex::NotifySequence::None, Norvex::InfoType::Error);
    ExtendLastChange();
    SetSaveUndoEnabled(true);
    boardViewer->SyncBoardViewWithModel(GetOverlayRedrawFlags());
    OnAddedDeletedConfig.Raise(*this);
    constexpr float untilItIsShown = 0.01f;
    StartRoutine(WaitAndExecute(untilItIsShown, {this, &BoardInspectorController::RefreshConfigTabOrder}));
}

void BoardInspectorController::OnDefinitionsChanged() {
    if (!editor)
        return;
    MatchGame::BoardStateDefinition &state = *BoardState();
    const MatchGame::StoredBoard now = std::exchange(state.boardModel, editor->Original());
    editor.emplace(boardController->Board(), state, *boardInspectorConfig, boardServices.get());
    // What has just been placed may have a letter now. The end of a stroke takes all of it over.
    state.boardModel = objPickerCellInfo.dragState == BoardDragState::Dragging ? now : editor->Store();
    // A family can be made of a level that has variants.
    toolBar->ShowPlayButtons(curSelectMode == ESelectMode::Play);
}

void BoardInspectorController::AddWithLastChange(const DataAsset &config) {
    if (const EditedFile *const file = FileOfAsset())
        addedWithBlocks.emplace_back(const_cast<DataAsset *>(&config), file->ContentOf(config));
}

// What somebody has set there since is his, and stays.
void BoardInspectorController::RestoreAddedConfigs(const MatchGame::BoardStateDefinition &former) {
    EditedFile *const file = FileOfAsset();
    for (const auto &[config, asItCame] : addedWithBlocks) {
        if (!file || !config)
            continue;
        if (std::ranges::count(former.definitions, config))
            file->PutBack(*config);
        else if (file->ContentOf(*config) == asItCame)
            file->Withdraw(*config);
    }
}

void BoardInspectorController::RestoreDefinitions(const MatchGame::BoardStateDefinition &former) {
    MatchGame::BoardStateDefinition &state = *BoardState();
    if (state.definitions == former.definitions)
        return;
    RestoreAddedConfigs(former);
    state.definitions = former.definitions;
    // Whatever else was added to the file or deleted can't be undone.
    BoardDefinitions::ListOwn(state);
    OnDefinitionsChanged();
    UpdateEmbeddedConfigTabs();
}

void BoardInspectorController::OtherTabSettings::Describe(TypeDescription<OtherTabSettings> type) {
    using Self = OtherTabSettings;
    type.Fields<&Self::otherDataListView, &Self::embeddedConfigsTabs, &Self::bmfListView, &Self::spawnerReferencersText,
                &Self::colorRatioInfoText, &Self::colorPrioritiesText, &Self::rcwEnabledToggle>();
}

}
