/*
 * Carries blocks one cell along closed chains of belt pieces. SetUp lists the pieces, and
 * WalkGroup gives each its successor and a group id, or INVALID_GROUP_ID if its chain comes to an
 * end. Apply then works in three passes: it gathers a Ride for each carried block or gap, lets
 * Carry put down, replace or remove the blocks, and has RemoveLeftovers clear up what lost its
 * place. Piece::next is an index into state.pieces, so the list is only ever rebuilt as a whole.
 */
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Movers/PathOrientation.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// Returns the neighbouring cell from which blocks slide onto this piece of belt; nullopt for a cap, the end of a belt.
// Blocks that a link (ConveyorBeltData) brings from elsewhere are shown coming from that cell, too.
std::optional<Vector3> EntryPointOf(const BlockModel &belt, int depth) {
    using enum Directions::Key;
    // Each way of arriving has three variants: straight on, and two corners.
    static constexpr Directions::Key arrivals[] = {N, S, W, E};
    if (!IsInside(belt.VariantIndex(), static_cast<int>(PathOrientation::Key::UpCap)))
        return std::nullopt;
    // The block arrives by moving in this direction, so it comes from the cell on the opposite
    // side. Variant 9 gives 9 / 3 = 3, east: a piece in column 0 is entered from column -1.
    return Vector3(Vector3Int(belt.GridKey() - Directions::GetVector(arrivals[belt.VariantIndex() / 3]), depth));
}

}

// --- Chains of belt pieces ---

void ConveyorBelt::Initialize() {
    // Must come before SetUp, which follows the links in the config.
    state.config = Board().TryGetDefinitionOfType<ConveyorBeltConfigDefinition>();
    SetUp(GatherPieces());
}

void ConveyorBelt::OnDirtyBoard() {
    const Blocks belts = GatherPieces();
    const auto isKnown = [&](const BlockModel *belt) {
        return std::ranges::find(state.pieces, belt->Id(), &Piece::block) != state.pieces.end();
    };
    // The same number of belts, each of them known, means that the set is unchanged and the groups
    // can stay.
    if (belts.size() != state.pieces.size() || !std::ranges::all_of(belts, isKnown))
        SetUp(belts);
}

Blocks ConveyorBelt::GatherPieces() const {
    Blocks belts;
    for (const Ref<BlockDefinition> &kind : settings.conveyorBelts)
        Board().GetBlocksWithName(IdOf(kind), belts);
    return belts;
}

void ConveyorBelt::SetUp(const Blocks &belts) {
    state.pieces.clear();
    for (const BlockModel *belt : belts)
        state.pieces.push_back({belt->Id(), belt->GridKey()});

    // Ids count up from 1, since 0 and -1 are taken by UNASSIGNED_GROUP_ID and INVALID_GROUP_ID.
    int32_t nextGroupId = 1;
    const auto walkFrom = [&](int32_t index) {
        if (index >= 0 && state.pieces[index].groupId == UNASSIGNED_GROUP_ID)
            WalkGroup(index, nextGroupId++);
    };
    // Walks from linked cells go first. A ring closed by a link thus gets a group of its own
    // before a run that leads into it is walked, and that run can be held without stopping the
    // ring.
    if (state.config) {
        for (const ConveyorBeltData &link : state.config->data)
            walkFrom(IndexAt(link.fromGridKey));
    }
    for (int32_t index = 0; index < std::ssize(state.pieces); index++)
        walkFrom(index);
    isEnabled = std::ranges::any_of(state.pieces, [](const Piece &piece) { return piece.groupId > 0; });
}

// Follows the chain until it finds no next piece or one that already has a group. A to B to A ends
// at A, which has this groupId, so the group stands; so does a run into another valid group. If
// the chain stops, or runs into an invalid group, all its pieces become invalid. In a valid group,
// next is therefore never -1.
void ConveyorBelt::WalkGroup(int32_t start, int32_t groupId) {
    int32_t index = start;
    while (index >= 0 && state.pieces[index].groupId == UNASSIGNED_GROUP_ID) {
        Piece &piece = state.pieces[index];
        const BlockModel &belt = *Board().Find(piece.block);
        const BlockModel *next = GetConveyorBelt(GetTargetKey(belt), &belt);
        // Marking the piece before moving on is what ends the walk in a ring.
        piece.groupId = groupId;
        index = piece.next = next ? IndexAt(next->GridKey()) : -1;
    }
    if (index >= 0 && state.pieces[index].groupId != INVALID_GROUP_ID)
        return;
    for (Piece &piece : state.pieces) {
        if (piece.groupId == groupId)
            piece.groupId = INVALID_GROUP_ID;
    }
}

int32_t ConveyorBelt::IndexAt(const Vector2Int &gridKey) const {
    auto index = static_cast<int32_t>(state.pieces.size()) - 1;
    while (index >= 0 && state.pieces[index].gridKey != gridKey)
        index--;
    return index;
}

