/*
 * Shows the settings and the additional integers of a tile as editable fields and writes changes
 * back to the tile model. On a change, both inspectors read back the whole set of fields instead
 * of tracking which one was touched, and then report an update. They tell fields apart by value
 * type and label, so building and reading must agree on both. The settings go directly into the
 * tile, whereas the integers are edited in copies held by a list, which then replace those of the
 * tile.
 */
#include "LevelEditor/Board/Elements/TileDataInspectorController.h"

#include "Foundation/Format.h"
#include "LevelEditor/Board/Elements/FieldsOfElement.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/SharedValues.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::TileData;
using MatchGame::TileMetaData;
using MatchGame::TileSettings;
using Direction = MatchGame::Directions::Key;
using Tile = TileDataInspectorController;
using MetaData = TileMetaDataInspectorController;
using TextData = Norvex::GenericDataField<std::string>;
using FlagField = Norvex::GenericDataField<bool>;
using NumberField = Norvex::GenericDataField<int32_t>;
using Fields = std::vector<ListViewGenericData::Field>;

namespace {

constexpr std::string_view noId = PexlarUtils::NULL_COMBO_SELECTION;

// These tables serve both ways: Initialize reads the members through them and OnDataChanged writes
// them. A new flag or direction needs an entry here as well as a field in Initialize.
constexpr std::pair<std::string_view, bool TileSettings::*> flags[] = {
    {Tile::FIELD_ISEMPTY, &TileSettings::isEmpty},
    {Tile::FIELD_NO_SHUFFLE, &TileSettings::noShuffle},
    {Tile::FIELD_MATCH_SPAWN_PRIORITY, &TileSettings::matchSpawnPriority},
    {Tile::FIELD_CAN_HARVEST, &TileSettings::canHarvest},
    {Tile::FIELD_DISABLE_GLOBAL_INJECTION, &TileSettings::disableGlobalInjection},
    {Tile::FIELD_FALLTHROUGH, &TileSettings::canFallThrough},
    {Tile::FIELD_NOLIQUID, &TileSettings::noLiquid}};
constexpr std::pair<std::string_view, Direction TileSettings::*> directions[] = {
    {Tile::FIELD_SPAWNER_DIRECTION, &TileSettings::spawnerDirection}, {Tile::FIELD_GRAVITY, &TileSettings::gravity}};

template <typename Table>
auto MemberOf(const Table &table, std::string_view label) {
    // The label must be in the table, as the result of the search is dereferenced without a check.
    return std::ranges::find(table, label, [](const auto &entry) { return entry.first; })->second;
}

bool HasTile(const GridCellInfo &cell) {
    if (!cell.selectedTileModel)
        PexlarConfig::Instance()->ShowNotifyAutohide("Invalid tile model");
    return bool(cell.selectedTileModel);
}

}

// --- The tile ---

void Tile::OnCreated() { listViewGenericData->OnDataChanged.Add(Delegate(this, &Tile::OnDataChanged)); }
void Tile::OnDestroyed() {
    // The list view may already be gone when this inspector is destroyed.
    if (listViewGenericData)
        listViewGenericData->OnDataChanged.Remove(Delegate(this, &Tile::OnDataChanged));
}

void Tile::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                      AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    if (!HasTile(cell))
        return;
    const TileData &tile = *cell.selectedTileModel;
    // The configuration limits which directions are offered. The tile's current direction is still
    // passed to its field if it isn't among them.
    std::vector<std::string> choices;
    for (const Direction direction : config.tileEditSettings.supportedDirections)
        choices.push_back(NameOf(direction));
    Fields fields;
    constexpr std::string_view section = "TileDataField";
    const auto add = [&]<typename Field>(std::shared_ptr<Field> field) {
        // The tooltip must be set before the move, which leaves the pointer null.
        field->Options.ToolTip = config.GetTooltip(section, field->Label()).value_or("");
        fields.push_back(std::move(field));
    };
    const auto addFlag = [&](std::string_view label) {
        add(std::make_shared<FlagField>(tile.*MemberOf(flags, label), std::string(label)));
    };
    const auto addDirection = [&](std::string_view label) {
        add(std::make_shared<TextData>(NameOf(tile.*MemberOf(directions, label)), std::string(label), choices));
    };
    addFlag(FIELD_ISEMPTY);
    const DataAsset *const asset = cell.hostsideAsset.Get();
    // The field yields just a name, so the map from names to factories is kept for OnDataChanged.
    // This field doesn't go through add, which is why the tooltip section is passed along.
    availableSpawners = BoardEditingUtil::AddSpawnerGenericDataField<BoardEditingUtil::SpawnersByName>(
        asset, fields, tile.spawnerFactory ? tile.spawnerFactory->Name() : "",
        {.label = std::string(FIELD_SPAWNER_FACTORY),
         .tooltipSection = std::string(section),
         .dialogParent = GetTransform(),
         .parentInspector = parentInspector,
         .prefix = BoardEditingUtil::GetBoardPrefix(asset)});
    addFlag(FIELD_NO_SHUFFLE);
    addFlag(FIELD_MATCH_SPAWN_PRIORITY);
    addFlag(FIELD_CAN_HARVEST);
    addFlag(FIELD_DISABLE_GLOBAL_INJECTION);
    addDirection(FIELD_SPAWNER_DIRECTION);
    addDirection(FIELD_GRAVITY);
    addFlag(FIELD_FALLTHROUGH);
    add(std::make_shared<NumberField>(tile.spawnZone, std::string(FIELD_SPAWN_ZONE)));
    // Without this field, OnDataChanged finds no such label and leaves noLiquid as it was.
    if (config.tileEditSettings.allowLiquidEditing)
        addFlag(FIELD_NOLIQUID);
    ShowFieldsOfElement(*listViewGenericData, std::move(fields));
    SetDirectEdit();
}

