/*
 * Stands in for a running level where a test needs only a few numbers or a board, not the game
 * itself. The test sets the public fields, and the overridden methods answer from them or with a
 * fixed value. Counts that no field feeds are 0.
 */
#pragma once

#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>
#include <string>

namespace Tarrowby {

// A level manager in the middle of a level, with one board or none.
struct OneBoardManager final : MatchGame::ILevelManager {
    SceneObject *LevelRoot() const override { return nullptr; }
    MatchGame::IBoardController *GetBoardController() const override { return board; }
    MatchGame::LevelState LevelStatus() const override { return MatchGame::LevelState::PLAYING; }
    // Loads nothing and doesn't run the action, so code that waits for it to be called won't go
    // on.
    void LoadLevel(const Action &) override {}
    static void Describe(TypeDescription<OneBoardManager> type) { type.Interface<MatchGame::ILevelManager>(); }
    // Not owned. It stays null until a test sets it, and the test must keep the board alive.
    MatchGame::IBoardController *board = nullptr;
};

// Counts that the test sets.
struct GivenCounts final : MatchGame::IBoardStatsCollector {
    // The key is the block, a slash and the variant, as in "Piece/Red". Looking up with find
    // leaves the map unchanged, and a pair that was not set counts as 0.
    int32_t GetBlocksCollectedByName(std::string_view block, std::string_view variant) const override {
        const auto found = broken.find(std::string(block) + "/" + std::string(variant));
        return found == broken.end() ? 0 : found->second;
    }
    int32_t GetBlocksSpawnedByName(std::string_view, std::string_view) const override { return spawnedOfEach; }
    // The comparison becomes 1 or 0, whatever the variant.
    int32_t GetBlocksTappedByName(std::string_view block, std::string_view) const override { return block == tapped; }
    int32_t GetDooberCollectedByName(std::string_view) const override { return 0; }
    int32_t GetCombosByName(std::string_view) const override { return 0; }
    int32_t GetNumBreakersCollected() const override { return 0; }
    int32_t TappablesTapped() const override { return 0; }
    int32_t CombosMade() const override { return 0; }
    int32_t MatchesMade() const override { return 0; }
    int32_t MatchSquaresMade() const override { return 0; }
    int32_t Match4sMade() const override { return 0; }
    int32_t MatchTLsMade() const override { return 0; }
    int32_t Match5sMade() const override { return 0; }
    int32_t Explosiveness() const override { return explosiveness; }
    void OnPower(std::string_view) override {}

    std::map<std::string, int32_t> broken;
    int32_t spawnedOfEach = 0;
    // The kind of block that was tapped once. No other was tapped.
    std::string tapped;
    int32_t explosiveness = 0;
};

}
