#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "LevelEditor/Board/PexlarBoardViewer.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"

namespace Norvex {
class DesktopDialog;
class DesktopNotification;
}

namespace LevelEditor {

// The links of a board's belts. Their ends are chosen by a click on a belt: on the board editor's own board where it
// has handed that over, or else in a dialog that shows the board beside the configuration.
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
    // None for a board of its own.
    void SetBoardData(PexlarBoardViewer *boardViewer, MatchGame::BoardStateDefinition *boardStateDefinition) {
        gridEditContext.SetBoardData(boardViewer, boardStateDefinition);
    }
    bool InWorkflow() const override { return gridEditContext.InWorkflow; }
    // The board has shifted the cells of the edited links.
    void OnShifted(const Vector2Int &delta);
    // If a cell is being chosen, its field keeps the former one.
    void EndChoice();

    static void Describe(TypeDescription<ConveyorBeltConfigInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void SetDataSource() override;
    // Its history knows the cells as they were when it began.
    Snapshot CloneAssetState(Object *) override;
    void RestoreState(const Snapshot &state) override;

private:
    using GridField = Norvex::GenericDataField<Vector2Int>;
    using EventSet = PexlarBoardViewer::EventSet;
    static constexpr int32_t OverlayFlags =
        BoardOverlayManager::RowColumnHeaders | BoardOverlayManager::Selectors | BoardOverlayManager::BoardElements;

    // What is being chosen, and where.
    struct GridEditContext {
        Ref<PexlarBoardViewer> boardViewer;
        Ref<MatchGame::BoardStateDefinition> boardStateDefinition;
        Ref<Norvex::DesktopDialog> dialog;
        std::shared_ptr<GridField> currentVectorField;
        // The last cell that was accepted.
        Vector2Int selectedGridKey;
        Ref<Norvex::DesktopNotification> notification;
        bool InWorkflow = false;
        bool NewValueSet = false;

        bool IsStandaloneContext() const { return !boardViewer; }
        void SetBoardData(PexlarBoardViewer *viewer, MatchGame::BoardStateDefinition *state);
        // Nothing while another cell is being chosen.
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
    // Why it can't be; empty where it can.
    std::string VerifyCell(const PexlarBoardViewer &viewer, const Vector2Int &gridKey) const;
    bool OnApply();
    void ClearGridEditContext();

    Ref<PexlarBoardViewer> boardViewerTemplate;
    int32_t conveyorBeltDepth = 2;
    Vector2Int cellShift;
    GridEditContext gridEditContext;
    SpawnerChoices availableSpawners;
    // Of the dialog's board.
    std::unique_ptr<MatchGame::BoardServices> boardServices;
};

}
