#pragma once

#include "MatchGame/Commands/Command.h"

// Progress towards the goals.
namespace MatchGame {

// Pieces fly from a cell to the goal's counter.
class CollectDoober : public DebuggableCommand {
public:
    Ref<DataAsset> goalSetBindingKey;
    int32_t goalIndex = 0;
    int32_t count = 0;
    const Norvex::View *viewPrototype = nullptr;
    bool isQuest = false;
    // If set, views find the goal by this id instead of by the index.
    std::string goalId;
    Vector2Int gridKey;
    Vector2Int gridSize = Vector2Int::One;
    // Whether only the effect is shown, and the counter stays as it is.
    bool effectOnly = false;

    CollectDoober &Set(int32_t index, const std::string &id, const Vector2Int &cell, const Vector2Int &size,
                       int32_t amount, const Norvex::View *prototype, uint32_t delay, bool isForQuest,
                       const Ref<DataAsset> &bindingKey, bool isEffectOnly);
};

// A goal block on the board takes in another block.
class ConsumeBlockGoal : public SimpleBlock {
public:
    struct Options {
        const Norvex::TweenDefinition *tweenPrototype = nullptr;
        bool animate = false;
        bool waitForAnimComplete = false;
        const Norvex::AnimatorViewParameter *animKey = nullptr;
        float ratio = 0;
        int32_t countChange = 0;
        bool animateDoober = false;
    };

    const BlockModel *goalBlockModel = nullptr;
    const BlockModel *consumedBlockModel = nullptr;
    Options options;

    ConsumeBlockGoal &Set(const BlockModel &goalBlock, const BlockModel &consumedBlock, uint32_t delay,
                          const Options &how);
};

class UpdateBlockGoalView : public DebuggableCommand {
public:
    enum class UpdateType : int32_t { NONE, ADD, CHECKMARK, CONSUME };

    UpdateType type = UpdateType::NONE;
    int32_t blockGoalIndex = 0;
    // How much ADD or CONSUME changes the goal.
    int32_t count = 0;
    bool enableCheckmark = false;
    bool isQuest = false;

    UpdateBlockGoalView &Set(UpdateType updateType, int32_t goalIndex, int32_t amount, bool checkmark = false,
                             bool isForQuest = false);
};

}
