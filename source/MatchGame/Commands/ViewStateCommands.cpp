#include "MatchGame/Commands/ViewStateCommands.h"

#include "MatchGame/Commands/MoveCommands.h"

namespace MatchGame {

AnimateBlock &AnimateBlock::Set(const BlockModel &model, uint32_t milliseconds,
                                const Norvex::AnimatorViewParameter *trigger, bool wait) {
    SimpleBlock::Set(model, milliseconds);
    animKey = trigger;
    waitForAnimComplete = wait;
    return *this;
}

AnimateTileCommand &AnimateTileCommand::Set(const Vector2Int &tile, Hostside::AnimationClip *animation,
                                            uint32_t milliseconds) {
    delay = milliseconds;
    tileKey = tile;
    clip = animation;
    return *this;
}

AnimatorControl &AnimatorControl::Set(const BlockModel &model, uint32_t milliseconds, bool isEnabled) {
    SimpleBlock::Set(model, milliseconds);
    enable = isEnabled;
    return *this;
}

SetAnimatorParam &SetAnimatorParam::Set(const BlockModel &model, uint32_t milliseconds,
                                        const Norvex::AnimatorViewParameter *parameter, const AnimatorValue &newValue) {
    SimpleBlock::Set(model, milliseconds);
    param = parameter;
    value = newValue;
    return *this;
}

SetSortingLayer &SetSortingLayer::Set(const BlockModel &model, uint32_t milliseconds, int32_t layerId,
                                      const std::string &layer, bool cache, bool useCached) {
    SimpleBlock::Set(model, milliseconds);
    sortingLayerId = layerId;
    sortingLayer = layer;
    cacheSortingLayer = cache;
    useCachedSortingLayer = useCached;
    return *this;
}

SetSortingOrder &SetSortingOrder::Set(const BlockModel &model, uint32_t milliseconds, int32_t order, bool cache,
                                      bool useCached) {
    SimpleBlock::Set(model, milliseconds);
    sortingOrder = order;
    cacheSortingOrder = cache;
    useCachedSortingOrder = useCached;
    return *this;
}

SetBlockText &SetBlockText::Set(const BlockModel &model, uint32_t milliseconds, const std::string &shownText,
                                BlockDataField::Key field, int32_t change) {
    SimpleBlock::Set(model, milliseconds);
    blockModel = CopyOf(&model);
    text = shownText;
    intField = field;
    intFieldChange = change;
    return *this;
}

SetBlockViewParameter &SetBlockViewParameter::Set(uint32_t milliseconds) {
    delay = milliseconds;
    pairs.clear();
    return *this;
}

ViewVisibility &ViewVisibility::Set(const BlockModel &model, uint32_t milliseconds, bool isVisible, bool wait) {
    SimpleBlock::Set(model, milliseconds);
    visible = isVisible;
    waitForAnimComplete = wait;
    return *this;
}

SeekerDetach &SeekerDetach::Set(const BlockModel &model, uint32_t milliseconds, bool wasTapped) {
    SimpleBlock::Set(model, milliseconds);
    tapped = wasTapped;
    variantName = model.variants.empty() ? "" : model.variants[0].name.Text();
    return *this;
}

DropBlock &DropBlock::Set(const BlockModel &model, const std::vector<DropWaypoint> &path, uint32_t milliseconds,
                          const Norvex::AnimatorViewParameter *start, const Norvex::AnimatorViewParameter *complete,
                          float completeSpeed, bool isSynchronized) {
    SimpleBlock::Set(model, milliseconds);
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
    swapWithNoBlock = false;
    destCubeKey = {};
    duration = seconds;
    return *this;
}

Commands::SwapBlocks &Commands::SwapBlocks::Set(int32_t key, const Vector3Int &destination, float seconds,
                                                uint32_t milliseconds, const Norvex::AnimatorViewParameter *animation) {
    Set(key, 0, seconds, milliseconds, animation);
    swapWithNoBlock = true;
    destCubeKey = destination;
    return *this;
}

Commands::Shuffle &Commands::Shuffle::Set(const EffectorControllerDefinition *effect,
                                          const std::vector<BlockModel *> &movedBlocks, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    effectorViewDefinition = effect;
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
