#pragma once

#include "Engine/Services/IGameEvent.h"

#include <cstdint>
#include <map>
#include <string>

namespace MatchGame {

class BlockModel;
class BreakContext;

// The steps of a level's life and a few things on its board, as they are announced to the whole program.
struct LevelEvent : Norvex::IGameEvent {
    void Reset() override {}
};

struct EnterPlayGameBehaviour : LevelEvent {
    std::string Context;
    void Reset() override { *this = {}; }
};
struct ExitPlayGameBehaviour : LevelEvent {};

struct LevelLoadComplete : LevelEvent {
    int32_t levelId = 0;
    int32_t difficulty = 0;
    int32_t difficultyIndicator = 0;
    bool newEngine = false;
    void Reset() override {
        *this = {};
        difficulty = difficultyIndicator = -1;
    }
};
struct LevelUnloadComplete : LevelEvent {
    int32_t levelId = 0;
    void Reset() override { *this = {}; }
};
struct LevelDefinitionSetEvent : LevelEvent {};

// The level is to be won at once.
struct QuickWinLevel : LevelEvent {};
struct DebugMenuQuickWinLevel : LevelEvent {};

struct LevelEndEvent : LevelEvent {
    int32_t levelNumber = -1;
    int32_t levelDifficulty = 0;
    void Reset() override {
        levelNumber = -1;
        levelDifficulty = 0;
    }
};
struct LevelPreLoseEvent : LevelEndEvent {};
struct LevelLoseEvent : LevelEndEvent {};
struct LevelQuitEvent : LevelEndEvent {};
struct LevelPreWinEvent : LevelEndEvent {
    bool isLevelingUp = false;
    bool isUnlockingIsland = false;
    int32_t currentScore = 0;
    int32_t attempts = 0;
    bool isCompletingIsland = false;
    void Reset() override { *this = {}; }
};
struct LevelWinEvent : LevelEndEvent {
    bool isLevelingUp = false;
    int32_t score = 0;
    int32_t stars = 0;
    bool hasDiamondStars = false;
    void Reset() override { *this = {}; }
};
struct LevelPostWinEvent : LevelEvent {};

struct LevelMoveConsume : LevelEvent {
    int32_t value = 0;
    void Reset() override { *this = {}; }
};

// An effector has come to its end: the block that fired it, the break that set it off, and the blocks it reached, by
// key.
struct BoardEffectorComplete : LevelEvent {
    const BlockModel *blockModel = nullptr;
    const BreakContext *breakContext = nullptr;
    std::map<int32_t, const BlockModel *> effectedBlocks;
    void Reset() override { *this = {}; }
};

struct InputStateChangeEvent : LevelEvent {
    int32_t InputStateFrom = 0;
    int32_t InputStateTo = 0;
    void Reset() override { *this = {}; }
};

struct DisableBoardHints : LevelEvent {};
struct EnableBoardHints : LevelEvent {};

}
