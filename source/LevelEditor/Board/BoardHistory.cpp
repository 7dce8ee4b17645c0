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
    // Blocks may have come before their list. They count by what it begins with, also those of former boards.
    for (size_t i = 0; i < lists.size(); i++) {
        for (auto &[state, place] : placesBeside) {
            if (!before[i].list && place.lists[i] == NumberedLists::Order())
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
    if (!inFile)
        return false;
    const NumberedLists::Orders saved = PlaceOf(*inFile).lists;
    const auto list = std::ranges::find(lists, &part, [](const auto &each) { return each.list.Get(); });
    if (list == lists.end())
        return entries.Renumber(*CopyOf(part), lists, saved);
    // Those of the other lists don't matter.
    NumberedLists::Orders before = lists;
    before[size_t(list - lists.begin())] = saved[size_t(list - lists.begin())];
    return MeansOtherThan(before);
}

bool BoardHistory::ListsOthers() const {
    if (!inFile)
        return false;
    NumberedLists::Orders saved = PlaceOf(*inFile).lists;
    for (size_t i = 0; i < lists.size(); i++) {
        if (lists[i].list && lists[i].list == saved[i].list)
            saved[i] = lists[i];
    }
    return MeansOtherThan(saved);
}

bool BoardHistory::MeansOtherThan(const NumberedLists::Orders &saved) const {
    if (saved == lists || !inFile->boardDefinition)
        return false;
    return entries.Renumber(*BoardDrawing(*inFile).CreateBoardModel(), saved, lists) ||
           std::ranges::any_of(NumberedLists::PartsBeside(*inspector.BoardState()), [&](const Ref<DataAsset> &part) {
               return entries.Renumber(*CopyOf(*part), lists, saved);
           });
}

std::string BoardHistory::SavePart(DataAsset &part) const {
    const NumberedLists::Orders saved = inFile ? PlaceOf(*inFile).lists : lists;
    entries.Renumber(part, lists, saved);
    const std::string problem = inspector.FileOfAsset()->SavePart(part).problem;
    entries.Renumber(part, saved, lists);
    return problem;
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
