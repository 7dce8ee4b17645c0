#pragma once

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/Cells.h"
#include "MatchGame/Board/Directions.h"
#include "MatchGame/Board/Properties.h"

namespace MatchGame {

class BlockModelFactoryDefinition;

// A scheme of integers that a tile may carry: their keys and defaults.
class TileMetaDataId : public NamedAsset {
public:
    std::vector<std::string> keys;
    std::vector<int32_t> defaults;

    // Returns -1 when there is no such key.
    int32_t GetIndex(std::string_view key) const;
    // One default for each key.
    std::vector<int32_t> GetDefaults() const;
    static void Describe(TypeDescription<TileMetaDataId> type);
};

// Integers that a level stores for a tile: one for each key of `id`, in the same order.
struct TileMetaData {
    Ref<TileMetaDataId> id;
    std::vector<int32_t> values;

    // Also resets the values to the defaults of newId.
    void SetId(const Ref<TileMetaDataId> &newId);
    // Reading an unknown value returns 0, and setting one changes nothing.
    int32_t GetValue(std::string_view key) const { return id ? GetValue(id->GetIndex(key)) : 0; }
    int32_t GetValue(int32_t index) const { return index >= 0 && size_t(index) < values.size() ? values[index] : 0; }
    void SetValue(std::string_view key, int32_t value) {
        if (id)
            SetValue(id->GetIndex(key), value);
    }
    void SetValue(int32_t index, int32_t value) {
        if (index >= 0 && size_t(index) < values.size())
            values[index] = value;
    }

    bool operator==(const TileMetaData &) const = default;
    static void Describe(TypeDescription<TileMetaData> type);
};

// A property that a level or a mechanic gives to a tile. It applies only to the tile's blocks at one depth.
struct TilePropertyValue {
    Properties::Key key = Properties::Key::None;
    int32_t value = 0;
    Ref<BoardDepthId> depthId;
    static void Describe(TypeDescription<TilePropertyValue> type);
};

// What designers set on a tile.
struct TileSettings {
    static constexpr int32_t DEFAULT_SPAWN_ZONE = 0;

    int32_t spawnZone = DEFAULT_SPAWN_ZONE;
    Directions::Key spawnerDirection = Directions::Key::S;
    Directions::Key gravity = Directions::Key::S;
    bool canFallThrough = true;
    // A hole: no part of the playing field.
    bool isEmpty = false;
    bool noLiquid = false;
    bool noShuffle = false;
    bool matchSpawnPriority = false;
    bool canHarvest = false;
    bool disableGlobalInjection = false;

    bool operator==(const TileSettings &) const = default;
    static void Describe(TypeDescription<TileSettings> type);
};

// A tile as levels store it.
struct TileData : TileSettings {
    Ref<BlockModelFactoryDefinition> spawnerFactory;
    std::vector<TileMetaData> metaData;

    bool operator==(const TileData &) const = default;
    static void Describe(TypeDescription<TileData> type);
};

// The fixed ground of one column and row: whether blocks stand there, which way they fall, and which factory feeds new
// ones.
class TileModel : public TileSettings {
public:
    struct DiagonalInfo {
        uint32_t altitude = 0;
        uint32_t priority = 0;
    };
    struct Property {
        Properties::Key key;
        int32_t value;
        int32_t depth;
        int32_t ownerKey;
    };
    struct MetaData {
        const TileMetaDataId *id = nullptr;
        FlatList<int32_t> values;

        // Reading an unknown value returns 0, and setting one changes nothing.
        int32_t GetValue(std::string_view key) const;
        void SetValue(std::string_view key, int32_t value);
    };

    TileModel(const TileModel &) = delete;
    TileModel &operator=(const TileModel &) = delete;

    // The factory that feeds new blocks here while currentGravity is the spawnerDirection; null if there is none.
    const BlockModelFactoryDefinition *spawnerFactory = nullptr;
    Vector2Int gridKey;
    // The number of the tile's last change. The changes of all tiles are counted together, so the highest number is the
    // latest change.
    uint32_t changeIteration = 0;

    // Mechanics change the fields from here on during play. At the start, FinalizeTiles copies each tile's gravity to
    // currentGravity. Where that is None, nothing falls.
    bool isBlockedCanFallthrough = false;
    bool forceMeetSwapRequirements = false;
    Directions::Key currentGravity = Directions::Key::None;
    uint32_t altitude = 0;
    int32_t blockedByDirectionFlag = 0;
    DiagonalInfo diagonalInfo;
    FlatList<Property> properties;
    FlatList<MetaData> metaData;

    int32_t GridHashKey() const { return GridToHashKey(gridKey); }
    bool HasActiveSpawner() const { return spawnerFactory && currentGravity == spawnerDirection; }
    // Only the four sides can be blocked.
    bool IsBlockedByDirection(Directions::Key side) const {
        return Directions::IsSide(side) && (blockedByDirectionFlag >> int(side) & 1);
    }
    void SetBlockedByDirection(Directions::Key side, bool blocked);

    // Returns the first value for blocks of this depth; null if the tile has none.
    const Property *FindProperty(Properties::Key key, int32_t depth) const {
        for (const Property &property : properties) {
            if (property.key == key && property.depth == depth)
                return &property;
        }
        return nullptr;
    }
    void AddTileProperty(const TilePropertyValue &value, int32_t ownerKey);
    // Replaces all properties that the owner has put on this tile.
    void AddTileProperties(std::span<const TilePropertyValue> values, int32_t ownerKey);
    void RemoveTileProperties(int32_t ownerKey);
    void ResetTransientProperties();

    MetaData *GetMetaData(const TileMetaDataId &id);
    void RemoveMetaData(const TileMetaDataId &id);

    bool Equals(const TileModel &other) const;
    std::string ToString() const;

private:
    friend class BoardModel;
    TileModel() = default;
    void Load(const TileData &data);
};

}
