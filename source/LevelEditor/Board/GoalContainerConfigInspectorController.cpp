/*
 * Edits an ordered list of goal detectors, each chosen by name from the shared detector lists. The
 * list view asks for new items, names and icons through the delegates set in OnCreated. Selecting
 * a goal fills a single combo field, and a change of that field is turned from a name back into a
 * detector. TryAddGoalDetector is the other way in: it adds a goal for a given block without the
 * list view.
 */
#include "LevelEditor/Board/GoalContainerConfigInspectorController.h"

#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::BlockDetector;

void GoalContainerConfigInspectorController::OnCreated() {
    using Self = GoalContainerConfigInspectorController;
    RecordListInspectorController::OnCreated();
    KeepPlaces();
    List &view = *mainListView;
    view.CreateItemInstDelegate = [] {
        // A new goal starts with the first detector on offer, or with none if there are none.
        const Norvex::IconList &choices = *BlockDetectorLists::Get(false);
        return ElementOf(choices.IsEmpty() ? nullptr : choices[0]->DataAs<Detector>());
    };
    ListedRecords::Edit(view, *this, &Self::InitializeBlockDetectorListView, &Self::OnItemDataChanged);
    view.GetItemNameDelegate = [](int index, const Element &element) { return GetItemName(index, RecordIn(element)); };
    view.GetItemIconDelegate = [](int, const Element &element) {
        const Detector &detector = RecordIn(element);
        return detector ? detector->Icon().Get() : nullptr;
    };
}

std::string GoalContainerConfigInspectorController::GetItemName(int index, const Detector &detector) {
    // The index is part of the name because blocks refer to goals by it: a detector named "Red" at
    // index 2 is shown as "Red (2)".
    return detector ? Format("{0} ({1})", detector->Name(), index) : std::string(PexlarUtils::NULL_COMBO_SELECTION);
}

bool GoalContainerConfigInspectorController::TryAddGoalDetector(const BlockDefInfo &info,
                                                                const std::vector<Detector> &detectors) {
    const auto counts = [&](const Detector &detector) {
        // Goals without a detector are skipped and count no block.
        return detector && detector->Detect(info.definition->Id(), 0);
    };
    const auto found = std::ranges::find_if(detectors, counts);
    if (std::ranges::any_of(assetCopy->goalDetectors, counts) || found == detectors.end())
        return false;
    // The copy is changed first, as it is what SyncMainAsset receives. The list is then filled
    // again to show the new goal.
    assetCopy->goalDetectors.push_back(*found);
    SyncMainAsset(*assetCopy);
    SetDataSource();
    SetDirty();
    return true;
}

// --- The selected detector ---

void GoalContainerConfigInspectorController::InitializeBlockDetectorListView(const Detector &detector,
                                                                             ListViewGenericData &fields) const {
    // The entry for no detector comes first, so that a goal can be cleared.
    const std::string none(PexlarUtils::NULL_COMBO_SELECTION);
    std::vector<std::shared_ptr<Norvex::IconListItem>> choices{std::make_shared<Norvex::IconListItem>(none)};
    const Norvex::IconList &detectors = *BlockDetectorLists::Get(false);
    choices.insert(choices.end(), detectors.begin(), detectors.end());
    ConfigFields rows(nullptr, "");
    // The current detector is shown by its name even if it isn't among the choices.
    rows.AddChoice(FIELD_BLOCK_DETECTOR, detector ? detector->Name() : none,
                   std::make_shared<Norvex::IconList>(std::move(choices)));
    rows.Show(fields);
}

void GoalContainerConfigInspectorController::OnItemDataChanged(Detector &detector, const ListViewGenericData &fields) {
    const std::string *const name = ValueIn<std::string>(fields, FIELD_BLOCK_DETECTOR);
    const Detector chosen = name ? BlockDetectorLists::Find(*name, false) : nullptr;
    // Find also returns null for a name it doesn't know. Only the explicit empty choice may clear
    // the goal; an unknown or absent name leaves it as it was.
    const bool isCleared = name && *name == PexlarUtils::NULL_COMBO_SELECTION;
    if ((!chosen && !isCleared) || chosen == detector)
        return;
    detector = chosen;
    OnDataChanged();
}

void GoalContainerConfigInspectorController::Describe(TypeDescription<GoalContainerConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Field<&GoalContainerConfigInspectorController::mainListView>(
        "mainListView");
}
DESCRIBED_TYPE(GoalContainerConfigInspectorController, "LevelEditor.GoalContainerConfigInspectorController")

}
