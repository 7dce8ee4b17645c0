#pragma once

#include "Engine/Services/IGameEvent.h"

#include <cstdint>
#include <map>
#include <string>

namespace MatchGame {

class BlockModel;
class BreakContext;

// All these events are sent to the whole program: how a level begins and ends, and a few things that happen on its
// board.

struct EnterPlayGameBehaviour : Norvex::GameEvent<EnterPlayGameBehaviour> {
    std::string Context;
};
struct ExitPlayGameBehaviour : Norvex::ContextlessEvent {};

struct LevelLoadComplete : Norvex::GameEvent<LevelLoadComplete> {
    int32_t levelId = 0;
    int32_t difficulty = 0;
    int32_t difficultyIndicator = 0;
    bool newEngine = false;
    void Reset() override {
        *this = {};
        difficulty = difficultyIndicator = -1;
    }
};
struct LevelUnloadComplete : Norvex::GameEvent<LevelUnloadComplete> {
    int32_t levelId = 0;
};
struct LevelDefinitionSetEvent : Norvex::ContextlessEvent {};

// Asks for the level to be won at once.
struct QuickWinLevel : Norvex::ContextlessEvent {};
// Asks the level's screen to report all goals as met, and then to send QuickWinLevel.
struct DebugMenuQuickWinLevel : Norvex::ContextlessEvent {};

template <typename Self>
struct LevelEndEvent : Norvex::GameEvent<Self> {
    int32_t levelNumber = -1;
    int32_t levelDifficulty = 0;
};
struct LevelPreLoseEvent : LevelEndEvent<LevelPreLoseEvent> {};
struct LevelLoseEvent : LevelEndEvent<LevelLoseEvent> {};
struct LevelQuitEvent : LevelEndEvent<LevelQuitEvent> {};
struct LevelPreWinEvent : LevelEndEvent<LevelPreWinEvent> {
    bool isLevelingUp = false;
    bool isUnlockingIsland = false;
    int32_t currentScore = 0;
    // The stars for the current score. The celebration may still add some.
    int32_t stars = 1;
    int32_t attempts = 0;
    bool isCompletingIsland = false;
};
struct LevelWinEvent : LevelEndEvent<LevelWinEvent> {
    bool isLevelingUp = false;
    int32_t score = 0;
    int32_t stars = 0;
    bool hasDiamondStars = false;
};
struct LevelPostWinEvent : Norvex::ContextlessEvent {};

struct LevelMoveConsume : Norvex::GameEvent<LevelMoveConsume> {
    int32_t value = 0;
};

// Sent when an effector has ended, with the block that fired it, the break that set it off, and the keys of the blocks
// that it reached.
struct BoardEffectorComplete : Norvex::GameEvent<BoardEffectorComplete> {
    const BlockModel *blockModel = nullptr;
    const BreakContext *breakContext = nullptr;
    std::map<int32_t, const BlockModel *> effectedBlocks;
};

struct InputStateChangeEvent : Norvex::GameEvent<InputStateChangeEvent> {
    int32_t InputStateFrom = 0;
    int32_t InputStateTo = 0;
};

// Sent when something other than the board's hints begins to show the player what to do, and when it ends.
struct DisableBoardHints : Norvex::ContextlessEvent {};
struct EnableBoardHints : Norvex::ContextlessEvent {};

}
