#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"

// Finders of the moves that a player could make, for hints and for automatic players.
namespace MatchGame {

class IMovesHelper {
public:
    virtual ~IMovesHelper() = default;
    // Replaces the content of the list. A move has two cells to swap, or one cell twice for a tap.
    virtual void FindBlocks(const BoardModel &board, std::vector<MatchMaker::Move> &moves) = 0;
    std::vector<MatchMaker::Move> FindBlocks(const BoardModel &board) {
        std::vector<MatchMaker::Move> moves;
        FindBlocks(board, moves);
        return moves;
    }
};

// Finds all swaps and taps that make a match, set off a combo, or break a block that needs no match.
class AvailableBoardMovesHelper final : public IMovesHelper {
public:
    struct Settings : MatchRules {
        Ref<BoardDepthId> depthId;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit AvailableBoardMovesHelper(const Settings &settings)
        : settings(settings), matchMaker(DepthOf(settings.depthId)), combos(settings.matchCombos) {}
    using IMovesHelper::FindBlocks;
    void FindBlocks(const BoardModel &board, std::vector<MatchMaker::Move> &moves) override;

private:
    const Settings &settings;
    MatchMaker matchMaker;
    MatchCombos combos;
    // The shapes that match. Chosen for the first board, and kept for later ones.
    const MatchShapesDefinition *shapes = nullptr;
};

// What counts as a group, on boards where groups are tapped away.
struct CollapseConfigDefinition {
    struct CollapseGroupDefinition {
        int32_t numRequired = 0;
        std::string stampKey;
        std::vector<Ref<BlockDefinition>> breakers;
        static void Describe(TypeDescription<CollapseGroupDefinition> type);
    };

    int32_t minimumBlocks = 0;
    std::vector<CollapseGroupDefinition> collapseGroup;
    static void Describe(TypeDescription<CollapseConfigDefinition> type);
};

// Finds all taps that do something: on large enough groups, and on specials. The second cell of such a move is (-1,
// -1).
class AvailableCollapseMovesHelper final : public IMovesHelper {
public:
    struct Settings {
        std::vector<Ref<BlockDefinition>> collapseBreakers;
        CollapseConfigDefinition collapseConfig;
        Ref<BoardDepthId> depthId;
        static void Describe(TypeDescription<Settings> type);
    };

    explicit AvailableCollapseMovesHelper(const Settings &settings)
        : settings(settings), matchMaker(DepthOf(settings.depthId)) {}
    using IMovesHelper::FindBlocks;
    void FindBlocks(const BoardModel &board, std::vector<MatchMaker::Move> &moves) override {
        moves = Find(board, false);
    }
    std::vector<MatchMaker::Move> GetSpecialMoves(const BoardModel &board) { return Find(board, true); }

private:
    std::vector<MatchMaker::Move> Find(const BoardModel &board, bool onlySpecials);

    const Settings &settings;
    MatchMaker matchMaker;
};

// Creates helpers with the settings of this asset, which must outlast them.
template <typename Helper>
class MovesHelperDefinitionOf : public NamedAsset {
public:
    typename Helper::Settings settings;

    std::unique_ptr<Helper> Create() const { return std::make_unique<Helper>(settings); }
    static void Describe(TypeDescription<MovesHelperDefinitionOf> type) {
        type.template Base<NamedAsset>().template Field<&MovesHelperDefinitionOf::settings>("settings");
    }
};
using AvailableBoardMovesHelperDefinition = MovesHelperDefinitionOf<AvailableBoardMovesHelper>;
using AvailableCollapseMovesHelperDefinition = MovesHelperDefinitionOf<AvailableCollapseMovesHelper>;

}
