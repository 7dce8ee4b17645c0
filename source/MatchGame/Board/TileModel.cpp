/*
 * Holds the logic of tiles, from the settings and integers that a level stores to the state that
 * changes during play. Load copies stored data into a live tile, and ResetTransientProperties
 * later returns part of the play state to its start. Each property carries an owner key, so one
 * owner can replace or remove its own without touching the rest. Metadata is looked up by key
 * through GetIndex, and the range checks that follow turn its -1 into a 0 or into no change.
 */
#include "MatchGame/Board/TileModel.h"

#include "MatchGame/Board/BlockModelFactory.h"

#include "Foundation/Describe.h"

namespace MatchGame {

int32_t TileMetaDataId::GetIndex(std::string_view key) const {
    // If a key is listed twice, the first one counts.
    const auto found = std::find(keys.begin(), keys.end(), key);
    return found == keys.end() ? -1 : static_cast<int32_t>(found - keys.begin());
}

std::vector<int32_t> TileMetaDataId::GetDefaults() const {
    std::vector<int32_t> values = defaults;
    // Missing defaults become 0 and surplus ones are cut off: three keys with the single default 5
    // give 5, 0, 0.
    values.resize(keys.size());
    return values;
}

void TileMetaData::SetId(const Ref<TileMetaDataId> &newId) {
    id = newId;
    // Without an id there are no keys, so the values are emptied too.
    values = id ? id->GetDefaults() : std::vector<int32_t>();
}

int32_t TileModel::MetaData::GetValue(std::string_view key) const {
    // The id isn't tested for null here, unlike in TileMetaData. Load keeps to this by skipping
    // stored entries without one.
    const int32_t index = id->GetIndex(key);
    return IsInside(index, static_cast<int>(values.size())) ? values[index] : 0;
}

void TileModel::MetaData::SetValue(std::string_view key, int32_t value) {
    const int32_t index = id->GetIndex(key);
    if (IsInside(index, static_cast<int>(values.size())))
        values[index] = value;
}

// Adds to metaData without clearing it, so loading twice would keep both sets. The factory and the
// ids are held as plain pointers, which don't keep them alive.
void TileModel::Load(const TileData &data) {
    static_cast<TileSettings &>(*this) = data;
    spawnerFactory = data.spawnerFactory.Get();
    for (const TileMetaData &stored : data.metaData) {
        if (!stored.id)
            continue;
        MetaData &live = metaData.Add();
        live.id = stored.id.Get();
        live.values.Assign(stored.values);
    }
}

void TileModel::SetBlockedByDirection(Directions::Key side, bool blocked) {
    if (!Directions::IsSide(side))
        return;
    // Each side has its own bit. A side with the value 2 has the mask 4, so blocking it turns a
    // flag of 1 into 5, and unblocking it turns 5 back into 1.
    const int32_t bit = 1 << static_cast<int32_t>(side);
    blockedByDirectionFlag = blocked ? blockedByDirectionFlag | bit : blockedByDirectionFlag & ~bit;
}

void TileModel::AddTileProperty(const TilePropertyValue &value, int32_t ownerKey) {
    // A property is for the blocks of one depth, so one without a depth is left out.
    if (value.depthId)
        properties.push_back({value.key, value.value, value.depthId->depth, ownerKey});
}

void TileModel::AddTileProperties(std::span<const TilePropertyValue> values, int32_t ownerKey) {
    // The old properties go first, so a repeated call doesn't pile them up. An empty list just
    // removes them.
    RemoveTileProperties(ownerKey);
    for (const TilePropertyValue &value : values)
        AddTileProperty(value, ownerKey);
}

void TileModel::RemoveTileProperties(int32_t ownerKey) {
    // Goes backwards, so that the entries erase moves have already been visited. The test comes
    // before the decrement takes effect in the body, which also makes an empty list end at once.
    for (uint32_t i = properties.size(); i-- > 0;) {
        if (properties[i].ownerKey == ownerKey)
            properties.erase(&properties[i]);
    }
}

void TileModel::ResetTransientProperties() {
    isBlockedCanFallthrough = false;
    forceMeetSwapRequirements = false;
    blockedByDirectionFlag = 0;
    // Gravity returns to the tile's setting, not to None. The metadata and diagonalInfo are left
    // alone.
    currentGravity = gravity;
    altitude = 0;
    properties.clear();
}

TileModel::MetaData *TileModel::GetMetaData(const TileMetaDataId &id) {
    const auto found =
        std::find_if(metaData.begin(), metaData.end(), [&](const MetaData &data) { return data.id == &id; });
    return found == metaData.end() ? nullptr : found;
}

void TileModel::RemoveMetaData(const TileMetaDataId &id) {
    if (MetaData *found = GetMetaData(id)) {
        // The values must be freed before erase, because afterwards the pointer no longer stands
        // for this entry.
        found->values.Free();
        metaData.erase(found);
    }
}

// Compares the listed settings, the position, the factory's id and the metadata, which must also
// be in the same order. Play state such as currentGravity and properties isn't compared, nor are
// matchSpawnPriority and canHarvest.
bool TileModel::Equals(const TileModel &other) const {
    const auto settings = [](const TileModel &tile) {
        return std::tie(tile.spawnerDirection, tile.changeIteration, tile.gravity, tile.spawnZone, tile.canFallThrough,
                        tile.isEmpty, tile.noLiquid, tile.noShuffle, tile.disableGlobalInjection);
    };
    return IdOf(spawnerFactory) == IdOf(other.spawnerFactory) && gridKey == other.gridKey &&
           settings(*this) == settings(other) &&
           std::equal(metaData.begin(), metaData.end(), other.metaData.begin(), other.metaData.end(),
                      [](const MetaData &a, const MetaData &b) {
                          return a.id == b.id &&
                                 std::equal(a.values.begin(), a.values.end(), b.values.begin(), b.values.end());
                      });
}

std::string TileModel::ToString() const {
    return CellText(gridKey) + " spawnerFactory:" + (spawnerFactory ? spawnerFactory->Name() : "");
}

void TileMetaDataId::Describe(TypeDescription<TileMetaDataId> type) {
    type.Base<NamedAsset>().Fields<&TileMetaDataId::keys, &TileMetaDataId::defaults>();
}
DESCRIBED_TYPE(TileMetaDataId, "MatchGame.TileMetaDataId")

void TileMetaData::Describe(TypeDescription<TileMetaData> type) {
    type.Fields<&TileMetaData::id, &TileMetaData::values>();
}

void TilePropertyValue::Describe(TypeDescription<TilePropertyValue> type) {
    type.Fields<&TilePropertyValue::key, &TilePropertyValue::value, &TilePropertyValue::depthId>();
}

void TileSettings::Describe(TypeDescription<TileSettings> type) {
    type.Fields<&TileSettings::spawnerDirection, &TileSettings::gravity, &TileSettings::spawnZone,
                &TileSettings::canFallThrough, &TileSettings::isEmpty, &TileSettings::noLiquid,
                &TileSettings::noShuffle, &TileSettings::matchSpawnPriority, &TileSettings::canHarvest,
                &TileSettings::disableGlobalInjection>();
}

void TileData::Describe(TypeDescription<TileData> type) {
    type.Base<TileSettings>().Fields<&TileData::spawnerFactory, &TileData::metaData>();
}

}
