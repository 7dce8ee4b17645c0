#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "LevelEditor/Board/PexlarBoardViewer.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"

namespace Norvex {
class DesktopDialog;
class DesktopNotification;
}

namespace LevelEditor {

// Edits the links between a board's belts. The ends of a link are chosen by a click on a belt: on the board editor's
// board if SetBoardData has passed it, or else on a board in a dialog.
class ConveyorBeltConfigInspectorController final
    : public RecordListInspectorController<MatchGame::ConveyorBeltConfigDefinition,
                                           &MatchGame::ConveyorBeltConfigDefinition::data> {
public:
    static constexpr std::string_view FIELD_FROM_GRIDKEY = "From gridPos";
    static constexpr std::string_view FIELD_TO_GRIDKEY = "To gridPos";
    static constexpr std::string_view FIELD_ALLOW_DESPAWN_ALL = "Allow despawn all";
    static constexpr std::string_view FIELD_EMPTY_SPAWNER = "Empty spawner?";
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = SpawnerChoices::FIELD_SPAWNER_FACTORY;

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    // Passes the board on which cells are chosen. If it is null, they are chosen in a dialog.
    void SetBoardData(PexlarBoardViewer *boardViewer, MatchGame::BoardStateDefinition *boardStateDefinition) {
        gridEditContext.SetBoardData(boardViewer, boardStateDefinition);
    }
    bool InWorkflow() const override { return gridEditContext.InWorkflow; }
    // Called when the board has shifted the cells of the edited links.
    void OnShifted(const Vector2Int &delta);
    // If a cell is being chosen, ends the choice. The field keeps its former cell.
    void EndChoice();

    static void Describe(TypeDescription<ConveyorBeltConfigInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void SetDataSource() override;
    // Resizing the board may shift the cells of the links. Undo must not take that back, so snapshots leave the shift
    // out, and RestoreState adds it.
    Snapshot CloneAssetState(Object *) override;
    void RestoreState(const Snapshot &state) override;

private:
    using GridField = Norvex::GenericDataField<Vector2Int>;
    using EventSet = PexlarBoardViewer::EventSet;
    static constexpr int32_t OverlayFlags =
        BoardOverlayManager::RowColumnHeaders | BoardOverlayManager::Selectors | BoardOverlayManager::BoardElements;

    // The field whose cell is being chosen, and the board on which this happens.
    struct GridEditContext {
        Ref<PexlarBoardViewer> boardViewer;
        Ref<MatchGame::BoardStateDefinition> boardStateDefinition;
        Ref<Norvex::DesktopDialog> dialog;
        std::shared_ptr<GridField> currentVectorField;
        // The last chosen cell that was valid.
        Vector2Int selectedGridKey;
        Ref<Norvex::DesktopNotification> notification;
        bool InWorkflow = false;
        bool NewValueSet = false;

        bool IsStandaloneContext() const { return !boardViewer; }
        void SetBoardData(PexlarBoardViewer *viewer, MatchGame::BoardStateDefinition *state);
        // Begins to choose a cell for the field. Does nothing while another cell is being chosen.
        void Set(Norvex::DesktopDialog *newDialog, std::shared_ptr<GridField> field);
        void SetNewGridPos(List &list);
        void Clear(PexlarConfig &config);
    };

    void InitializeItemListView(Record &belt, ListViewGenericData &fields);
    void OnItemDataChanged(Record &belt, const ListViewGenericData &fields);
    Color GetItemColor(int index) const;

    void DoSetGridPosWorkflow(const std::shared_ptr<GridField> &field);
    void BeginStandalone(const std::shared_ptr<GridField> &field);
    void BeginOnPassedBoard(const std::shared_ptr<GridField> &field);
    std::shared_ptr<EventSet> NewEventSet();
    void ShowBoardElementOverlays(PexlarBoardViewer &viewer, MatchGame::BoardStateDefinition *state) const;
    void MarkCell(PexlarBoardViewer &viewer, const Vector2Int &gridKey) const;
    void DoBoardClickOp(PexlarBoardViewer &viewer, const BoxCollider::Hit *hit, BoardDragState state);
    // Why the cell can't be chosen; empty if it can.
    std::string VerifyCell(const PexlarBoardViewer &viewer, const Vector2Int &gridKey) const;
    bool OnApply();
    void ClearGridEditContext();

    Ref<PexlarBoardViewer> boardViewerTemplate;
    int32_t conveyorBeltDepth = 2;
    Vector2Int cellShift;
    GridEditContext gridEditContext;
    SpawnerChoices availableSpawners;
    // The services of the board in the dialog.
    std::unique_ptr<MatchGame::BoardServices> boardServices;
};

}
