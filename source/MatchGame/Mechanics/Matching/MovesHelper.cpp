/*
 * Lists the moves that a player could make, in two ways. For boards with swaps, the work goes to
 * the MatchMaker with shapes that are chosen once. For boards where groups are tapped away, a scan
 * over the cells accepts listed breakers at once and other blocks by the size of their group.
 */
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void AvailableBoardMovesHelper::FindBlocks(const BoardModel &board, std::vector<MatchMaker::Move> &moves) {
    // The pointer is kept between calls, so the chosen set must live as long as this helper.
    if (!shapes)
        shapes = &settings.SelectShapes(board);
    moves.clear();
    matchMaker.FindMoves(board, *shapes, combos, moves);
}

std::vector<MatchMaker::Move> AvailableCollapseMovesHelper::Find(const BoardModel &board, bool onlySpecials) {
    const BoardServices &services = board.simulator ? board.simulator->Services() : BoardServices::Current();
    auto log = [&](const std::string &message) {
        services.LogInfo("AvailableCollapseMovesHelper", "FindBlocks", message);
    };
    std::vector<MatchMaker::Move> moves;
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        BlockModel *block = board.GetBlockModel(cell, DepthOf(settings.depthId), true);
        if (!block)
            continue;
        if (!onlySpecials)
            log("Find Block = " + block->name.Text() + " " + CellText(cell));
        const std::string place = block->name.Text() + " " + std::to_string(cell.x) + ", " + std::to_string(cell.y);
        // Breakers are accepted whatever surrounds them, so no group is counted for them.
        if (ContainsName(settings.collapseBreakers, block->name)) {
            log("SKIP " + place + "   Group Count = 0");
        } else {
            // Leaves before the group search, so that GetSpecialMoves returns breakers alone and
            // skips the costly part.
            if (onlySpecials)
                continue;
            // Each block starts a new search, so cells that an earlier block's group has covered
            // are counted again. A large group can thus give several moves, one for each cell that
            // is tried.
            matchMaker.StartSearch(board);
            const int32_t count = matchMaker.GetConnectedObjects(board, *block).Count();
            // A group of exactly minimumBlocks is enough: with 2, a count of 1 is skipped and a
            // count of 2 is listed.
            if (count < settings.collapseConfig.minimumBlocks)
                continue;
            log(place + "   Group Count = " + std::to_string(count));
        }
        moves.push_back({cell, Vector2Int(-1, -1)});
    }
    return moves;
}

void AvailableBoardMovesHelper::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::depthId>();
    // Adds the fields inherited from MatchRules, which the line above doesn't name.
    MatchRules::DescribeIn(type);
}
DESCRIBED_TYPE(AvailableBoardMovesHelperDefinition, "MatchGame.AvailableBoardMovesHelperDefinition")

void CollapseConfigDefinition::CollapseGroupDefinition::Describe(TypeDescription<CollapseGroupDefinition> type) {
    using Self = CollapseGroupDefinition;
    type.Fields<&Self::numRequired, &Self::stampKey, &Self::breakers>();
}
void CollapseConfigDefinition::Describe(TypeDescription<CollapseConfigDefinition> type) {
    type.Fields<&CollapseConfigDefinition::minimumBlocks, &CollapseConfigDefinition::collapseGroup>();
}
void AvailableCollapseMovesHelper::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::collapseBreakers, &Settings::collapseConfig, &Settings::depthId>();
}
DESCRIBED_TYPE(AvailableCollapseMovesHelperDefinition, "MatchGame.AvailableCollapseMovesHelperDefinition")

}
