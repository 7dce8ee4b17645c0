/*
 * Tells the view of each tile block which of the eight cells around it hold the same kind of
 * block. FinalizeVisual and Apply send this for all tiles, while a break or a creation sends it
 * only for the tiles around the changed cell, and for a new tile itself. All paths end in
 * BuildNeighborsListAndSendCommand, which works out the flags and numbers the command.
 */
#include "MatchGame/Mechanics/Areas/TileMap.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

constexpr std::pair<Vector2Int, TileMap::Neighbors> possibleNeighbors[] = {
    {{-1, 1}, TileMap::Neighbors::TopLeft},     {{0, 1}, TileMap::Neighbors::Top},
    {{1, 1}, TileMap::Neighbors::TopRight},     {{1, 0}, TileMap::Neighbors::Right},
    {{1, -1}, TileMap::Neighbors::BottomRight}, {{0, -1}, TileMap::Neighbors::Bottom},
    {{-1, -1}, TileMap::Neighbors::BottomLeft}, {{-1, 0}, TileMap::Neighbors::Left}};

}

void TileMap::FinalizeVisual(Queue &queue) {
    if (isEnabled)
        BuildTileMap(queue);
}

bool TileMap::Apply(Queue &queue) {
    if (!isEnabled || !settings.enableApply)
        return false;
    BuildTileMap(queue);
    return true;
}

void TileMap::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    // The broken block is also passed as ignoreBlock. The board may still find it at this point,
    // and its neighbours would otherwise go on counting it.
    if (isEnabled && context.target && context.target->name == IdOf(settings.tileBlock) &&
        !simulator->GetBoolData(Simulator::DataKey::GameOver))
        UpdateNeighboringTiles(*context.target, queue, context.target, delay);
}

void TileMap::OnCreatedBlock(BlockModel &block, uint32_t delay, Queue &queue) {
    if (block.name != IdOf(settings.tileBlock) || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return;
    // A level can start without tiles, in which case Initialize leaves this false. The first tile
    // created turns the mechanic on.
    isEnabled = true;
    // The new tile and its neighbours change in one parallel queue, so that the surface doesn't
    // update piece by piece.
    Queue &together = simulator->NewQueue(Queue::Order::Parallel);
    BuildNeighborsListAndSendCommand(block, together, nullptr, delay);
    UpdateNeighboringTiles(block, together, nullptr, delay);
    queue.Enqueue(together, InSeries);
}

void TileMap::BuildTileMap(Queue &queue) {
    activeTiles.clear();
    Board().GetBlocksWithName(IdOf(settings.tileBlock), activeTiles);
    for (const BlockModel *tile : activeTiles)
        BuildNeighborsListAndSendCommand(*tile, queue, nullptr, 0);
}

void TileMap::UpdateNeighboringTiles(const BlockModel &origin, Queue &queue, const BlockModel *ignoreBlock,
                                     uint32_t delay) {
    // A neighbour's flags are built anew from all eight of its own cells, so the flag for this
    // offset isn't needed here.
    for (const auto &[offset, flag] : possibleNeighbors) {
        if (const BlockModel *neighbor = TileAt(origin, offset))
            BuildNeighborsListAndSendCommand(*neighbor, queue, ignoreBlock, delay);
    }
}

void TileMap::BuildNeighborsListAndSendCommand(const BlockModel &tile, Queue &queue, const BlockModel *ignoreBlock,
                                               uint32_t delay) {
    // The search for neighbours is skipped when nothing is recorded. NextOrder still runs below,
    // so the numbers in the state don't depend on recording.
    const Neighbors neighbors = queue.IsRecording() ? BuildNeighbors(tile, ignoreBlock) : Neighbors::None;
    queue.Enqueue<UpdateTileMapView>(InParallel, tile.key, Board().GetBlockDefinition(tile.name), neighbors,
                                     NextOrder(tile), delay);
}

const BlockModel *TileMap::TileAt(const BlockModel &origin, const Vector2Int &offset) const {
    const Vector3Int cubeKey = origin.cubeKey + Vector3Int(offset);
    const BlockModel *block = Board().HasKey(cubeKey) ? Board().GetBlockModel(cubeKey, true) : nullptr;
    return block && block->name == IdOf(settings.tileBlock) ? block : nullptr;
}

// Combines one flag for each neighbour found: tiles above and to the right give Top | Right, and a
// lone tile gives None.
TileMap::Neighbors TileMap::BuildNeighbors(const BlockModel &tile, const BlockModel *ignoreBlock) const {
    int neighbors = Neighbors::None;
    for (const auto &[offset, flag] : possibleNeighbors) {
        const BlockModel *neighbor = TileAt(tile, offset);
        if (neighbor && neighbor != ignoreBlock)
            neighbors |= flag;
    }
    return Neighbors(neighbors);
}

// Numbers the commands of each block separately: its first gets 0, the next 1, then 2.
int32_t TileMap::NextOrder(const BlockModel &tile) {
    using Order = TileMapState::Order;
    std::vector<Order> &orders = state.blockKeyOrderMap;
    const auto known = std::ranges::find(orders, tile.Id(), &Order::block);
    if (known != orders.end())
        return ++known->last;
    // Entries of blocks that are gone are removed only when a new block is added, which keeps the
    // list from growing without end.
    std::erase_if(orders, [&](const Order &order) { return !Board().Find(order.block); });
    orders.push_back({tile.Id(), 0});
    return 0;
}

void TileMapSettings::Describe(TypeDescription<TileMapSettings> type) {
    type.Base<MechanicSettings>().Fields<&TileMapSettings::tileBlock, &TileMapSettings::enableApply>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<TileMap>, "MatchGame.TileMapDefinition")

}
