#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"

namespace LevelEditor {

// Edits what designers set on a tile: where blocks come from, which way they fall, and what may happen there.
class TileDataInspectorController final : public AbstractBoardElementInspectorController {
public:
    // The labels of the fields, which are also the keys of their tooltips.
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Spawner Factory";
    static constexpr std::string_view FIELD_SPAWNER_DIRECTION = "Spawner Direction";
    static constexpr std::string_view FIELD_NO_SHUFFLE = "No Shuffle";
    static constexpr std::string_view FIELD_MATCH_SPAWN_PRIORITY = "Match Spawn Priority";
    static constexpr std::string_view FIELD_CAN_HARVEST = "Can Harvest";
    static constexpr std::string_view FIELD_DISABLE_GLOBAL_INJECTION = "Disable Global Injection";
    static constexpr std::string_view FIELD_SPAWN_ZONE = "Spawn Zone";
    static constexpr std::string_view FIELD_GRAVITY = "Gravity";
    static constexpr std::string_view FIELD_FALLTHROUGH = "Can Fall Through";
    static constexpr std::string_view FIELD_ISEMPTY = "Empty?";
    static constexpr std::string_view FIELD_NOLIQUID = "No Liquid?";

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    static void Describe(TypeDescription<TileDataInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnDataChanged();

    Ref<ListViewGenericData> listViewGenericData;
    BoardEditingUtil::SpawnersByName availableSpawners;
};

// Edits the additional integers of a tile, which are grouped by ids. Hides itself if neither the tile nor the game has
// such ids.
class TileMetaDataInspectorController final : public AbstractBoardElementInspectorController {
public:
    static constexpr std::string_view FIELD_ID = "DataId";
    static constexpr std::string_view FIELD_DIRECTION = "direction";

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    static void Describe(TypeDescription<TileMetaDataInspectorController> type);

protected:
    void OnCreated() override;

private:
    using Element = GenericEnumerableDataInspectorController::Element;
    using Item = GenericEnumerableDataInspectorController::Item;

    void InitializeMetaDataItemListView(const Element &element, ListViewGenericData &fields) const;
    void OnItemDataChanged(const Element &element, ListViewGenericData &fields);
    void SyncListDataSourceToModel(const std::vector<Item> &items);
    std::string GetItemName(int index, const Element &element) const;

    Ref<GenericEnumerableDataInspectorController> listViewTileMetaData;
};

}
