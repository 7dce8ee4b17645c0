/*
 * Turns and mirrors single blocks in three ways: by exchanging block and variant names, by
 * changing a display flag that stands for one direction, or by moving the bits of a flag that
 * combines several sides. The tables describe a quarter turn clockwise, and larger turns repeat
 * it. Callers must go on with the returned block, since a changed block name leads to a new model;
 * the two flag encodings change the block in place. The name tables are derived data, so
 * Initialize has to run before names are turned, and again after the quartets or path names
 * change.
 */
#include "LevelEditor/Board/BlockTransformators.h"

#include "Foundation/Errors.h"
#include "Foundation/Format.h"
#include "LevelEditor/Board/BoardDrawing.h"

#include <bit>

namespace LevelEditor {

using MatchGame::BlockDefinition;
using MatchGame::BlockModel;
using MatchGame::BoardModel;
using MatchGame::Variant;
using MatchGame::VariantDefinition;
using MirrorKind = MatchGame::AbstractsConfig::Mirror;

// Accepts exactly the three real turns, so 0, 360 and negative angles throw. 270 gives 3 quarter
// turns.
int32_t BlockTransformator::NumberOfClockwiseRotations(int32_t degrees) {
    if (degrees != 90 && degrees != 180 && degrees != 270)
        throw OutOfRangeError(Format("degrees: a board can't be turned by {0}", degrees));
    return degrees / 90;
}

// --- Block and variant names ---

void TransformationMap::Initialize() {
    // Cleared first, so that a repeated Initialize leaves no names of earlier settings.
    Rotate90.clear();
    MirrorHorizontally.clear();
    MirrorVertically.clear();
    // Mirroring twice gives the start again, so each pair is entered in both directions.
    const auto exchange = [](Names &names, const std::string &one, const std::string &other) {
        names[one] = other;
        names[other] = one;
    };
    // One step clockwise leads from Left to Up, Right, Down and back to Left. If a name occurs in
    // several entries, the last one wins.
    for (const DirectionMapping &names : quartets) {
        Rotate90[names.Left] = names.Up;
        Rotate90[names.Up] = names.Right;
        Rotate90[names.Right] = names.Down;
        Rotate90[names.Down] = names.Left;
        exchange(MirrorHorizontally, names.Left, names.Right);
        exchange(MirrorVertically, names.Up, names.Down);
    }
    // Turning moves both words of a name: down becomes left and right becomes down, so downRight
    // becomes leftDown. This gives two separate cycles of four, one from downRight and one from
    // downLeft, and no rotation leads from one to the other.
    for (const PathLike &names : pathLikes) {
        Rotate90[names.downRightVariant] = names.leftDownVariant;
        Rotate90[names.leftDownVariant] = names.upLeftVariant;
        Rotate90[names.upLeftVariant] = names.rightUpVariant;
        Rotate90[names.rightUpVariant] = names.downRightVariant;
        Rotate90[names.downLeftVariant] = names.leftUpVariant;
        Rotate90[names.leftUpVariant] = names.upRightVariant;
        Rotate90[names.upRightVariant] = names.rightDownVariant;
        Rotate90[names.rightDownVariant] = names.downLeftVariant;
        // Mirroring changes just one word and keeps the order of the two, so downRight becomes
        // upRight and not rightUp. Each of these pairs joins the two cycles of the rotation.
        exchange(MirrorVertically, names.downRightVariant, names.upRightVariant);
        exchange(MirrorVertically, names.downLeftVariant, names.upLeftVariant);
        exchange(MirrorVertically, names.leftDownVariant, names.leftUpVariant);
        exchange(MirrorVertically, names.rightUpVariant, names.rightDownVariant);
        exchange(MirrorHorizontally, names.downRightVariant, names.downLeftVariant);
        exchange(MirrorHorizontally, names.upRightVariant, names.upLeftVariant);
        exchange(MirrorHorizontally, names.leftDownVariant, names.rightDownVariant);
        exchange(MirrorHorizontally, names.leftUpVariant, names.rightUpVariant);
    }
}

// A name without an entry is returned unchanged, so blocks that look the same in all directions
// need no entry.
static std::string Lookup(const TransformationMap::Names &names, std::string_view name) {
    const auto found = names.find(name);
    return found == names.end() ? std::string(name) : found->second;
}

void BlockAndVariantTransformator::Initialize() {
    blockTransformations.Initialize();
    variantTransformations.Initialize();
}

std::string BlockAndVariantTransformator::Rotate(std::string_view name, int32_t degrees, const TransformationMap &map) {
    std::string turned(name);
    // Each step looks up the result of the one before: 180 degrees takes a quartet's Left to Up
    // and then to Right.
    for (int32_t times = NumberOfClockwiseRotations(degrees); times > 0; times--)
        turned = Lookup(map.Rotate90, turned);
    return turned;
}

std::string BlockAndVariantTransformator::Mirror(std::string_view name, MirrorKind mirror,
                                                 const TransformationMap &map) {
    // Every kind other than Vertical is treated as horizontal.
    return Lookup(mirror == MirrorKind::Vertical ? map.MirrorVertically : map.MirrorHorizontally, name);
}

static const VariantDefinition *FindVariant(const BlockDefinition &definition, std::string_view name) {
    for (const Ref<VariantDefinition> &variant : definition.VariantDefinitions()) {
        if (variant && variant->Name() == name)
            return variant.Get();
    }
    return nullptr;
}

// Works out both new names first, then looks for the block's definition on the board. If the board
// doesn't know the new block name, the block is returned as it was, with its variant unchanged
// too. The model is replaced only if the block name differs; a different variant name alone just
// changes the primary variant's definition.
template <typename F>
BlockModel &BlockAndVariantTransformator::Transform(BoardModel &board, BlockModel &block, F &&newName) const {
    // An empty map means that this kind of name isn't transformed at all, so newName isn't called.
    const auto nameBy = [&](const TransformationMap &map, std::string_view name) {
        return map.IsEmpty() ? std::string(name) : newName(name, map);
    };
    const Variant *const primary = block.TryGetPrimaryVariant();
    // The name is copied before the model may be replaced. From then on, primary is only tested
    // for null.
    const std::string variantName = primary ? nameBy(variantTransformations, primary->name.Text()) : "";
    const std::string blockName = nameBy(blockTransformations, block.name.Text());
    const BlockDefinition *const definition = board.GetBlockDefinition(MatchGame::NameId(blockName));
    if (!definition)
        return block;
    BlockModel *turned = &block;
    if (blockName != block.name.Text()) {
        // The new model starts from the stored form of the whole block, with just the definition
        // exchanged, so the rest of what WholeOf returns is carried over.
        MatchGame::StoredBlock like = BoardDrawing::WholeOf(board, block);
        like.blockDefinition = const_cast<BlockDefinition *>(definition);
        turned = &definition->CreateModel(like, board);
    }
    // The variant is searched in the new block's definition. If that has no variant of this name,
    // the model keeps the one it has.
    if (const VariantDefinition *const variant = primary ? FindVariant(*definition, variantName) : nullptr)
        turned->TryGetPrimaryVariant()->SyncDefinition(*variant);
    return *turned;
}

BlockModel &BlockAndVariantTransformator::Rotate(BoardModel &board, BlockModel &block, int32_t degrees) {
    return Transform(board, block,
                     [&](std::string_view name, const TransformationMap &map) { return Rotate(name, degrees, map); });
}

BlockModel &BlockAndVariantTransformator::Mirror(BoardModel &board, BlockModel &block, MirrorKind mirror) {
    return Transform(board, block,
                     [&](std::string_view name, const TransformationMap &map) { return Mirror(name, mirror, map); });
}

// --- Display flags: one direction ---

using Eight = DisplayFlagsTransformationIncrementalEncoding;

static constexpr auto N8 = Eight::Direction::N, S8 = Eight::Direction::S, E8 = Eight::Direction::E,
                      W8 = Eight::Direction::W, NE8 = Eight::Direction::NE, NW8 = Eight::Direction::NW,
                      SE8 = Eight::Direction::SE, SW8 = Eight::Direction::SW;

// The entry at a direction's number is the direction it becomes, in the order N, S, E, W, NE, NW,
// SE, SW. So N turns to E, E to S, and NW to NE. The order of the Direction values and of these
// three tables must match.
const Eight::Mapping Eight::Rotate90Mapping{E8, W8, S8, N8, SE8, NE8, SW8, NW8};
const Eight::Mapping Eight::MirrorHorizontal{S8, N8, E8, W8, SE8, SW8, NE8, NW8};
const Eight::Mapping Eight::MirrorVertical{N8, S8, W8, E8, NW8, NE8, SW8, SE8};

// A direction is stored as one bit among the lowest eight. Zero and values from 256 on stand for
// no direction and are left alone by both Rotate and Mirror.
static bool HasDirection(uint64_t flag) { return flag != 0 && flag < 256; }
// Gives the number of the highest set bit: flag 4 has a bit width of 3, so its direction is number
// 2, which is E.
static Eight::Direction DirectionOf(uint64_t flag) { return Eight::Direction(std::bit_width(flag) - 1); }

Eight::Direction Eight::Rotate90(Direction direction, int32_t times) {
    for (; times > 0; times--)
        direction = Rotate90Mapping[size_t(direction)];
    return direction;
}

uint64_t Eight::MirrorDisplayFlag(uint64_t flag, MirrorKind mirror) {
    if (!HasDirection(flag))
        return flag;
    // The tables here are named by the axis that stays: MirrorHorizontal exchanges N and S, which
    // is what MirrorKind::Vertical asks for. The tables for several sides further down are named
    // by the direction of the exchange, so there the names match.
    const Mapping &mapping = mirror == MirrorKind::Vertical ? MirrorHorizontal : MirrorVertical;
    return DirectionToDisplayFlag(mapping[size_t(DirectionOf(flag))]);
}

BlockModel &Eight::Rotate(BoardModel &, BlockModel &block, int32_t degrees) {
    for (Variant &variant : block.variants) {
        const int32_t times = NumberOfClockwiseRotations(degrees);
        if (HasDirection(variant.displayFlag))
            variant.SetDisplay(DirectionToDisplayFlag(Rotate90(DirectionOf(variant.displayFlag), times)));
    }
    return block;
}

BlockModel &Eight::Mirror(BoardModel &, BlockModel &block, MirrorKind mirror) {
    for (Variant &variant : block.variants)
        variant.SetDisplay(MirrorDisplayFlag(variant.displayFlag, mirror));
    return block;
}

// --- Display flags: several sides ---

using Sides = DisplayFlagsTransformatorBinaryEncoding;

static constexpr auto N4 = Sides::Direction::N, S4 = Sides::Direction::S, E4 = Sides::Direction::E,
                      W4 = Sides::Direction::W;

// Here the Direction values are flags to be combined, not numbers as in the encoding above. The
// position in the table is the bit of the old side, in the order N, S, E, W, and the entry is the
// flag of the new side.
const Sides::Mapping Sides::Rotate90Mapping{E4, W4, S4, N4};
const Sides::Mapping Sides::MirrorHorizontal{N4, S4, W4, E4};
const Sides::Mapping Sides::MirrorVertical{S4, N4, E4, W4};

// Moves each set side on its own and combines the results. For a quarter turn, N and E (bits 0 and
// 2, flag 5) become E and S, which is flag 6. Bits beyond the table's sides are dropped, and 0
// stays 0.
static uint64_t Map(uint64_t flag, const Sides::Mapping &mapping) {
    uint64_t mapped = 0;
    for (size_t side = 0; side < mapping.size(); side++) {
        if (flag >> side & 1)
            mapped |= uint64_t(mapping[side]);
    }
    return mapped;
}

BlockModel &Sides::Rotate(BoardModel &, BlockModel &block, int32_t degrees) {
    for (Variant &variant : block.variants) {
        uint64_t flag = variant.displayFlag;
        // The turns are made on a local copy, so SetDisplay gets only the final flag and no stage
        // in between.
        for (int32_t times = NumberOfClockwiseRotations(degrees); times > 0; times--)
            flag = Map(flag, Rotate90Mapping);
        variant.SetDisplay(flag);
    }
    return block;
}

BlockModel &Sides::Mirror(BoardModel &, BlockModel &block, MirrorKind mirror) {
    for (Variant &variant : block.variants)
        variant.SetDisplay(
            Map(variant.displayFlag, mirror == MirrorKind::Horizontal ? MirrorHorizontal : MirrorVertical));
    return block;
}

// --- Descriptions ---

void TransformationMap::DirectionMapping::Describe(TypeDescription<DirectionMapping> type) {
    using Self = DirectionMapping;
    type.Fields<&Self::Up, &Self::Down, &Self::Left, &Self::Right>();
}
void TransformationMap::PathLike::Describe(TypeDescription<PathLike> type) {
    using Self = PathLike;
    type.Fields<&Self::downRightVariant, &Self::leftDownVariant, &Self::upLeftVariant, &Self::rightUpVariant,
                &Self::downLeftVariant, &Self::leftUpVariant, &Self::upRightVariant, &Self::rightDownVariant>();
}
void TransformationMap::Describe(TypeDescription<TransformationMap> type) {
    // Only the quartets and path names are described. The three lookup maps follow from them in
    // Initialize.
    type.Fields<&TransformationMap::quartets, &TransformationMap::pathLikes>();
}

void BlockAndVariantTransformator::Describe(TypeDescription<BlockAndVariantTransformator> type) {
    using Self = BlockAndVariantTransformator;
    type.Base<BlockTransformator>().Fields<&Self::blockTransformations, &Self::variantTransformations>();
}
DESCRIBED_TYPE(BlockAndVariantTransformator, "LevelEditor.BlockAndVariantTransformator")

void Eight::Describe(TypeDescription<Eight> type) { type.Base<BlockTransformator>(); }
// The encoding adds no fields to its base: its tables are constants, so unlike the name tables
// they need no Initialize.
DESCRIBED_TYPE(DisplayFlagsTransformationIncrementalEncoding,
               "LevelEditor.DisplayFlagsTransformationIncrementalEncoding")

void Sides::Describe(TypeDescription<Sides> type) { type.Base<BlockTransformator>(); }
DESCRIBED_TYPE(DisplayFlagsTransformatorBinaryEncoding, "LevelEditor.DisplayFlagsTransformatorBinaryEncoding")

}
