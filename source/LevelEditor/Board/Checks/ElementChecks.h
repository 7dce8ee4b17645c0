#pragma once

#include "MatchGame/Board/BoardDefinition.h"

namespace LevelEditor {

class PexlarConfigBoardInspector;
struct BlockDefInfo;

// Checks a board by the board editor's list of blocks: how many of each there may be, and what they need. Without that
// list there is nothing to check.
class ElementChecks {
public:
    ElementChecks(const MatchGame::BoardModel &board, const std::string &context);

    void CheckLimits() const;
    // Checks that the level has all types of configurations that its blocks need, and no others. factoryUsers is the
    // number of blocks that need factories.
    void CheckConfigs(const DataAsset &mainAsset, const MatchGame::BoardStateDefinition &state,
                      int32_t factoryUsers) const;
    void CheckDepth() const;
    // The shared assets that blocks need, both those on the board and those that its spawners create.
    std::set<const DataAsset *> NeededAssets() const;

private:
    int32_t CountOnBoard(const MatchGame::BlockDefinition &definition) const;

    const MatchGame::BoardModel &board;
    const std::string &context;
    const PexlarConfigBoardInspector *const config;
};

}