void Tile::OnDataChanged() {
    TileData &tile = *assetToEdit->selectedTileModel;
    // The spawn zone is the only number field that Initialize adds, so its label isn't checked
    // below. A second number field would need such a check.
    for (const ListViewGenericData::Field &field : *listViewGenericData->DataSource()) {
        const std::string &label = field->Label();
        if (const auto *const flag = dynamic_cast<const FlagField *>(field.get()))
            tile.*MemberOf(flags, label) = flag->Value;
        else if (const auto *const number = dynamic_cast<const NumberField *>(field.get()))
            tile.spawnZone = number->Value;
        else if (const auto *const text = dynamic_cast<const TextData *>(field.get())) {
            if (label != FIELD_SPAWNER_FACTORY) {
                Direction &direction = tile.*MemberOf(directions, label);
                // Text that names no direction keeps the previous one.
                direction = ParseEnum<Direction>(text->Value).value_or(direction);
                continue;
            }
            // A known name sets the factory, and the entry for no selection clears it. Other text
            // changes nothing, so a factory that isn't among the choices survives edits to other
            // fields.
            const auto chosen = availableSpawners.find(text->Value);
            if (chosen != availableSpawners.end())
                tile.spawnerFactory = chosen->second;
            else if (text->Value == noId)
                tile.spawnerFactory = nullptr;
        }
    }
    InvokeUpdate();
}

void Tile::Describe(TypeDescription<Tile> type) {
    type.Base<AbstractBoardElementInspectorController>().Fields<&Tile::listViewGenericData>();
}
DESCRIBED_TYPE(TileDataInspectorController, "LevelEditor.TileDataInspectorController")

// --- Additional integers ---

using SharedData = std::shared_ptr<TileMetaData>;

// Returns the data that the list element shares, so changes through the result reach the list. The
// pointer form of any_cast gives null for an element of another type, where the reference form
// would throw.
static SharedData DataIn(const std::any &element) {
    const SharedData *const data = std::any_cast<SharedData>(&element);
    return data ? *data : nullptr;
}

void MetaData::OnCreated() {
    GenericEnumerableDataInspectorController &view = *listViewTileMetaData;
    // A new item gets no id here. Until the user chooses one, the id is its only field.
    view.CreateItemInstDelegate = [] { return std::make_shared<TileMetaData>(TileMetaData{.values = {0}}); };
    // The callbacks capture this, so they must not be called once this inspector is gone.
    view.InitializeItemListViewDelegate = [this](const Element &element, ListViewGenericData &fields) {
        InitializeMetaDataItemListView(element, fields);
    };
    view.ItemDataChanged = [this](const Element &element, ListViewGenericData &fields, int) {
        OnItemDataChanged(element, fields);
    };
    view.SyncEnumerableDataSourceToModelDelegate = [this](const std::vector<Item> &items) {
        SyncListDataSourceToModel(items);
    };
    view.GetItemNameDelegate = [this](int index, const Element &element) { return GetItemName(index, element); };
}

void MetaData::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                          AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    if (!HasTile(cell))
        return;
    const std::vector<TileMetaData> &present = cell.selectedTileModel->metaData;
    // A tile with data always shows the list. For a tile without data, one known id isn't enough
    // to show it, but two are.
    Host()->SetActive(!present.empty() || PexlarConfigBoardInspector::TILE_META_DATA_DB().size() > 1);
    std::vector<Element> elements;
    // The list works on copies, so an edit reaches the tile only through
    // SyncListDataSourceToModel.
    for (const TileMetaData &data : present)
        elements.emplace_back(std::make_shared<TileMetaData>(data));
    listViewTileMetaData->Initialize(std::move(elements), true);
    SetDirectEdit();
}

