#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"

namespace MatchGame {

class BoardController;
class EffectorController;

// What the view of an effector is made for.
struct EffectorPlace {
    // None where another engine plays.
    BoardController *board = nullptr;
    Vector3Int cubeKey;
    // For those that travel.
    Vector3Int destKey;
    Vector2 offset;
    int32_t variantIndex = 0;
};

// What an effector shows over the board while it works. The presentation makes the views.
class EffectorControllerDefinition : public NamedAsset {
public:
    // At the centre of the board, not at the cell.
    bool centerEffect = false;
    bool disposeOnShown = true;

    // The view of one firing, not placed and not shown yet (see Presentation/Views/EffectorController.h). There may be
    // none.
    virtual std::shared_ptr<EffectorController> CreateEffectorView(const EffectorPlace &place) const { return nullptr; }

    static void Describe(TypeDescription<EffectorControllerDefinition> type);
};

// How an effector is fired.
struct EffectorCall {
    // In milliseconds; for all that it shows.
    uint32_t parentDelay = 0;
    // The break that set it off, if any.
    BreakContext *breakContext = nullptr;
    // The cell within a large source block: to the right, and down.
    Vector2Int gridOffset;
};

// One firing of an effector on its way from cell to cell. It is plain data of the turn and refers to the source block,
// the break and the queue, which must last as long as it goes on.
class EffectorEnumerator {
public:
    // Does the next step. False when it was the last one, and ever after.
    bool Advance();
    // Whether the last step reached a block.
    bool Current() const { return didEffectBlock; }

    const EffectorDefinition *effector = nullptr;
    Simulator *simulator = nullptr;
    BoardModel *boardModel = nullptr;
    // The source.
    BlockModel *blockModel = nullptr;
    Queue *commandQueue = nullptr;
    uint32_t parentDelay = 0;
    BreakContext *breakContext = nullptr;

    // For the effectors, each of which uses what it needs.

    bool Apply(const EffectDefinition &effect, const Vector3Int &cubeKey, uint32_t delay,
               const Vector2Int &fromDirection = {}) {
        return Apply(effect, cubeKey, *commandQueue, delay, InParallel, fromDirection);
    }
    bool Apply(const EffectDefinition &effect, const Vector3Int &cubeKey, Queue &queue, uint32_t delay, bool parallel,
               const Vector2Int &fromDirection = {});
    // Those who hear of the end are told which blocks were reached.
    void AddEffectedBlock(BlockModel &block);

    bool didEffectBlock = false;
    // The cell from which it spreads.
    Vector2Int gridKey;
    int32_t directionStep = 0;
    int32_t maxDistance = 0;
    int32_t fireworkIndex = -1;
    TurnList<int32_t> colors;
    // For what is only shown.
    RandomGenerator randomizer;
    // The members of a list. What their effects remember is common to all of them.
    std::span<EffectorEnumerator> enumerators;
    EffectCall::Memory *sharedMemory = nullptr;
    EffectCall::Memory &Memory() { return sharedMemory ? *sharedMemory : memory; }

    // After the board was cloned: the same firing there. Queue and break are the caller's to give.
    void MoveTo(Simulator &clone, const BoardModel &source);

private:
    bool hasEnded = false;
    EffectCall::Memory memory;
    TurnList<BlockModel *> effectedBlocks;
};

// What a special block or a booster reaches: chooses cells around a source block, gives each a delay, and applies an
// effect to each.
class EffectorDefinition : public NamedAsset {
public:
    struct VibrationTimeDefinition {
        Ref<Norvex::VibrationDefinition> vibrationDefinition;
        // In milliseconds.
        uint32_t delay = 0;
        static void Describe(TypeDescription<VibrationTimeDefinition> type);
    };

    Ref<EffectDefinition> effectDefinition;
    std::vector<Ref<EffectorControllerDefinition>> effectorControllerDefinitions;
    // Both are played at the start; -1 plays none.
    int32_t audioClipIndex = -1;
    int32_t audioClipIndex2 = -1;
    // That of the break itself.
    Ref<Norvex::VibrationDefinition> breakVibration;
    // On the source block.
    Ref<Norvex::AnimatorViewParameter> animOnSelf;
    bool waitForAnimOnSelf = false;
    // Seconds for which the board lies under an overlay; 0 for none.
    float overlayPeriod = 0;
    std::vector<VibrationTimeDefinition> effectorVibrationDefinitions;
    // Which of the configured speeds it has. Without the getter that is 1.
    using EffectorSpeedType = Norvex::EffectorSpeedFloatGetter::EffectorSpeedType;
    EffectorSpeedType effectorSpeedType = EffectorSpeedType::NONE;
    Ref<Norvex::EffectorSpeedFloatGetter> configSpeedGetter;

    // Fires it and goes through to the end: whether a step reached a block. What the last step did doesn't count, so
    // effectors that do everything at once answer false.
    bool Apply(Simulator &simulator, BlockModel &source, Queue &queue, const EffectorCall &call = {}) const;
    // Fires it without a step yet.
    EffectorEnumerator CreateEnumerator(Simulator &simulator, BlockModel &source, Queue &queue,
                                        const EffectorCall &call = {}) const;

    // The views that go with it, in order.
    template <typename Visitor>
    void ForEachController(Visitor visit) const {
        for (const Ref<EffectorControllerDefinition> &controller : effectorControllerDefinitions) {
            if (controller)
                visit(*controller);
        }
        for (const Ref<EffectorDefinition> &member : Members()) {
            if (member)
                member->ForEachController(visit);
        }
    }
    // Divides the delays between cells.
    float Speed(const Simulator &simulator) const;
    static float ConfiguredSpeed(EffectorSpeedType type, const Simulator &simulator);
    void EffectorVibrate(Queue &queue, uint32_t parentDelay) const;

    static void Describe(TypeDescription<EffectorDefinition> type);

protected:
    friend class EffectorEnumerator;

    // Shows the start, and works out what the steps need.
    virtual void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const;
    // One step: whether more may come.
    virtual bool InternalAdvance(EffectorEnumerator &enumerator) const = 0;
    // Effectors that are fired together with this one.
    virtual std::span<const Ref<EffectorDefinition>> Members() const { return {}; }

    // The centre of the board, or the cell of the source that the offset leads to.
    static Vector2Int OriginOf(const EffectorEnumerator &enumerator, const EffectorCall &call, bool centerEffect);
    // The delay for the distance between two cells, taken to the nearest whole number. The last one goes on.
    static uint32_t DelayPerDistance(const std::vector<uint32_t> &delays, const Vector2Int &from, const Vector2Int &to);
    // What is negative or too long becomes the nearest possible time.
    static uint32_t ToMilliseconds(float value);

private:
    void PlaySound(Queue &queue, uint32_t parentDelay) const;
    void AnimateSelf(const BlockModel &source, Queue &queue, uint32_t parentDelay) const;
};

}
