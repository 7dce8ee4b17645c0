/*
 * Lets the user pick a spawner factory for each place in a list, and keeps two older versions of
 * the list beside the edited one. Initialize takes the first version, and each successful save
 * moves the versions on in AfterSave, so that the lists before and after a save can be compared.
 */
#include "LevelEditor/Board/Mechanics/FactoriesConfigInspectorController.h"

namespace LevelEditor {

void FactoriesConfigInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                                    const std::vector<Value> &extraParams) {
    RecordListInspectorController::Initialize(asset, config, extraParams);
    // Until the first successful save, beforeSave stays empty and only inFile holds a version.
    inFile = Edited().factories;
}

void FactoriesConfigInspectorController::OnCreated() {
    using Self = FactoriesConfigInspectorController;
    RecordListInspectorController::OnCreated();
    // An undo from four factories to three therefore yields three and a null one, so index 3 still
    // exists.
    KeepPlaces();
    List &view = *mainListView;
    view.CreateItemInstDelegate = [] { return ElementOf(nullptr); };
    ListedRecords::Edit(view, *this, &Self::InitializeFactoriesDataListView, &Self::OnItemDataChanged);
    view.GetItemNameDelegate = [](int index, const Element &element) {
        return SpawnerChoices::NameOf(index, RecordIn(element));
    };
    view.GetItemIconDelegate = [](int, const Element &element) { return SpawnerChoices::IconOf(RecordIn(element)); };
    view.GetItemColorDelegate = [](int, const Element &) { return SpawnerChoices::IconColor(); };
}

void FactoriesConfigInspectorController::InitializeFactoriesDataListView(const Record &factory,
                                                                         ListViewGenericData &fields) {
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigReferencedSpawners");
    availableSpawners.AddTo(rows, factory, *this);
    rows.Show(fields);
}

void FactoriesConfigInspectorController::OnItemDataChanged(Record &factory, const ListViewGenericData &fields) {
    if (availableSpawners.Choose(fields, factory))
        OnDataChanged();
}

// Loading A, then saving B and C, gives beforeSave A and inFile B after the first save, then B and
// C after the second. A failed save changes neither.
void FactoriesConfigInspectorController::AfterSave(bool isSaved) {
    if (isSaved)
        beforeSave = std::exchange(inFile, Edited().factories);
}

void FactoriesConfigInspectorController::Describe(TypeDescription<FactoriesConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&FactoriesConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(FactoriesConfigInspectorController, "LevelEditor.FactoriesConfigInspectorController")

}
