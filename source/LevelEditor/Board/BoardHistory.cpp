#include "LevelEditor/Board/BoardHistory.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Board/Mechanics/ConveyorBeltConfigInspectorController.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"

#include <algorithm>

namespace LevelEditor {

// --- Undo states ---

void BoardHistory::Note(const Object &state) {
    const AbstractInspectorController *const fields = inspector.OtherData().LevelInspector();
    placesBeside[&state] = {fields ? fields->HistoryPlace() : 0, cellShift};
}

BoardHistory::Place BoardHistory::PlaceOf(const Object &state) const {
    const auto known = placesBeside.find(&state);
    return known == placesBeside.end() ? Place() : known->second;
}

void BoardHistory::RestoreLevelFields(const Object &state) const {
    AbstractInspectorController *const fields = inspector.OtherData().LevelInspector();
    const int32_t place = PlaceOf(state).ofLevel;
    if (fields && fields->HistoryPlace() != place && size_t(place) < fields->States().size())
        fields->GoTo(place);
}

void BoardHistory::RestoreConfigs(const MatchGame::BoardStateDefinition &state) {
    ShiftNamedCells(PlaceOf(state).cellShift - cellShift);
    MatchGame::BoardStateDefinition &board = *inspector.BoardState();
    if (board.definitions == state.definitions)
        return;
    RestoreAddedConfigs(state);
    board.definitions = state.definitions;
    // Undo doesn't affect configurations that the user has added or deleted, so the restored list is adapted to the
    // board's file.
    BoardDefinitions::ListOwn(board);
    inspector.OnDefinitionsChanged();
    inspector.UpdateEmbeddedConfigTabs();
}

void BoardHistory::BeginAnew() {
    cellShift = {};
    placesBeside = {{inspector.CurrentAssetState().get(), {}}};
    addedWithBlocks.clear();
}

// --- Shifted cells ---

void BoardHistory::ShiftNamedCells(const Vector2Int &delta) {
    cellShift += delta;
    const EditedFile *const file = inspector.FileOfAsset();
    for (const Ref<DataAsset> &definition : inspector.BoardState()->definitions) {
        auto *const links = dynamic_cast<MatchGame::ConveyorBeltConfigDefinition *>(definition.Get());
        if (!links)
            continue;
        // Only the first configuration with links is in use. If it belongs to another file, it isn't changed, as
        // several levels may share it.
        if (delta != Vector2Int::Zero && file && AssetStore::Current().EditedWith(*links) == file) {
            links->Shift(delta);
            if (auto *const shown = inspector.GetComponentInChildren<ConveyorBeltConfigInspectorController>(true))
                shown->OnShifted(delta);
        }
        return;
    }
}

// --- Added configurations ---

void BoardHistory::AddWithLastChange(const DataAsset &config) {
    if (const EditedFile *const file = inspector.FileOfAsset())
        addedWithBlocks.emplace_back(const_cast<DataAsset *>(&config), file->ContentOf(config));
}

// Goes through the configurations that came with placed blocks: puts back those that the state lists, and removes the
// others unless they have been changed since.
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
