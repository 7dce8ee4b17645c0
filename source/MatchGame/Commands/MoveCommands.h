/*
 * Declares commands that carry what a view needs to show a move: which block, from or to where,
 * how fast and with which animation. Commands about one block build on SimpleBlock, while those
 * about two, many or none build on DebuggableCommand and hold any block keys themselves. Rules
 * normally create them through Queue::Enqueue, which passes its arguments on to Set. The
 * definitions, tweens and animator parameters are plain pointers that the commands don't own.
 */
#pragma once

#include "MatchGame/Board/Directions.h"
#include "MatchGame/Board/DropWaypoint.h"
#include "MatchGame/Commands/CommandBatchManager.h"

#include "Foundation/Signal.h"

#include <optional>

// Commands that move views after their blocks have moved on the board.
namespace MatchGame {

class EffectorControllerDefinition;

// Like Queue, this is also a batch, so it has batch state besides the data of its block.
class DropBlock : public SimpleBlock, public ICommandBatch {
public:
    // Set copies the path, so the caller may reuse its own vector afterwards.
    std::vector<DropWaypoint> waypoints;
    const Norvex::AnimatorViewParameter *animStart = nullptr;
    const Norvex::AnimatorViewParameter *animComplete = nullptr;
    float animCompleteSpeed = 1;
    // Whether the block falls in step with the others of its column.
    bool dropSync = false;

    DropBlock &Set(const BlockModel &model, const std::vector<DropWaypoint> &path, uint32_t delay,
                   const Norvex::AnimatorViewParameter *start, const Norvex::AnimatorViewParameter *complete,
                   float completeSpeed, bool isSynchronized);
};

class MoveBlock : public SimpleBlock {
public:
    // A mask interaction by which the block is cut off at the edge of the board.
    static constexpr int32_t VisibleInsideMask = 1;

    // Gathers the optional settings, so that a caller names only those that differ from the
    // defaults. Set replaces the whole struct, so an option left out returns to its default
    // instead of keeping an earlier value.
    struct Options {
        const Norvex::TweenDefinition *tweenPrototype = nullptr;
        // Divides the tween's duration.
        float tweenSpeed = 1;
        // In cells. Without an origin the block starts where it stands.
        std::optional<Vector3> origin;
        // Optional, so that "no destination given" differs from a destination of 0, 0, 0.
        std::optional<Vector3> dest;
        float speed = 1;
        std::optional<int32_t> maskInteraction;
        // -1 keeps the current order.
        int32_t sortingOrder = -1;
        bool disableAnimator = false;
        bool moveToCenter = false;
        // Kept with the options until the next Set, so whatever it captures must still be alive
        // when it is called.
        Delegate<void(BlockView &)> onComplete;
    };
    Options options;

    MoveBlock &Set(const BlockModel &model, uint32_t delay, const Options &how);
};

class MoveBlockOffscreen : public SimpleBlock {
public:
    std::vector<Directions::Key> validOffScreenSides;
    bool randomize = false;
    const Norvex::TweenDefinition *tweenPrototype = nullptr;
    float offScreenBlockOffset = 0;

    MoveBlockOffscreen &Set(const BlockModel &model, uint32_t delay, const std::vector<Directions::Key> &sides,
                            bool isRandomized, const Norvex::TweenDefinition *tween, float offset);
};

namespace Commands {

// Two blocks change places, or one moves to an empty cell.
class SwapBlocks : public DebuggableCommand {
public:
    int32_t blockKey0 = 0;
    int32_t blockKey1 = 0;
    const Norvex::AnimatorViewParameter *trigger0 = nullptr;
    const Norvex::AnimatorViewParameter *trigger1 = nullptr;
    // Tells which overload of Set was used. If true, destCubeKey holds the target and blockKey1 is
    // 0; if false, blockKey1 is the partner and destCubeKey is just a default value.
    bool swapWithNoBlock = false;
    Vector3Int destCubeKey;
    // Seconds.
    float duration = 0;

    SwapBlocks &Set(int32_t key0, int32_t key1, float seconds, uint32_t delay,
                    const Norvex::AnimatorViewParameter *animation0 = nullptr,
                    const Norvex::AnimatorViewParameter *animation1 = nullptr);
    SwapBlocks &Set(int32_t key, const Vector3Int &destination, float seconds, uint32_t delay,
                    const Norvex::AnimatorViewParameter *animation = nullptr);
};

class Shuffle : public DebuggableCommand {
public:
    const EffectorControllerDefinition *effectorViewDefinition = nullptr;
    // Each moved block and its new cell.
    std::vector<int32_t> blockKeys;
    // Matches blockKeys by index, so the two lists must have the same length and order.
    std::vector<Vector3Int> cubeKeys;

    Shuffle &Set(const EffectorControllerDefinition *effect, const std::vector<BlockModel *> &movedBlocks,
                 uint32_t delay);
    // Queue::ToString prints this text as the command's line.
    std::string ToString() const override { return "Shuffle"; }
};

}

// Names both blocks by cell as well as by key, and the view concerned by its index.
class ViewSwapBlocks : public DebuggableCommand {
public:
    Vector3Int blockGridKey0;
    Vector3Int blockGridKey1;
    int32_t blockKey0 = 0;
    int32_t blockKey1 = 0;
    int32_t audioVariant = 0;
    int32_t viewIndex = 0;

    ViewSwapBlocks &Set(int32_t view, const Vector3Int &cell0, int32_t key0, const Vector3Int &cell1, int32_t key1,
                        int32_t sound, uint32_t delay);
};

class TeleportBlock : public SimpleBlock {
public:
    bool teleportOut = false;
    bool characterAnim = false;

    TeleportBlock &Set(const BlockModel &model, uint32_t delay, bool isOut, bool animatesCharacter);
};

class MoveLiquid : public DebuggableCommand {
public:
    float level = 0;
    float timeScale = 1;

    // The delay stands between two floats, and numbers convert silently, so a wrong order of
    // arguments still compiles.
    MoveLiquid &Set(float newLevel, uint32_t delay, float scale);
};

class PathMoveCommand : public DebuggableCommand {
public:
    // Progress is kept as two whole numbers; Set stores them as given, without comparing them.
    int32_t pathDistanceMoved = 0;
    int32_t totalPathDistance = 0;

    PathMoveCommand &Set(int32_t moved, int32_t total, uint32_t delay);
};

}
