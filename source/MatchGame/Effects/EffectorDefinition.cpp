/*
 * Fires effectors step by step and holds what they have in common: start effects, origin, delays
 * and speed. CreateEnumerator binds a new enumerator to the simulator, source block and queue
 * before it calls Start, which already uses them. Each Advance then runs one InternalAdvance of
 * the effector, until that returns false and the blocks reached are reported. The state of a
 * firing lies in the enumerator, so the const definitions can serve many firings at once.
 */
#include "MatchGame/Effects/EffectorDefinition.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// --- Firing an effector ---

bool EffectorEnumerator::Advance() {
    if (hasEnded)
        return false;
    if (effector->InternalAdvance(*this))
        return true;
    hasEnded = true;
    // Reached once per firing, thanks to hasEnded. Clones report nothing. A list with members is
    // silent as well, because each member reports its own blocks when it ends.
    if (!simulator->IsClone() && enumerators.empty())
        simulator->Services().OnEffectorComplete(*blockModel, breakContext,
                                                 {effectedBlocks.begin(), effectedBlocks.size()});
    return false;
}

bool EffectorEnumerator::Apply(const EffectDefinition &effect, const Vector3Int &cubeKey, Queue &queue, uint32_t delay,
                               bool parallel, const Vector2Int &fromDirection) {
    return effect.Apply(*simulator, cubeKey, queue,
                        {.parentDelay = delay,
                         .parallel = parallel,
                         .effector = effector,
                         .fromDirection = fromDirection,
                         .breakContext = breakContext,
                         .memory = &Memory()});
}

void EffectorEnumerator::AddEffectedBlock(BlockModel &block) {
    if (simulator->IsClone())
        return;
    // Compares keys, so a block that is hit through several cells is reported once.
    for (const BlockModel *effected : effectedBlocks) {
        if (effected->key == block.key)
            return;
    }
    effectedBlocks.Add(boardModel->Memory(), &block);
}

void EffectorEnumerator::MoveTo(Simulator &clone, const BoardModel &source) {
    simulator = &clone;
    boardModel = &clone.Board();
    const BoardMemory &memoryHere = boardModel->Memory();
    // Pointers into the source board's memory are turned into pointers to the same objects in the
    // clone's memory. Otherwise the clone's steps would change the original board.
    blockModel = memoryHere.Here(source.Memory(), blockModel);
    colors.MoveTo(memoryHere, source.Memory());
    effectedBlocks.Clear();
    // Still points to the memory of the original list; the list sets it again before the member's
    // next step.
    sharedMemory = nullptr;
    // Must come before the loop, which would otherwise redirect the original's members instead of
    // the copies.
    enumerators = {memoryHere.Here(source.Memory(), enumerators.data()), enumerators.size()};
    for (EffectorEnumerator &member : enumerators)
        member.MoveTo(clone, source);
}

// --- Effectors ---

bool EffectorDefinition::Apply(Simulator &simulator, BlockModel &source, Queue &queue, const EffectorCall &call) const {
    EffectorEnumerator enumerator = CreateEnumerator(simulator, source, queue, call);
    bool didEffect = false;
    while (enumerator.Advance())
        didEffect |= enumerator.Current();
    return didEffect;
}

EffectorEnumerator EffectorDefinition::CreateEnumerator(Simulator &simulator, BlockModel &source, Queue &queue,
                                                        const EffectorCall &call) const {
    EffectorEnumerator enumerator;
    enumerator.effector = this;
    enumerator.simulator = &simulator;
    enumerator.boardModel = &simulator.Board();
    enumerator.blockModel = &source;
    enumerator.commandQueue = &queue;
    enumerator.parentDelay = call.parentDelay;
    enumerator.breakContext = call.breakContext;
    // Written into the caller's break, so it outlasts this call. As it happens before Start,
    // members that a list creates there can replace the list's vibration with their own.
    if (call.breakContext && breakVibration)
        call.breakContext->vibrationDefinition = breakVibration.Get();
    Start(enumerator, call);
    return enumerator;
}

void EffectorDefinition::Start(EffectorEnumerator &enumerator, const EffectorCall &call) const {
    Queue &queue = *enumerator.commandQueue;
    PlaySound(queue, call.parentDelay);
    EffectorVibrate(queue, call.parentDelay);
    AnimateSelf(*enumerator.blockModel, queue, call.parentDelay);
}

void EffectorDefinition::PlaySound(Queue &queue, uint32_t parentDelay) const {
    for (const int32_t clip : {audioClipIndex, audioClipIndex2}) {
        if (clip != -1)
            queue.Enqueue<PlayAudio>(InParallel, clip, parentDelay);
    }
}

