#pragma once

#include "LevelEditor/Board/BoardElementInfo.h"

#include <array>

namespace LevelEditor {

// Maps names of blocks or variants to the names that replace them when a board is turned or mirrored. Names that aren't
// listed stay.
struct TransformationMap {
    // One name for each direction. A block that is only horizontal or vertical has the same name for two directions.
    struct DirectionMapping {
        std::string Up, Down, Left, Right;
        static void Describe(TypeDescription<DirectionMapping> type);
    };
    // The variants for the corners of a path, each named after the directions before and after the corner. The first
    // four turn counterclockwise.
    struct PathLike {
        std::string downRightVariant, leftDownVariant, upLeftVariant, rightUpVariant;
        std::string downLeftVariant, leftUpVariant, upRightVariant, rightDownVariant;
        static void Describe(TypeDescription<PathLike> type);
    };
    using Names = std::map<std::string, std::string, std::less<>>;

    std::vector<DirectionMapping> quartets;
    std::vector<PathLike> pathLikes;

    // Maps from old names to new ones, which Initialize makes from quartets and pathLikes.
    Names Rotate90;
    Names MirrorHorizontally;
    Names MirrorVertically;

    void Initialize();
    bool IsEmpty() const { return quartets.empty() && pathLikes.empty(); }
    static void Describe(TypeDescription<TransformationMap> type);
};

// Turns and mirrors blocks that have a variant, or a block definition, for each direction.
class BlockAndVariantTransformator final : public BlockTransformator {
public:
    using BlockModel = MatchGame::BlockModel;
    using BoardModel = MatchGame::BoardModel;
    using MirrorKind = MatchGame::AbstractsConfig::Mirror;

    TransformationMap blockTransformations;
    TransformationMap variantTransformations;

    void Initialize() override;
    BlockModel &Rotate(BoardModel &board, BlockModel &block, int32_t degrees) override;
    BlockModel &Mirror(BoardModel &board, BlockModel &block, MirrorKind mirror) override;
    static std::string Mirror(std::string_view name, MirrorKind mirror, const TransformationMap &map);
    static std::string Rotate(std::string_view name, int32_t degrees, const TransformationMap &map);

    static void Describe(TypeDescription<BlockAndVariantTransformator> type);

private:
    template <typename F>
    BlockModel &Transform(BoardModel &board, BlockModel &block, F &&newName) const;
};

// Turns and mirrors variants whose display flag is one of eight directions.
class DisplayFlagsTransformationIncrementalEncoding final : public BlockTransformator {
public:
    enum class Direction : int32_t { N, S, E, W, NE, NW, SE, SW };
    using Mapping = std::array<Direction, 8>;
    using BlockModel = MatchGame::BlockModel;
    using BoardModel = MatchGame::BoardModel;
    using MirrorKind = MatchGame::AbstractsConfig::Mirror;

    // The new direction for each Direction, in the enum's order. MirrorHorizontal keeps E and W, MirrorVertical N and
    // S.
    static const Mapping Rotate90Mapping;
    static const Mapping MirrorHorizontal;
    static const Mapping MirrorVertical;

    static constexpr uint64_t DirectionToDisplayFlag(Direction direction) { return uint64_t(1) << int32_t(direction); }
    static Direction Rotate90(Direction direction, int32_t times);
    static uint64_t MirrorDisplayFlag(uint64_t flag, MirrorKind mirror);

    BlockModel &Rotate(BoardModel &board, BlockModel &block, int32_t degrees) override;
    BlockModel &Mirror(BoardModel &board, BlockModel &block, MirrorKind mirror) override;

    static void Describe(TypeDescription<DisplayFlagsTransformationIncrementalEncoding> type);
};

// Turns and mirrors variants whose display flag is a set of sides.
class DisplayFlagsTransformatorBinaryEncoding final : public BlockTransformator {
public:
    enum class Direction : int32_t { N = 1, S = 2, E = 4, W = 8 };
    // The new directions for N, S, E and W.
    using Mapping = std::array<Direction, 4>;
    using BlockModel = MatchGame::BlockModel;
    using BoardModel = MatchGame::BoardModel;
    using MirrorKind = MatchGame::AbstractsConfig::Mirror;

    static const Mapping Rotate90Mapping;
    static const Mapping MirrorHorizontal;
    static const Mapping MirrorVertical;

    BlockModel &Rotate(BoardModel &board, BlockModel &block, int32_t degrees) override;
    BlockModel &Mirror(BoardModel &board, BlockModel &block, MirrorKind mirror) override;

    static void Describe(TypeDescription<DisplayFlagsTransformatorBinaryEncoding> type);
};

}
