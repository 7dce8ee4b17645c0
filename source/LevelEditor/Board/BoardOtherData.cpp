#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Text/Label.h"

// What belongs to the whole level, and isn't one of its own fields.
namespace LevelEditor {

void BoardInspectorController::SetOtherDataListViewDataSource() {
    const MatchGame::BoardStateDefinition *const state = BoardState();
    if (!otherDataSettings.otherDataListView)
        return;
    BoardEditingUtil::Fields fields;
    if (state) {
        availableSpawners = BoardEditingUtil::AddSpawnerGenericDataField<BoardEditingUtil::SpawnersByName>(
            assetToEdit.Get(), fields, state->colorFactory ? state->colorFactory->Name() : "",
            {.label = std::string(FIELD_SPAWNER_FACTORY),
             .tooltipSection = "TileDataField",
             .dialogParent = GetTransform(),
             .parentInspector = this,
             .prefix = BoardEditingUtil::GetBoardPrefix(state),
             .shared = &boardInspectorConfig->sharedColorFactories});
    }
    otherDataSettings.otherDataListView->SetDataSource(std::make_shared<ListViewGenericData::Items>(std::move(fields)));
}

void BoardInspectorController::OnOtherDataChanged() {
    MatchGame::BoardStateDefinition *const state = BoardState();
    if (!state)
        return;
    for (const auto &field : *otherDataSettings.otherDataListView->DataSource()) {
        const auto *const name = dynamic_cast<const Norvex::GenericDataField<std::string> *>(field.get());
        if (!name || name->Label() != FIELD_SPAWNER_FACTORY)
            continue;
        const auto chosen = availableSpawners.find(name->Value);
        if (chosen != availableSpawners.end())
            state->colorFactory = chosen->second;
        // One that isn't offered stays.
        else if (name->Value == PexlarUtils::NULL_COMBO_SELECTION)
            state->colorFactory = nullptr;
    }
    SetDirty();
    // Its mechanics know the former colours.
    LoadBoard();
}

void BoardInspectorController::RefreshRuntimeColorPanel(const MatchGame::BoardStateDefinition &state) {
    if (otherDataSettings.colorRatioInfoText)
        otherDataSettings.colorRatioInfoText->SetText(state.runtimeColorInfo.ToString());
    if (otherDataSettings.rcwEnabledToggle)
        otherDataSettings.rcwEnabledToggle->SetOnWithoutNotify(state.runtimeColorInfo.enabled);
}

void BoardInspectorController::OnRCWEnableToggle(bool active) {
    MatchGame::BoardStateDefinition *const state = BoardState();
    if (!state)
        return;
    state->runtimeColorInfo.enabled = active;
    RefreshRuntimeColorPanel(*state);
    SetDirty();
}

}
