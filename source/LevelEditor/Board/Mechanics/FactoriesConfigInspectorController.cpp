#include "LevelEditor/Board/Mechanics/FactoriesConfigInspectorController.h"

#include "MatchGame/Board/BoardModel.h"

#include <algorithm>

namespace LevelEditor {

void FactoriesConfigInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                                    const std::vector<Value> &extraParams) {
    RecordListInspectorController::Initialize(asset, config, extraParams);
    RememberSaved();
}

void FactoriesConfigInspectorController::OnCreated() {
    RecordListInspectorController::OnCreated();
    List &view = *mainListView;
    view.CreateItemInstDelegate = [] { return ElementOf(nullptr); };
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &fields) {
        InitializeFactoriesDataListView(RecordIn(element), fields);
    };
    view.ItemDataChanged = [this](const Element &element, ListViewGenericData &fields, int index) {
        if (index >= 0)
            OnItemDataChanged(RecordIn(element), fields);
    };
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

// --- What blocks refer to ---

FactoriesConfigInspectorController::Names FactoriesConfigInspectorController::NamesOf(const Factories &factories) {
    Names names;
    for (const auto &factory : factories)
        names.push_back(factory ? factory->Name() : "");
    return names;
}

void FactoriesConfigInspectorController::RememberSaved() {
    saved = Edited().factories;
    savedNames = postSaveFactories();
}

FactoriesConfigInspectorController::Names FactoriesConfigInspectorController::NamesInFile() const {
    Names names = savedNames;
    for (size_t i = 0; i < saved.size(); i++) {
        if (saved[i])
            names[i] = saved[i]->Name();
    }
    return names;
}

bool FactoriesConfigInspectorController::OnSave() {
    namesBeforeSave = NamesInFile();
    const bool isSaved = RecordListInspectorController::OnSave();
    if (isSaved)
        RememberSaved();
    return isSaved;
}

bool FactoriesConfigInspectorController::RelinkBlocks(MatchGame::BoardModel &board, const Names &before,
                                                      const Names &after) {
    const auto nameAt = [](const Names &names, int32_t index) {
        return index >= 0 && index < std::ssize(names) ? names[size_t(index)] : std::string();
    };
    bool hasChanged = false;
    const auto relink = [&](MatchGame::BlockDataField *field) {
        if (!field)
            return;
        const std::string name = nameAt(before, field->value);
        if (name == nameAt(after, field->value))
            return;
        const auto found = std::ranges::find(after, name);
        field->value = found == after.end() || name.empty() ? -1 : int32_t(found - after.begin());
        hasChanged = true;
    };
    constexpr auto key = MatchGame::BlockDataField::Key::FactoryId;
    board.ForEachBlock([&](MatchGame::BlockModel &block) {
        relink(FindDataField(block.dataFields, key));
        for (MatchGame::Variant &variant : block.variants)
            relink(FindDataField(variant.dataFields, key));
    });
    return hasChanged;
}

void FactoriesConfigInspectorController::Describe(TypeDescription<FactoriesConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&FactoriesConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(FactoriesConfigInspectorController, "LevelEditor.FactoriesConfigInspectorController")

}
