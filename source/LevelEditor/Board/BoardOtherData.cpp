/*
 * Shows and edits the data of a board level that doesn't belong to a single cell: the colour
 * factory, the runtime colour switch and the level's remaining fields. Begin fills the list and
 * embeds a second inspector for the other fields. Edits of the first two are written to the
 * inspector's current board state, which may be null, and then mark the level as changed. A change
 * in the list also loads the board again.
 */
#include "LevelEditor/Board/BoardOtherData.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Workbench/SceneTree.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include "Engine/UI/Desktop/GenericDataField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace LevelEditor {

void BoardOtherData::Begin() {
    otherDataListView->OnDataChanged.Add({this, &BoardOtherData::OnOtherDataChanged});
    SetOtherDataListViewDataSource();
    ShowLevelFields();
}

// --- Colours ---

void BoardOtherData::SetOtherDataListViewDataSource() {
    const MatchGame::BoardStateDefinition *const state = inspector->BoardState();
    BoardEditingUtil::Fields fields;
    if (state) {
        // Adds the field and returns the factories by the names it offers. The map is kept because
        // the field holds only a name, which OnOtherDataChanged must turn back into a factory.
        availableSpawners = BoardEditingUtil::AddSpawnerGenericDataField<BoardEditingUtil::SpawnersByName>(
            inspector->assetToEdit.Get(), fields, state->colorFactory ? state->colorFactory->Name() : "",
            {.label = std::string(FIELD_SPAWNER_FACTORY),
             .tooltipSection = "TileDataField",
             .dialogParent = inspector->GetTransform(),
             .parentInspector = inspector,
             .prefix = BoardEditingUtil::GetBoardPrefix(state),
             .shared = &boardInspectorConfig->sharedColorFactories});
    }
    // Set even without a board state, so that no field of an earlier board stays in the list.
    otherDataListView->SetDataSource(std::make_shared<ListViewGenericData::Items>(std::move(fields)));
}

void BoardOtherData::OnOtherDataChanged() {
    MatchGame::BoardStateDefinition *const state = inspector->BoardState();
    if (!state)
        return;
    for (const auto &field : *otherDataListView->DataSource()) {
        // Fields that don't hold text give null here and are skipped; the label then picks out the
        // factory's field.
        const auto *const name = dynamic_cast<const Norvex::GenericDataField<std::string> *>(field.get());
        if (!name || name->Label() != FIELD_SPAWNER_FACTORY)
            continue;
        const auto chosen = availableSpawners.find(name->Value);
        if (chosen != availableSpawners.end())
            state->colorFactory = chosen->second;
        // Only "<None>" removes the factory. With any other unknown name the factory stays.
        else if (name->Value == PexlarUtils::NULL_COMBO_SELECTION)
            state->colorFactory = nullptr;
    }
    inspector->SetDirty();
    // The board is loaded again, as its mechanics still have the former colours.
    inspector->LoadBoard();
}

void BoardOtherData::RefreshRuntimeColorPanel(const MatchGame::BoardStateDefinition &state) {
    if (colorRatioInfoText)
        colorRatioInfoText->SetText(state.runtimeColorInfo.ToString());
    // Set without notification, so that merely showing a state isn't taken for a click by the
    // user.
    if (rcwEnabledToggle)
        rcwEnabledToggle->SetOnWithoutNotify(state.runtimeColorInfo.enabled);
}

// Writes the switch to the state first, as the panel's text is made from that state.
void BoardOtherData::OnRCWEnableToggle(bool active) {
    MatchGame::BoardStateDefinition *const state = inspector->BoardState();
    if (!state)
        return;
    state->runtimeColorInfo.enabled = active;
    RefreshRuntimeColorPanel(*state);
    inspector->SetDirty();
}

// --- The level's own fields ---

// Shows the level's other fields with the inspector that is made for any DataAsset. They are saved and undone together
// with the board.
void BoardOtherData::ShowLevelFields() {
    const AssetTypeInfo *const plain = editorConfig->MainConfig()->GetAssetTypeInfo("DataAsset");
    // Done before the check below, so old fields disappear even if there is no inspector to
    // replace them. Immediate removal keeps them from standing beside the new ones.
    PexlarUtils::DestroyChildrenImmediate(*levelFields);
    if (!plain || !plain->inspector)
        return;
    levelInspector = Instantiate(plain->inspector.Get(), levelFields.Get());
    // Set before the initialisation, so that the inspector already knows then that it is embedded.
    levelInspector->IsPartOfParent = true;
    levelInspector->InitializeWithParent(inspector->assetToEdit.Get(), editorConfig.Get(), inspector);
    inspector->RegisterSubAssetInspector(levelInspector.Get());
    // An edit in the embedded inspector counts as an edit of the board's level. The board's
    // inspector then follows the level's new values, and the move count is drawn again, as it may
    // have changed.
    levelInspector->OnAssetDirty.Add({this, [this] {
                                          inspector->SetDirty();
                                          inspector->FollowLevel();
                                          inspector->Viewer().RefreshMoveCountText();
                                      }});
    levelInspector->OnAssetSaved.Add({inspector, &BoardInspectorController::OnParentLevelSaved});
    // An inactive object hides all its children. As the mount for the embedded inspector's save
    // and undo controls it keeps them out of sight, since the board's inspector does both.
    SceneObject *const unseen = SceneObject::New("Unseen", levelFields.Get());
    unseen->SetActive(false);
    levelInspector->SaveUndoMountOverride = unseen->GetTransform();
}

// The toggle's handler is listed with the fields so that it can be reached through the type
// description.
void BoardOtherData::Describe(TypeDescription<BoardOtherData> type) {
    using Self = BoardOtherData;
    type.Base<Component>()
        .Fields<&Self::otherDataListView, &Self::colorRatioInfoText, &Self::colorPrioritiesText,
                &Self::rcwEnabledToggle, &Self::levelFields>()
        .Methods<&Self::OnRCWEnableToggle>();
}
DESCRIBED_TYPE(BoardOtherData, "LevelEditor.BoardOtherData")

}
