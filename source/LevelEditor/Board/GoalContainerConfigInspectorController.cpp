#include "LevelEditor/Board/GoalContainerConfigInspectorController.h"

#include "Foundation/Format.h"
#include "LevelEditor/Board/BlockDetectorLists.h"
#include "LevelEditor/Workbench/SharedValues.h"
#include "MatchGame/Levels/BlockGoal.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::BlockDetector;

static Ref<BlockDetector> DetectorIn(const std::any &element) {
    const auto *const detector = std::any_cast<Ref<BlockDetector>>(&element);
    return detector ? *detector : nullptr;
}

void GoalContainerConfigInspectorController::OnCreated() {
    GenericEnumerableDataInspectorController &view = *mainListView;
    view.CreateItemInstDelegate = [] {
        const Norvex::IconList &choices = *BlockDetectorLists::Get(false);
        return choices.IsEmpty() ? Element(Detector()) : choices[0]->data;
    };
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &fields) {
        InitializeBlockDetectorListView(element, fields);
    };
    view.ItemDataChanged = [this](const Element &element, ListViewGenericData &fields, int index) {
        OnItemDataChanged(element, fields, index);
    };
    view.SyncEnumerableDataSourceToModelDelegate = [this](const std::vector<Item> &items) {
        SyncListDataSourceToModel(items);
    };
    view.GetItemNameDelegate = &GoalContainerConfigInspectorController::GetItemName;
    view.GetItemIconDelegate = [](int, const Element &element) {
        const Detector detector = DetectorIn(element);
        return detector ? detector->Icon().Get() : nullptr;
    };
}

std::string GoalContainerConfigInspectorController::GetItemName(int index, const Element &element) {
    const Detector detector = DetectorIn(element);
    return detector ? Format("{0} ({1})", detector->Name(), index) : std::string(PexlarUtils::NULL_COMBO_SELECTION);
}

// --- The list ---

void GoalContainerConfigInspectorController::SetDataSource() {
    const bool before = std::exchange(DisableDirtying, true);
    std::vector<Element> elements(assetCopy->goalDetectors.begin(), assetCopy->goalDetectors.end());
    mainListView->Initialize(std::move(elements), true);
    DisableDirtying = before;
}

void GoalContainerConfigInspectorController::SyncDataSourceToModel() {
    assetCopy->goalDetectors.clear();
    for (const Item &item : *mainListView->MainDataSource())
        assetCopy->goalDetectors.push_back(DetectorIn(item->data));
}

void GoalContainerConfigInspectorController::SyncListDataSourceToModel(const std::vector<Item> &) {
    if (!DisableDirtying)
        OnDataChanged();
}

bool GoalContainerConfigInspectorController::TryAddGoalDetector(const BlockDefInfo &info,
                                                                const std::vector<Detector> &detectors) {
    const auto counts = [&](const Detector &detector) {
        return detector && detector->Detect(info.definition->Id(), 0);
    };
    const auto found = std::ranges::find_if(detectors, counts);
    if (std::ranges::any_of(assetCopy->goalDetectors, counts) || found == detectors.end())
        return false;
    assetCopy->goalDetectors.push_back(*found);
    SyncMainAsset(*assetCopy);
    SetDataSource();
    SetDirty();
    return true;
}

// --- The selected one ---

void GoalContainerConfigInspectorController::InitializeBlockDetectorListView(const Element &element,
                                                                             ListViewGenericData &fields) const {
    const Detector detector = DetectorIn(element);
    // What isn't among the choices stays, with its name.
    auto field = std::make_shared<Norvex::GenericDataField<std::string>>(
        detector ? detector->Name() : std::string(PexlarUtils::NULL_COMBO_SELECTION),
        std::string(FIELD_BLOCK_DETECTOR));
    field->DataSource = BlockDetectorLists::Get(false);
    auto items = std::make_shared<ListViewGenericData::Items>();
    items->Add(std::move(field));
    fields.SetDataSource(std::move(items));
}

void GoalContainerConfigInspectorController::OnItemDataChanged(const Element &element, ListViewGenericData &fields,
                                                               int index) {
    const auto *const field =
        dynamic_cast<const Norvex::GenericDataField<std::string> *>((*fields.DataSource())[0].get());
    const Detector chosen = field ? BlockDetectorLists::Find(field->Value, false) : nullptr;
    if (index < 0 || !chosen || chosen == DetectorIn(element))
        return;
    (*mainListView->MainDataSource())[index]->data = chosen;
    OnDataChanged();
}

void GoalContainerConfigInspectorController::Describe(TypeDescription<GoalContainerConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Field<&GoalContainerConfigInspectorController::mainListView>(
        "mainListView");
}
DESCRIBED_TYPE(GoalContainerConfigInspectorController, "LevelEditor.GoalContainerConfigInspectorController")

}