void EffectorDefinition::EffectorVibrate(Queue &queue, uint32_t parentDelay) const {
    for (const VibrationTimeDefinition &vibration : effectorVibrationDefinitions)
        queue.Enqueue<Vibrate>(InParallel, vibration.vibrationDefinition.Get(), parentDelay + vibration.delay);
}

void EffectorDefinition::AnimateSelf(const BlockModel &source, Queue &queue, uint32_t parentDelay) const {
    if (overlayPeriod > 0)
        queue.Enqueue<DisplayBoardOverlay>(InSeries, overlayPeriod, parentDelay);
    if (animOnSelf)
        queue.Enqueue<AnimateBlock>(InParallel, source, parentDelay, animOnSelf.Get(), waitForAnimOnSelf);
}

float EffectorDefinition::Speed(const Simulator &simulator) const {
    // The getter only switches the configured speed on; the value itself comes from the
    // simulator's configuration.
    return configSpeedGetter ? ConfiguredSpeed(effectorSpeedType, simulator) : 1;
}

float EffectorDefinition::ConfiguredSpeed(EffectorSpeedType type, const Simulator &simulator) {
    const auto &speeds = simulator.Configuration().effects.effectorSpeeds;
    const auto index = static_cast<size_t>(type);
    // Never 0, as delays are divided by the speed.
    return index < speeds.size() && speeds[index] != 0 ? speeds[index] : 1;
}

Vector2Int EffectorDefinition::OriginOf(const EffectorEnumerator &enumerator, const EffectorCall &call,
                                        bool centerEffect) {
    if (centerEffect)
        return enumerator.boardModel->GridSize() / 2;
    const BlockModel &source = *enumerator.blockModel;
    // The offset is clamped to the source block, and its y is subtracted because it counts
    // downwards. For a 2x2 block at (3, 5), the offset (1, 4) becomes (1, 1) and gives the cell
    // (4, 4).
    const Vector2Int lastCell = source.GridSize() - Vector2Int::One;
    return source.GridKey() +
           Vector2Int(std::clamp(call.gridOffset.x, 0, lastCell.x), -std::clamp(call.gridOffset.y, 0, lastCell.y));
}

uint32_t EffectorDefinition::DelayPerDistance(const std::vector<uint32_t> &delays, const Vector2Int &from,
                                              const Vector2Int &to) {
    // Without this check, size() - 1 below would wrap around to a huge index.
    if (delays.empty())
        return 0;
    // With delays of 0, 50 and 90, a step from (4, 4) to (5, 5) has the length 1.41, rounds to 1
    // and gives 50. From (4, 4) to (4, 8) the distance 4 is capped at index 2 and gives 90.
    const auto distance = static_cast<size_t>(Math::RoundToInt((to - from).Magnitude()));
    return delays[std::min(distance, delays.size() - 1)];
}

uint32_t EffectorDefinition::ToMilliseconds(float value) {
    // Written as a negation so that NaN, which fails every comparison, gives 0 as well.
    if (!(value > 0))
        return 0;
    // The bound is 2 to the power of 32. Converting a float that does not fit the integer type is
    // undefined, so the check must come before the cast. Fractions are cut off: 99.9 becomes 99.
    return value < 4294967296.0f ? static_cast<uint32_t>(value) : std::numeric_limits<uint32_t>::max();
}

void EffectorControllerDefinition::Describe(TypeDescription<EffectorControllerDefinition> type) {
    type.Base<NamedAsset>()
        .Fields<&EffectorControllerDefinition::centerEffect, &EffectorControllerDefinition::disposeOnShown>();
}

void EffectorDefinition::VibrationTimeDefinition::Describe(TypeDescription<VibrationTimeDefinition> type) {
    type.Fields<&VibrationTimeDefinition::vibrationDefinition, &VibrationTimeDefinition::delay>();
}

void EffectorDefinition::Describe(TypeDescription<EffectorDefinition> type) {
    using Self = EffectorDefinition;
    // Derived effectors include these fields through Base<EffectorDefinition>(), and so list only
    // their own.
    type.Base<NamedAsset>()
        .Fields<&Self::effectDefinition, &Self::effectorControllerDefinitions, &Self::audioClipIndex,
                &Self::audioClipIndex2, &Self::breakVibration, &Self::animOnSelf, &Self::waitForAnimOnSelf,
                &Self::overlayPeriod, &Self::effectorVibrationDefinitions, &Self::effectorSpeedType,
                &Self::configSpeedGetter>();
}

}
