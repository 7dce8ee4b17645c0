#pragma once

#include "MatchGame/Board/BoardDefinition.h"

namespace LevelEditor {

class PexlarConfigBoardInspector;
struct BlockDefInfo;

// What the board editor's list of blocks says of a board: how many of each there may be, and what has to come with
// them. Without that list there is nothing to check.
class ElementChecks {
public:
    ElementChecks(const MatchGame::BoardModel &board, const std::string &context);

    void CheckLimits() const;
    // A configuration is there exactly if its blocks are. Those of factories are counted by the caller.
    void CheckConfigs(const DataAsset &mainAsset, const MatchGame::BoardStateDefinition &state,
                      int32_t factoryUsers) const;
    void CheckDepth() const;
    // What blocks on the board, or those that its spawners bring, have to have beside them.
    std::set<const DataAsset *> NeededAssets() const;

private:
    int32_t CountOnBoard(const MatchGame::BlockDefinition &definition) const;

    const MatchGame::BoardModel &board;
    const std::string &context;
    const PexlarConfigBoardInspector *const config;
};

}
