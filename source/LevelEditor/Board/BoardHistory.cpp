#include "LevelEditor/Board/BoardHistory.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"

#include <algorithm>

namespace LevelEditor {

// --- States ---

void BoardHistory::Note(const Object &state) {
    const AbstractInspectorController *const fields = inspector.OtherData().LevelInspector();
    placesBeside[&state] = {fields ? fields->HistoryPlace() : 0, cellShift, lists};
    // A history begins with what the file has.
    if (inspector.HistoryPlace() < 0)
        inFile = dynamic_cast<const MatchGame::BoardStateDefinition *>(&state);
}

BoardHistory::Place BoardHistory::PlaceOf(const Object &state) const {
    const auto known = placesBeside.find(&state);
    return known == placesBeside.end() ? Place() : known->second;
}

void BoardHistory::RestoreLevelFields(const Object &state) const {
    AbstractInspectorController *const fields = inspector.OtherData().LevelInspector();
    const int32_t place = PlaceOf(state).ofLevel;
    if (fields && fields->HistoryPlace() != place)
        fields->GoTo(place);
}

void BoardHistory::RestoreConfigs(const MatchGame::BoardStateDefinition &state) {
    ShiftNamedCells(PlaceOf(state).cellShift - cellShift);
    MatchGame::BoardStateDefinition &board = *inspector.BoardState();
    if (board.definitions == state.definitions)
        return;
    RestoreAddedConfigs(state);
    board.definitions = state.definitions;
    // Whatever else was added to the file or deleted can't be undone.
    BoardDefinitions::ListOwn(board);
    inspector.OnDefinitionsChanged();
    inspector.UpdateEmbeddedConfigTabs();
}

bool BoardHistory::Save(const std::function<bool()> &write) {
    const bool hadOtherParts = std::exchange(hasOtherParts, false);
    const bool hasMovedSpawners = std::ranges::any_of(lists, [&](const NumberedLists::Order &order) {
        return dynamic_cast<const MatchGame::FactoriesConfigDefinition *>(order.list.Get()) &&
               IsTiedToBoard(*order.list);
    });
    const bool isSaved = write();
    hasOtherParts = hadOtherParts && !isSaved;
    if (isSaved) {
        if (hasMovedSpawners)
            inspector.editorConfig->ShowNotifyAutohide("Re-linked referenced spawner id's.", 5);
        cellShift = {};
        entries.ForgetGone();
        placesBeside = {{inspector.CurrentAssetState().get(), {.lists = lists}}};
    }
    return isSaved;
}

// --- Cells ---

void BoardHistory::ShiftNamedCells(const Vector2Int &delta) {
    cellShift += delta;
    const EditedFile *const file = inspector.FileOfAsset();
    for (const Ref<DataAsset> &definition : inspector.BoardState()->definitions) {
        auto *const links = dynamic_cast<MatchGame::ConveyorBeltConfigDefinition *>(definition.Get());
        if (!links)
            continue;
        // Others of its kind don't count here, and what many levels share isn't this board's.
        if (delta != Vector2Int::Zero && file && AssetStore::Current().EditedWith(*links) == file) {
            links->Shift(delta);
            if (auto *const shown = inspector.GetComponentInChildren<ConveyorBeltConfigInspectorController>(true))
                shown->OnShifted(delta);
        }
        return;
    }
}

// --- Lists ---

void BoardHistory::FollowLists() {
    const NumberedLists::Orders before = std::exchange(lists, entries.Find(inspector.BoardState()->definitions));
    if (before == lists)
        return;
    // Another list begins with what the former one had, also for former boards.
    for (size_t i = 0; i < lists.size(); i++) {
        for (auto &[state, place] : placesBeside) {
            if (before[i].list != lists[i].list && place.lists[i].list == before[i].list)
                place.lists[i] = lists[i];
        }
    }
    for (MatchGame::BlockData *const block : inspector.XRay().HeldBlocks())
        entries.Renumber(*block, before, lists);
    entries.Renumber(*inspector.Palette().Brush().selectedBlockData, before, lists);
    entries.RenumberBeside(*inspector.BoardState(), before, lists);
    Renumber(before);
}

void BoardHistory::Renumber(const NumberedLists::Orders &before) {
    if (!inspector.HasBoard() || !entries.Renumber(inspector.Editor().Board(), before, lists))
        return;
    inspector.BoardState()->boardModel = inspector.Editor().Store();
    inspector.ShowEditedBoard();
    inspector.XRay().Refresh();
}

bool BoardHistory::IsTiedToBoard(const DataAsset &part) const {
    if (cellShift != Vector2Int::Zero && dynamic_cast<const MatchGame::ConveyorBeltConfigDefinition *>(&part))
        return true;
    if (!inFile || !inFile->boardDefinition)
        return false;
    NumberedLists::Orders saved = PlaceOf(*inFile).lists;
    const auto isOther = [&](const Ref<DataAsset> &each) { return entries.Renumber(*CopyOf(*each), lists, saved); };
    const auto list = std::ranges::find(lists, &part, [](const auto &each) { return each.list.Get(); });
    if (list == lists.end())
        return isOther(const_cast<DataAsset *>(&part));
    // Those of the other lists don't matter.
    const size_t kind = size_t(list - lists.begin());
    const NumberedLists::Order before = saved[kind];
    saved = lists;
    saved[kind] = before;
    return entries.Renumber(*BoardDrawing(*inFile).CreateBoardModel(), saved, lists) ||
           std::ranges::any_of(NumberedLists::PartsBeside(*inspector.BoardState()), isOther);
}

// --- Configurations ---

void BoardHistory::AddWithLastChange(const DataAsset &config) {
    if (const EditedFile *const file = inspector.FileOfAsset())
        addedWithBlocks.emplace_back(const_cast<DataAsset *>(&config), file->ContentOf(config));
}

void BoardHistory::OnConfigsChanged(bool areInFile) {
    hasOtherParts = !areInFile;
    if (areInFile)
        addedWithBlocks.clear();
}

// What somebody has set there since is his, and stays.
void BoardHistory::RestoreAddedConfigs(const MatchGame::BoardStateDefinition &state) const {
    EditedFile *const file = inspector.FileOfAsset();
    for (const auto &[config, asItCame] : addedWithBlocks) {
        if (!file || !config)
            continue;
        if (std::ranges::count(state.definitions, config))
            file->PutBack(*config);
        else if (file->ContentOf(*config) == asItCame)
            file->Withdraw(*config);
    }
}

}