const ConveyorBeltData *ConveyorBelt::LinkFrom(const Vector2Int &gridKey) const {
    if (!state.config)
        return nullptr;
    const std::vector<ConveyorBeltData> &links = state.config->data;
    // The search runs backwards so that the later of two links from one cell is found.
    const auto link = std::ranges::find(links.rbegin(), links.rend(), gridKey, &ConveyorBeltData::fromGridKey);
    return link != links.rend() ? &*link : nullptr;
}

BlockModel *ConveyorBelt::GetConveyorBelt(const Vector2Int &gridKey, const BlockModel *checkPrevBelt) const {
    const int32_t index = IndexAt(gridKey);
    BlockModel *belt = index >= 0 ? Board().Find(state.pieces[index].block) : nullptr;
    // A link may join any two cells, so the directions of the pieces only have to match where
    // there is none.
    const bool fits =
        !checkPrevBelt || LinkFrom(checkPrevBelt->GridKey()) || PathOrientation::CanLink(checkPrevBelt, belt);
    return fits ? belt : nullptr;
}

Vector2Int ConveyorBelt::GetTargetKey(const BlockModel &belt) const {
    const ConveyorBeltData *link = LinkFrom(belt.GridKey());
    return link ? link->toGridKey : PathOrientation::GetTargetKey(belt);
}

// Returns null while no chain can move, and also when there is no belt piece on the tile or on the
// cell it leads to.
const TileModel *ConveyorBelt::GetConveyorTarget(const TileModel &tile) const {
    const BlockModel *belt = isEnabled ? GetConveyorBelt(tile.gridKey) : nullptr;
    const BlockModel *target = belt ? GetConveyorBelt(GetTargetKey(*belt)) : nullptr;
    return target ? &Board().GetTileModel(*target) : nullptr;
}

// --- Carrying blocks ---

bool ConveyorBelt::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    // Starts with the invalid id, so the test below skips open chains as well as held ones. If a
    // piece of group 2 is held, the list is {-1, 2} and group 1 still moves.
    unmovableGroupIds.assign(1, INVALID_GROUP_ID);
    for (const Piece &piece : state.pieces) {
        if (IsHeld(piece))
            unmovableGroupIds.push_back(piece.groupId);
    }
    // All blocks are picked up before the first is put down.
    rides.clear();
    // If blocks were put down in this loop, a later piece could pick up the same block again and
    // carry it two cells.
    for (const Piece &piece : state.pieces) {
        if (std::ranges::count(unmovableGroupIds, piece.groupId) > 0)
            continue;
        queue.Enqueue<AnimateBlock>(InParallel, *Board().Find(piece.block), 0u, settings.animMove.Get(), false);
        GatherRides(piece);
    }
    discarded.clear();
    displaced.clear();
    for (const Ride &ride : rides)
        Carry(ride, queue);
    RemoveLeftovers(queue);
    // Gaps count as rides too, so this can be true although no block has moved.
    return !rides.empty();
}

// One block that can't be moved, at any carried depth, is enough. The tile is asked even where
// there is no block, so an empty cell can hold the belt as well.
bool ConveyorBelt::IsHeld(const Piece &piece) const {
    return std::ranges::any_of(settings.moveDepthIds, [&](const Ref<BoardDepthId> &depthId) {
        if (!depthId)
            return false;
        const Vector3Int cubeKey(piece.gridKey, depthId->depth);
        BlockModel *block = Board().TryGetBlockModel(cubeKey);
        return (block && !Board().CanMoveOnObjectMovers(*block)) ||
               !Board().GetBoolFromTileModel(cubeKey, Properties::Key::MovableObjectMovers);
    });
}

void ConveyorBelt::GatherRides(const Piece &piece) {
    for (const Ref<BoardDepthId> &depthId : settings.moveDepthIds) {
        const Vector3Int cubeKey(piece.gridKey, DepthOf(depthId));
        if (!depthId || !Board().HasKey(cubeKey))
            continue;
        BlockModel *block = Board().GetBlockModel(cubeKey, true);
        // Gaps matter only at the mechanic's own depth, where a link's factory can fill them.
        // Using next as an index relies on the group being valid.
        if (block || cubeKey.z == Depth())
            rides.push_back({block, Board().Find(piece.block), Board().Find(state.pieces[piece.next].block)});
    }
}

