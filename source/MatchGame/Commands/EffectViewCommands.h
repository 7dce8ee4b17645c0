#pragma once

#include "MatchGame/Commands/Command.h"

// Short-lived effects over the board.
namespace MatchGame {

class EffectorControllerDefinition;

class ShowView : public DebuggableCommand {
public:
    int32_t viewIndex = 0;
    Vector3Int cubeKey;
    Vector2Int offset;
    // Whether the view is shown at the centre of the board, not at the cell.
    bool center = false;
    bool waitForAnimComplete = false;

    ShowView &Set(uint32_t delay, int32_t index, const Vector3Int &cell, const Vector2Int &cellOffset, bool isCentered,
                  bool wait);
};

class ShowBlockEffectView : public DebuggableCommand {
public:
    const BlockDefinition *blockDefinition = nullptr;
    Vector3Int cubeKey;
    Vector2Int gridSize;
    int32_t depthOffset = 0;

    ShowBlockEffectView &Set(uint32_t delay, const BlockDefinition *definition, const Vector3Int &cell,
                             const Vector2Int &size, int32_t depth);
};

class ShowEffectorView : public DebuggableCommand {
public:
    struct Options {
        // The destination of effectors that travel.
        Vector3Int destKey;
        float speed = 1;
        Vector2 offset;
        int32_t depthOffset = 0;
        bool waitForAnimComplete = false;
        bool center = false;
        // The key of the block whose view carries this one; -1 for none.
        int32_t parentKey = -1;
        bool disposeOnShown = true;
        // -1 keeps the sorting order of the template.
        int32_t sortingOrder = -1;
        // A block whose look is shown inside the effector's view, with full hit points if resetCopyBlockHp is set.
        const BlockModel *copyBlockView = nullptr;
        bool resetCopyBlockHp = true;
    };

    const EffectorControllerDefinition *effectorViewDefinition = nullptr;
    int32_t variantIndex = 0;
    Vector3Int cubeKey;
    Options options;

    // A variant of -1 counts as 0.
    ShowEffectorView &Set(const EffectorControllerDefinition *definition, int32_t variant, const Vector3Int &cell,
                          uint32_t delay, const Options &how);
    std::string ToString() const override { return "ShowEffectorView: " + std::to_string(variantIndex); }
};

// Shows something that flies from one cell to another.
class ShowFirework : public DebuggableCommand {
public:
    int32_t viewIndex = 0;
    Vector3Int origin;
    Vector3Int destination;
    Vector2 originOffset;
    // In seconds, at a speed of 1. With 0 or less the view decides.
    float duration = -1;
    float durationAdjustment = 0;
    // The key of the block whose current movement the firework follows; -1 for none.
    int32_t syncTweensWith = -1;
    float speed = 1;

    ShowFirework &Set(int32_t index, const Vector3Int &from, const Vector2 &fromOffset, const Vector3Int &to,
                      uint32_t delay, float seconds, float secondsAdded, int32_t followedBlock, float speedFactor);
};

class DisplayBoardOverlay : public DebuggableCommand {
public:
    float period = 0;

    DisplayBoardOverlay &Set(float seconds, uint32_t delay);
};

}
