#pragma once

#include "MatchGame/Commands/Command.h"
#include "MatchGame/Simulator/InputValues.h"

#include "Foundation/Signal.h"

// Commands for sounds and vibrations, and for the stages of a turn.
namespace MatchGame {

struct Combo;
class Mechanic;

class PlayAudio : public IndexCommand {};

class Vibrate : public DebuggableCommand {
public:
    const Norvex::VibrationDefinition *vibrationDefinition = nullptr;

    Vibrate &Set(const Norvex::VibrationDefinition *vibration, uint32_t delay);
};

// One scored match.
struct MatchBlockData {
    int32_t score = 0;
    Vector3Int cubeKey;
    Vector2 shapeCenter;
    // The name of the match's shape.
    std::string matchType;
    // The blocks that fly into the created special, and where to.
    std::vector<const BlockModel *> combineBlocks;
    Vector3Int combineTargetCubeKey;
    std::vector<const BlockModel *> brokenBlocks;
    int32_t variantIndex = 0;
    // Whether combineBlocks are copies of the created special, not the matched blocks themselves.
    bool useSpawnedBlockForCombining = false;
};

class MatchedBlocks : public DebuggableCommand {
public:
    MatchBlockData matchBlockData;
    const Norvex::VibrationDefinition *vibrationDefinition = nullptr;

    MatchedBlocks &Set(const MatchBlockData &data, const Norvex::VibrationDefinition *vibration, uint32_t delay);
};

class MadeCombo : public DebuggableCommand {
public:
    DualVector2 key;
    const Combo *combo = nullptr;

    MadeCombo &Set(const DualVector2 &cells, const Combo &made, uint32_t delay);
};

// Tells the level that a mechanic did something, such as a shuffle, so that the level can show it.
class GenericAlert : public DebuggableCommand {
public:
    const Mechanic *dispatchedBy = nullptr;

    GenericAlert &Set(const Mechanic &mechanic, uint32_t delay);
};

class SuggestedInGameBoosterInfo : public DebuggableCommand {
public:
    bool oneGoalLeft = false;
    bool rowGoalsLeft = false;
    bool columnGoalsLeft = false;

    SuggestedInGameBoosterInfo &Set(bool isOneGoalLeft, bool areRowGoalsLeft, bool areColumnGoalsLeft, uint32_t delay);
};

class ResolveStart : public DebuggableCommand {};

class ResolveEnd : public DebuggableCommand {
public:
    bool modelDidChange = false;

    ResolveEnd &Set(bool didChange, uint32_t delay);
};

class IncrementMove : public DebuggableCommand {};

class Cascade : public DebuggableCommand {
public:
    int32_t cascadesCount = 0;

    Cascade &Set(int32_t count, uint32_t delay);
};

// Does nothing, but keeps a parallel queue open until its delay is over.
class Empty : public DebuggableCommand {};

class ExecuteAction : public DebuggableCommand {
public:
    Action action;

    ExecuteAction &Set(Action callback, uint32_t delay);
};

}
