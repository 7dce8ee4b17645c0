/*
 * Fills in the commands that move, swap, shuffle and teleport block views. Each Set passes the
 * delay to its base class, with the block if there is just one, and then stores its own arguments.
 * Since a command can be filled in more than once, lists are replaced or cleared and flags are
 * written even when they are false.
 */
#include "MatchGame/Commands/MoveCommands.h"

namespace MatchGame {

DropBlock &DropBlock::Set(const BlockModel &model, const std::vector<DropWaypoint> &path, uint32_t milliseconds,
                          const Norvex::AnimatorViewParameter *start, const Norvex::AnimatorViewParameter *complete,
                          float completeSpeed, bool isSynchronized) {
    SimpleBlock::Set(model, milliseconds);
    // SimpleBlock::Set knows nothing of the second base class, so the batch state of an earlier
    // use has to be cleared separately.
    ClearBatch();
    waypoints = path;
    animStart = start;
    animComplete = complete;
    animCompleteSpeed = completeSpeed;
    dropSync = isSynchronized;
    return *this;
}

MoveBlock &MoveBlock::Set(const BlockModel &model, uint32_t milliseconds, const Options &how) {
    SimpleBlock::Set(model, milliseconds);
    options = how;
    return *this;
}

MoveBlockOffscreen &MoveBlockOffscreen::Set(const BlockModel &model, uint32_t milliseconds,
                                            const std::vector<Directions::Key> &sides, bool isRandomized,
                                            const Norvex::TweenDefinition *tween, float offset) {
    SimpleBlock::Set(model, milliseconds);
    validOffScreenSides = sides;
    randomize = isRandomized;
    tweenPrototype = tween;
    offScreenBlockOffset = offset;
    return *this;
}

Commands::SwapBlocks &Commands::SwapBlocks::Set(int32_t key0, int32_t key1, float seconds, uint32_t milliseconds,
                                                const Norvex::AnimatorViewParameter *animation0,
                                                const Norvex::AnimatorViewParameter *animation1) {
    DebuggableCommand::Set(milliseconds);
    blockKey0 = key0;
    blockKey1 = key1;
    trigger0 = animation0;
    trigger1 = animation1;
    // These two belong to the other overload. Without the reset, a command that last moved a block
    // to an empty cell would still look like such a move.
    swapWithNoBlock = false;
    destCubeKey = {};
    duration = seconds;
    return *this;
}

Commands::SwapBlocks &Commands::SwapBlocks::Set(int32_t key, const Vector3Int &destination, float seconds,
                                                uint32_t milliseconds, const Norvex::AnimatorViewParameter *animation) {
    // Must come first, because this overload resets swapWithNoBlock and destCubeKey. Key 0 stands
    // in for the missing second block, and trigger1 becomes null through the default argument.
    Set(key, 0, seconds, milliseconds, animation);
    swapWithNoBlock = true;
    destCubeKey = destination;
    return *this;
}

Commands::Shuffle &Commands::Shuffle::Set(const EffectorControllerDefinition *effect,
                                          const std::vector<BlockModel *> &movedBlocks, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    effectorViewDefinition = effect;
    // The loop appends, so both lists must start empty. It adds one entry to each per block, which
    // keeps them equal in length: blocks 7 and 9 give blockKeys {7, 9}, with the cell of 9 at
    // cubeKeys[1]. The cells are read now, so the blocks must already stand in their new places.
    blockKeys.clear();
    cubeKeys.clear();
    for (const BlockModel *block : movedBlocks) {
        blockKeys.push_back(block->key);
        cubeKeys.push_back(block->cubeKey);
    }
    return *this;
}

ViewSwapBlocks &ViewSwapBlocks::Set(int32_t view, const Vector3Int &cell0, int32_t key0, const Vector3Int &cell1,
                                    int32_t key1, int32_t sound, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    viewIndex = view;
    blockGridKey0 = cell0;
    blockKey0 = key0;
    blockGridKey1 = cell1;
    blockKey1 = key1;
    audioVariant = sound;
    return *this;
}

TeleportBlock &TeleportBlock::Set(const BlockModel &model, uint32_t milliseconds, bool isOut, bool animatesCharacter) {
    SimpleBlock::Set(model, milliseconds);
    teleportOut = isOut;
    characterAnim = animatesCharacter;
    return *this;
}

MoveLiquid &MoveLiquid::Set(float newLevel, uint32_t milliseconds, float scale) {
    DebuggableCommand::Set(milliseconds);
    level = newLevel;
    timeScale = scale;
    return *this;
}

PathMoveCommand &PathMoveCommand::Set(int32_t moved, int32_t total, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    pathDistanceMoved = moved;
    totalPathDistance = total;
    return *this;
}

}