// A link only replaces or removes blocks where the belt jumps, not where it leads to the cell the
// piece points at anyway. There, a gap with a factory is filled, and a block that may despawn is
// replaced, or just removed if there is only emptySpawner. With neither, the block is carried over
// to the link's target.
void ConveyorBelt::Carry(const Ride &ride, Queue &queue) {
    const bool isConnected = PathOrientation::AreConnected(ride.origin, ride.target);
    const ConveyorBeltData *link = isConnected ? nullptr : LinkFrom(ride.origin->GridKey());
    if (link && (!ride.block || MayDespawn(*ride.block, *link))) {
        BlockModelFactory *factory =
            Board().GetBlockModelFactory(link->factoryDefinition.Get(), {FactoryOwner::Kind::Block, ride.origin->key});
        if (factory || link->emptySpawner) {
            if (ride.block)
                Discard(*ride.block, queue);
            // Create() may return null. The old block is gone even then, and nothing is put down
            // for this ride.
            if (BlockModel *created = factory ? factory->Create() : nullptr)
                Place(*created, ride, true, queue);
            return;
        }
    }
    if (ride.block)
        Place(*ride.block, ride, false, queue);
}

bool ConveyorBelt::MayDespawn(BlockModel &block, const ConveyorBeltData &link) const {
    // neverDespawnable is tested apart from the other two conditions, so it also overrules
    // despawnable.
    return block.Depth() == Depth() && Board().GetBool(block, Properties::Key::Breakable) &&
           !ContainsName(settings.neverDespawnable, block.name) &&
           (link.allowDespawnAll || ContainsName(settings.despawnable, block.name));
}

void ConveyorBelt::Place(BlockModel &block, const Ride &ride, bool isCreated, Queue &queue) {
    const Vector3Int cubeKey(ride.target->GridKey(), isCreated ? Depth() : block.Depth());
    // This block may yet be put down by its own ride, so whether it is left over can only be told
    // after the last one.
    if (BlockModel *former = Board().GetBlockModel(cubeKey))
        displaced.push_back(former);
    Board().SetBlockModel(cubeKey, &block);
    if (isCreated)
        simulator->ShowCreatedBlock(block, queue, InParallel, {});
    // The board is up to date by now; the rest only serves the view.
    if (!queue.IsWanted())
        return;
    MoveBlock::Options options{.tweenPrototype = settings.blockTween.Get(),
                               .maskInteraction = MoveBlock::VisibleInsideMask};
    // After a jump, the view starts at the cell next to the target instead of crossing the board.
    if (!PathOrientation::AreConnected(ride.origin, ride.target))
        options.origin = EntryPointOf(*ride.target, cubeKey.z);
    queue.Enqueue<MoveBlock>(InParallel, block, 0u, options);
}

// Takes a block off the board without a break, so nothing is scored or collected.
void ConveyorBelt::Discard(BlockModel &block, Queue &queue) {
    // The block keeps its cell for now, because another ride may still put a block there.
    // RemoveLeftovers empties the cell if none did.
    discarded.push_back(&block);
    queue.Enqueue<DiscardBlockView>(InParallel, block, 0u);
}

void ConveyorBelt::RemoveLeftovers(Queue &queue) {
    // This loop has to be finished before the next one, in which Discard adds to the same list.
    for (const BlockModel *block : discarded) {
        if (Board().IsOnBoard(*block))
            Board().SetBlockModel(block->cubeKey, nullptr);
    }
    // If two chains lead to the same cell, the block that arrived later stays there, and the earlier one is discarded.
    for (BlockModel *block : displaced) {
        // The count keeps a block from being discarded twice, be it one that a link took off or
        // one that was displaced more than once.
        if (!Board().IsOnBoard(*block) && std::ranges::count(discarded, block) == 0)
            Discard(*block, queue);
    }
}

void ConveyorBeltData::Describe(TypeDescription<ConveyorBeltData> type) {
    type.Fields<&ConveyorBeltData::fromGridKey, &ConveyorBeltData::toGridKey, &ConveyorBeltData::allowDespawnAll,
                &ConveyorBeltData::emptySpawner, &ConveyorBeltData::factoryDefinition>();
}

void ConveyorBeltConfigDefinition::Shift(const Vector2Int &delta) {
    // LinkFrom and GetTargetKey use these as cells of the board, so both ends have to shift
    // together.
    for (ConveyorBeltData &link : data) {
        link.fromGridKey += delta;
        link.toGridKey += delta;
    }
}

void ConveyorBeltConfigDefinition::Describe(TypeDescription<ConveyorBeltConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>().Fields<&ConveyorBeltConfigDefinition::data>();
}
DESCRIBED_TYPE(ConveyorBeltConfigDefinition, "MatchGame.ConveyorBeltConfigDefinition")

void ConveyorBeltSettings::Describe(TypeDescription<ConveyorBeltSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&ConveyorBeltSettings::conveyorBelts, &ConveyorBeltSettings::despawnable,
                &ConveyorBeltSettings::neverDespawnable, &ConveyorBeltSettings::moveDepthIds,
                &ConveyorBeltSettings::blockTween, &ConveyorBeltSettings::animMove>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<ConveyorBelt>, "MatchGame.ConveyorBeltDefinition")

}
