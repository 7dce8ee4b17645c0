/*
 * Keeps tile properties in step with the blocks that give them. Each such block has a TileStamp
 * that remembers the tiles it covered, so OnDirtyBoard can lift the old stamps from where the
 * blocks were, search the board again and lay new stamps where they are now. Between those passes,
 * created and broken blocks add or remove single stamps.
 */
#include "MatchGame/Mechanics/Areas/TemporaryTileProperties.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const TilePropertiesData *TemporaryTileProperties::FindData(NameId name) const {
    const TilePropertiesData *last = nullptr;
    for (const TilePropertiesData &data : settings.tileModifiers) {
        if (IdOf(data.block) == name)
            last = &data;
    }
    return last;
}

void TemporaryTileProperties::InitTileModifiers() {
    found.clear();
    for (const TilePropertiesData &data : settings.tileModifiers) {
        // Only the entry that counts collects blocks. With entries for A, B and A, the first is
        // skipped, so an A block isn't collected twice.
        if (FindData(IdOf(data.block)) == &data)
            Board().GetBlocksWithName(IdOf(data.block), found);
    }
    // Drops the old stamps without lifting them, and only records the new ones. Properties that
    // already lie on tiles must be lifted before this, or nothing remembers where they are.
    state.activeTileModifyingBlocks.clear();
    for (const BlockModel *block : found)
        state.activeTileModifyingBlocks.emplace_back(*block);
    isEnabled = !found.empty();
}

void TemporaryTileProperties::UnBlockTiles() {
    for (const TileStamp &stamp : state.activeTileModifyingBlocks)
        stamp.Lift(Board());
}

void TemporaryTileProperties::OnDirtyBoard() {
    UnBlockTiles();
    InitTileModifiers();
    // FindData can't return null here, because the blocks in found were searched by the names of
    // the entries.
    for (const BlockModel *block : found)
        TileStamp(*block).Lay(Board(), FindData(block->name)->tileProperties);
}

bool TemporaryTileProperties::Apply(Queue &) {
    OnDirtyBoard();
    return false;
}

void TemporaryTileProperties::OnCreateBlock(BlockModel &block, bool) {
    std::vector<TileStamp> &stamps = state.activeTileModifyingBlocks;
    const TilePropertiesData *data = isEnabled ? FindData(block.name) : nullptr;
    if (data && !std::ranges::count(stamps, block.key, &TileStamp::OwnerKey))
        stamps.emplace_back(block).Lay(Board(), data->tileProperties);
}

void TemporaryTileProperties::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    // A block that survives the hit keeps its stamp.
    if (!isEnabled || !context.target || !context.TargetIsCompletelyBroken())
        return;
    std::vector<TileStamp> &stamps = state.activeTileModifyingBlocks;
    const auto stamp = std::ranges::find(stamps, context.target->key, &TileStamp::OwnerKey);
    if (stamp == stamps.end())
        return;
    stamp->Lift(Board());
    stamps.erase(stamp);
}

void TilePropertiesData::Describe(TypeDescription<TilePropertiesData> type) {
    type.Fields<&TilePropertiesData::block, &TilePropertiesData::tileProperties>();
}

void TemporaryTilePropertiesSettings::Describe(TypeDescription<TemporaryTilePropertiesSettings> type) {
    type.Base<MechanicSettings>().Fields<&TemporaryTilePropertiesSettings::tileModifiers>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<TemporaryTileProperties>, "MatchGame.TemporaryTilePropertiesDefinition")

}
