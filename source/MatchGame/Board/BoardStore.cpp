/*
 * Turns live models into asset data. StoreBlock does the work for both Store overloads: it looks
 * up the block's definition by name, then copies its variants, its modifiers and its own data
 * fields. The whole-board Store fills an empty StoredBoard of the same size, first with the
 * blocks, then with the tiles.
 */
#include "MatchGame/Board/BoardModel.h"

// Stores a live board as a start position. Leaves out what mechanics set only for a while, such as overrideBreakAction.
namespace MatchGame {

namespace {

// A safe cast: assets are never const objects, only the rules treat them as const.
template <typename T>
Ref<T> RefTo(const T *asset) {
    return const_cast<T *>(asset);
}

// Copies just the fields that variants and modifiers share. The caller must set the definition
// reference afterwards, as that member differs between the two data types.
template <typename Data>
Data StoreLayer(const Variant &variant) {
    Data data;
    data.variantIndex = variant.index;
    data.displayFlag = variant.displayFlag;
    data.hp = variant.hp;
    data.dataFields.assign(variant.dataFields.begin(), variant.dataFields.end());
    return data;
}

void StoreBlock(const BoardModel &board, const BlockModel &block, BlockData &data) {
    data.blockDefinition = RefTo(board.GetBlockDefinition(block.name));
    for (const Variant &variant : block.variants) {
        data.variants.push_back(StoreLayer<BlockVariantData>(variant));
        data.variants.back().variantDefinition = RefTo(variant.Definition());
    }
    for (const ModifierVariant &modifier : block.modifiers) {
        data.modifiers.push_back(StoreLayer<ModifierData>(modifier.variant));
        data.modifiers.back().modifierDefinition = RefTo(board.GetModifierDefinition(modifier.name));
    }
    data.dataFields.assign(block.dataFields.begin(), block.dataFields.end());
}

TileData StoreTile(TileModel &tile) {
    TileData data;
    // Assigns only the TileSettings part. The factory and the metadata ids are pointers to const
    // on the live tile, so they go through RefTo separately.
    static_cast<TileSettings &>(data) = tile;
    data.spawnerFactory = RefTo(tile.spawnerFactory);
    for (const TileModel::MetaData &metaData : tile.metaData)
        data.metaData.push_back({RefTo(metaData.id), {metaData.values.begin(), metaData.values.end()}});
    return data;
}

}

// Leaves out the blocks contained in this one; only the whole-board Store adds those, one level
// deep.
BlockData BoardModel::Store(const BlockModel &block) const {
    BlockData data;
    StoreBlock(*this, block, data);
    return data;
}

StoredBoard BoardModel::Store() const {
    StoredBoard stored = StoredBoard::Empty(Size());
    ForEachBlock([&](BlockModel &block) {
        StoredBlock data;
        StoreBlock(*this, block, data);
        for (const BlockModel &contained : block.GetContainedBlocks())
            StoreBlock(*this, contained, data.containedBlocks.emplace_back());
        stored.SetBlock(block.cubeKey, &data);
    });
    for (TileModel &tile : Tiles()) {
        const TileData data = StoreTile(tile);
        // A tile that equals a default TileData is passed as null instead of as data.
        stored.SetTile(tile.gridKey, data == TileData() ? nullptr : &data);
    }
    return stored;
}

}
