#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"

namespace MatchGame {

class BoardController;
class EffectorController;

// Where the view of an effector is shown.
struct EffectorPlace {
    // Null on boards of another engine.
    BoardController *board = nullptr;
    Vector3Int cubeKey;
    // The destination, for effectors that travel.
    Vector3Int destKey;
    Vector2 offset;
    int32_t variantIndex = 0;
};

// What an effector shows over the board while it works. The presentation makes the views.
class EffectorControllerDefinition : public NamedAsset {
public:
    // Whether the view is shown at the centre of the board, not at the cell.
    bool centerEffect = false;
    bool disposeOnShown = true;

    // Creates the view of one firing, neither placed nor shown yet (see Presentation/Views/EffectorController.h). May
    // return null.
    virtual std::shared_ptr<EffectorController> CreateEffectorView(const EffectorPlace &place) const { return nullptr; }

    static void Describe(TypeDescription<EffectorControllerDefinition> type);
};

// The parameters for firing an effector.
struct EffectorCall {
    // The delay of all that the effector shows, in milliseconds.
    uint32_t parentDelay = 0;
    // The break that set off the effector, if any.
    BreakContext *breakContext = nullptr;
    // The cell within a large source block from which to fire: steps to the right, and down.
    Vector2Int gridOffset;
};

// Fires an effector in steps: each call of Advance() does one. Finish within the turn, while the source block, the
// queue and the break that set the effector off still exist.
class EffectorEnumerator {
public:
    // Does the next step. Returns false if it was the last one, and ever after.
    bool Advance();
    // Whether the last step reached a block.
    bool Current() const { return didEffectBlock; }

    const EffectorDefinition *effector = nullptr;
    Simulator *simulator = nullptr;
    BoardModel *boardModel = nullptr;
    // The block from which the effector fires.
    BlockModel *blockModel = nullptr;
    Queue *commandQueue = nullptr;
    uint32_t parentDelay = 0;
    BreakContext *breakContext = nullptr;

    // --- For the effectors, each of which uses what it needs ---

    bool Apply(const EffectDefinition &effect, const Vector3Int &cubeKey, uint32_t delay,
               const Vector2Int &fromDirection = {}) {
        return Apply(effect, cubeKey, *commandQueue, delay, InParallel, fromDirection);
    }
    bool Apply(const EffectDefinition &effect, const Vector3Int &cubeKey, Queue &queue, uint32_t delay, bool parallel,
               const Vector2Int &fromDirection = {});
    // Adds a block to those that are reported when the firing ends.
    void AddEffectedBlock(BlockModel &block);

    bool didEffectBlock = false;
    // The cell from which the effector spreads.
    Vector2Int gridKey;
    int32_t directionStep = 0;
    int32_t maxDistance = 0;
    int32_t fireworkIndex = -1;
    TurnList<int32_t> colors;
    // For random numbers that only influence what is shown.
    RandomGenerator randomizer;
    // If the effector is a list, these are the enumerators of its members. Their sharedMemory is the list's memory.
    std::span<EffectorEnumerator> enumerators;
    EffectCall::Memory *sharedMemory = nullptr;
    EffectCall::Memory &Memory() { return sharedMemory ? *sharedMemory : memory; }

    // Makes a copied enumerator work in the cloned simulator. The caller must then set its commandQueue and
    // breakContext.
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
    // Indices of the board's sounds that are played at the start; -1 for none.
    int32_t audioClipIndex = -1;
    int32_t audioClipIndex2 = -1;
    // Replaces the vibration of the break that set off the effector.
    Ref<Norvex::VibrationDefinition> breakVibration;
    // Played on the source block.
    Ref<Norvex::AnimatorViewParameter> animOnSelf;
    bool waitForAnimOnSelf = false;
    // Seconds for which the board lies under an overlay; 0 for none.
    float overlayPeriod = 0;
    std::vector<VibrationTimeDefinition> effectorVibrationDefinitions;
    // Which of the configured speeds is used. Without configSpeedGetter the speed is 1.
    using EffectorSpeedType = Norvex::EffectorSpeedFloatGetter::EffectorSpeedType;
    EffectorSpeedType effectorSpeedType = EffectorSpeedType::NONE;
    Ref<Norvex::EffectorSpeedFloatGetter> configSpeedGetter;

    // Fires the effector and runs it to the end. Returns whether any step except the last one reached a block, so
    // effectors with a single step return false.
    bool Apply(Simulator &simulator, BlockModel &source, Queue &queue, const EffectorCall &call = {}) const;
    // Starts firing the effector, but does no step yet: each call of the enumerator's Advance does one.
    EffectorEnumerator CreateEnumerator(Simulator &simulator, BlockModel &source, Queue &queue,
                                        const EffectorCall &call = {}) const;

    // Visits the effector's own controllers, then those of the effectors that are fired together with it.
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
    // The delays between cells are divided by this.
    float Speed(const Simulator &simulator) const;
    static float ConfiguredSpeed(EffectorSpeedType type, const Simulator &simulator);
    void EffectorVibrate(Queue &queue, uint32_t parentDelay) const;

    static void Describe(TypeDescription<EffectorDefinition> type);

protected:
    friend class EffectorEnumerator;

    // Shows the start of the firing, and works out what its steps need.
    virtual void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const;
    // Does one step, and returns whether there may be more.
    virtual bool InternalAdvance(EffectorEnumerator &enumerator) const = 0;
    // Effectors that are fired together with this one.
    virtual std::span<const Ref<EffectorDefinition>> Members() const { return {}; }

    // Returns the cell where the effect starts: with centerEffect the centre of the board, otherwise the source block's
    // cell at the call's gridOffset.
    static Vector2Int OriginOf(const EffectorEnumerator &enumerator, const EffectorCall &call, bool centerEffect);
    // Returns the delay for the distance between two cells, rounded to a whole number. The last delay is also for
    // greater distances.
    static uint32_t DelayPerDistance(const std::vector<uint32_t> &delays, const Vector2Int &from, const Vector2Int &to);
    // A negative or too large value becomes the nearest possible time.
    static uint32_t ToMilliseconds(float value);

private:
    void PlaySound(Queue &queue, uint32_t parentDelay) const;
    void AnimateSelf(const BlockModel &source, Queue &queue, uint32_t parentDelay) const;
};

}
