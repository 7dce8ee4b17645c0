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
    if (SaveWithBoard && SaveWithBoard())
        return !Dirty();
    namesBeforeSave = NamesInFile();
    const bool isSaved = RecordListInspectorController::OnSave();
    if (isSaved)
        RememberSaved();
    return isSaved;
}

using Links = std::vector<std::pair<MatchGame::BlockDataField *, int32_t>>;

// The fields that no longer name the same spawner, with what does.
static Links FindShifted(MatchGame::BoardModel &board, const std::vector<std::string> &before,
                         const std::vector<std::string> &after) {
    const auto nameAt = [](const std::vector<std::string> &names, int32_t index) {
        return index >= 0 && index < std::ssize(names) ? names[size_t(index)] : std::string();
    };
    Links shifted;
    const auto look = [&](MatchGame::BlockDataField *field) {
        if (!field)
            return;
        const std::string name = nameAt(before, field->value);
        if (name == nameAt(after, field->value))
            return;
        const auto found = std::ranges::find(after, name);
        shifted.emplace_back(field, found == after.end() || name.empty() ? -1 : int32_t(found - after.begin()));
    };
    constexpr auto key = MatchGame::BlockDataField::Key::FactoryId;
    board.ForEachBlock([&](MatchGame::BlockModel &block) {
        look(FindDataField(block.dataFields, key));
        for (MatchGame::Variant &variant : block.variants)
            look(FindDataField(variant.dataFields, key));
    });
    return shifted;
}

bool FactoriesConfigInspectorController::RelinkBlocks(MatchGame::BoardModel &board, const Names &before,
                                                      const Names &after) {
    const Links shifted = FindShifted(board, before, after);
    for (const auto &[field, place] : shifted)
        field->value = place;
    return !shifted.empty();
}
bool FactoriesConfigInspectorController::MustRelink(MatchGame::BoardModel &board, const Names &before,
                                                    const Names &after) {
    return !FindShifted(board, before, after).empty();
}

void FactoriesConfigInspectorController::Describe(TypeDescription<FactoriesConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&FactoriesConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(FactoriesConfigInspectorController, "LevelEditor.FactoriesConfigInspectorController")

}