std::string MetaData::GetItemName(int index, const Element &element) const {
    const SharedData data = DataIn(element);
    if (!data)
        return std::string(noId);
    const std::string name = data->id ? data->id->Name() : "";
    // The index tells items with the same id apart: an id named Belt at index 2 gives "Belt (2)".
    // Without a name, the prefix and the index are joined directly.
    return name.empty() ? Format("{0}{1}", listViewTileMetaData->ElementPrefix, index)
                        : Format("{0} ({1})", name, index);
}

void MetaData::InitializeMetaDataItemListView(const Element &element, ListViewGenericData &fields) const {
    const SharedData data = DataIn(element);
    const auto &known = PexlarConfigBoardInspector::TILE_META_DATA_DB();
    std::vector<std::string> names;
    for (const auto &[name, id] : known)
        names.push_back(name);
    // If the tile's id isn't among the choices, its name is shown nevertheless.
    const std::string shown = data && data->id ? data->id->Name() : std::string(noId);
    Fields editors{std::make_shared<TextData>(shown, std::string(FIELD_ID), names)};
    // The id's keys decide which fields appear, so without an id there are none besides the id
    // itself. The conditional expression makes a temporary copy of the keys, which lives until the
    // loop ends.
    for (const std::string &key : data && data->id ? data->id->keys : std::vector<std::string>()) {
        const int32_t value = data->GetValue(key);
        ListViewGenericData::Field editor;
        // A direction is stored as an integer but edited by name. OnItemDataChanged turns the name
        // back into the integer.
        if (key == FIELD_DIRECTION)
            editor = std::make_shared<TextData>(NameOf(Direction(value)), key, &EnumType::Of<Direction>(), nullptr);
        else
            editor = std::make_shared<NumberField>(value, key);
        // The tooltip's key joins id and field, for example Belt_direction, so equal keys of
        // different ids can have different tooltips.
        editor->Options.ToolTip = editorConfig->GetTooltip("TileMetaDataField", shown + "_" + key).value_or("");
        editors.push_back(std::move(editor));
    }
    fields.SetDataSource(std::make_shared<ListViewGenericData::Items>(std::move(editors)));
}

void MetaData::OnItemDataChanged(const Element &element, ListViewGenericData &fields) {
    const SharedData data = DataIn(element);
    if (!data)
        return;
    const Ref<MatchGame::TileMetaDataId> before = data->id;
    for (const ListViewGenericData::Field &field : *fields.DataSource()) {
        const std::string &label = field->Label();
        // Text fields other than the id are taken to be directions. Text that names none leaves
        // the stored value alone.
        const auto *const text = dynamic_cast<const TextData *>(field.get());
        if (const auto *const number = dynamic_cast<const NumberField *>(field.get()))
            data->SetValue(label, number->Value);
        else if (text && label == FIELD_ID) {
            const auto &known = PexlarConfigBoardInspector::TILE_META_DATA_DB();
            const auto chosen = known.find(text->Value);
            // An unknown name keeps the current id. As this runs for edits to other fields too,
            // the comparison avoids setting the same id again.
            if (chosen != known.end() && chosen->second != data->id)
                data->SetId(chosen->second);
        } else if (const auto direction = text ? ParseEnum<Direction>(text->Value) : std::nullopt)
            data->SetValue(label, int32_t(*direction));
    }
    // The item in the list shares the data changed above, so its items are already up to date
    // here.
    SyncListDataSourceToModel(listViewTileMetaData->MainDataSource()->Items());
    // Another id has other fields, so the fields are shown again.
    if (data->id != before)
        listViewTileMetaData->ReInitializeItemListView();
}

void MetaData::SyncListDataSourceToModel(const std::vector<Item> &items) {
    std::vector<TileMetaData> &stored = assetToEdit->selectedTileModel->metaData;
    // Rebuilding everything covers added, removed and reordered items alike. Items without data
    // are skipped, so later entries can have a lower position in the tile than in the list.
    stored.clear();
    for (const Item &item : items) {
        if (const SharedData data = DataIn(item->data))
            stored.push_back(*data);
    }
    InvokeUpdate();
}

void MetaData::Describe(TypeDescription<MetaData> type) {
    // The callbacks aren't described, as OnCreated sets them on the list view.
    type.Base<AbstractBoardElementInspectorController>().Fields<&MetaData::listViewTileMetaData>();
}
DESCRIBED_TYPE(TileMetaDataInspectorController, "LevelEditor.TileMetaDataInspectorController")

}
