/*
 * Turns combos that include a seeker into flights and delayed hits, in two steps. OnCombo looks
 * the combo up in a map, ignores it if it has no entry, and otherwise stores it with a flag; Tick
 * takes the stored combo, clears the flag and starts the flights through
 * MoveSeekerControllerMechanic. The time which that call returns is passed on with the hits, so
 * that they can match the arrival. The first mechanic sends one seeker to a target it selects in
 * OnCombo, while the second has a batch of targets calculated in Tick.
 */
#include "SecondEngine/Breaking/SeekerBreakers.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/MoveSeekerControllerMechanic.h"
#include "SecondEngine/Breaking/TargetSelectMechanic.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchCombo.h"

namespace PuzzleGame {

// --- Seekers with one target ---

void ComboTargetShapeBreaker::Describe(TypeDescription<ComboTargetShapeBreaker> type) {
    type.Base<Mechanic>()
        .Fields<&ComboTargetShapeBreaker::targetSelectMechanic, &ComboTargetShapeBreaker::moveSeekerControllerMechanic,
                &ComboTargetShapeBreaker::seekerTrait, &ComboTargetShapeBreaker::depth,
                &ComboTargetShapeBreaker::tappable, &ComboTargetShapeBreaker::tappableSeekerOriginBreak,
                &ComboTargetShapeBreaker::grabTraits, &ComboTargetShapeBreaker::originBreakPatternAction,
                &ComboTargetShapeBreaker::breakAction, &ComboTargetShapeBreaker::breakPatternAction,
                &ComboTargetShapeBreaker::delayedComboAction, &ComboTargetShapeBreaker::originPattern,
                &ComboTargetShapeBreaker::comboToPattern>()
        .Mark(Handlers<&ComboTargetShapeBreaker::OnCombo>());
}
DESCRIBED_TYPE(ComboTargetShapeBreaker, "PuzzleGame.ComboTargetShapeBreaker")

void ComboTargetShapeBreaker::InitialSetup() {
    FindRule(targetSelectMechanic);
    FindRule(moveSeekerControllerMechanic);
    shouldBreak = false;
    cachedBlockCombo = {};
}

// If both blocks are seekers, block0 is taken. Block1 is returned without a test, so one of the
// two must be a seeker.
const Block &ComboTargetShapeBreaker::SeekerBlock(const Block::Combo &combo) const {
    return combo.block0.GetTraitBool(seekerTrait) ? combo.block0 : combo.block1;
}

// The blocks should be direct neighbours. With the seeker at (3, 4) and the other block at (3, 5),
// the difference is (0, 1), which gives index 0, up. The same cell, or two cells apart in a row,
// matches no direction and throws.
const Ref<Trait> &ComboTargetShapeBreaker::GrabTrait(const Block &seeker, const Block &other) const {
    const Vector3Int way = other.Cell() - seeker.Cell();
    const int32_t direction = way.y == 1 ? 0 : way.y == -1 ? 1 : way.x == 1 ? 2 : way.x == -1 ? 3 : -1;
    if (direction < 0)
        throw InvalidOperationError("ComboTargetShapeBreaker: invalid delta");
    return grabTraits[size_t(direction)];
}

void ComboTargetShapeBreaker::OnCombo(const Block::Combo &combo) {
    const auto pattern = comboToPattern.find(combo.combo);
    if (pattern == comboToPattern.end())
        return;
    breakerPattern = pattern->second;
    if (shouldBreak)
        throw InvalidOperationError("ComboTargetShapeBreaker: contain multiple combo in same Tick, improve cache");
    // Without a target the combo is dropped, and the flag stays false, so another combo can still
    // be noted before the tick.
    if (!targetSelectMechanic->TryGetTarget(target))
        return;
    shouldBreak = true;
    cachedBlockCombo = combo;
    if (const Block &seeker = SeekerBlock(combo); seeker.GetTraitBool(tappable))
        seeker.SetTrait(tappableSeekerOriginBreak, 1);
    // The target is needed here already, which is why it isn't left to Tick to select it. It still
    // has the selected layer at this point.
    delayedComboAction.Invoke(target, combo, moveSeekerControllerMechanic->TotalDuration());
}

void ComboTargetShapeBreaker::Tick(const PuzzleGame::Tick &) {
    if (!std::exchange(shouldBreak, false))
        return;
    const Block::Combo combo = std::exchange(cachedBlockCombo, {});
    // This may be a reference into the local combo, as is the other block below, so combo has to
    // live until the last event.
    const Block &seeker = SeekerBlock(combo);
    const Block &other = seeker == combo.block0 ? combo.block1 : combo.block0;
    const Fix64 duration =
        moveSeekerControllerMechanic->CloneAndMoveView(seeker, target, GrabTrait(seeker, other), other);
    // The launch above got the selected layer. Both hits below go to the layer of depth, or to
    // layer 0 if depth is null.
    target.z = depth ? depth->DefaultValue() : 0;
    // The pattern at the seeker's own cell carries no duration, unlike the hits at the target.
    if (seeker.GetTraitBool(tappable))
        originBreakPatternAction.Invoke(seeker.Cell(), originPattern);
    breakAction.Invoke(target, duration);
    breakPatternAction.Invoke(target, breakerPattern, duration);
}

// --- Seekers with several targets ---

void ComboCreateSeekerBreaker::Describe(TypeDescription<ComboCreateSeekerBreaker> type) {
    type.Base<Mechanic>()
        .Fields<&ComboCreateSeekerBreaker::depth, &ComboCreateSeekerBreaker::tappable,
                &ComboCreateSeekerBreaker::tappableSeekerOriginBreak, &ComboCreateSeekerBreaker::targetSelectMechanic,
                &ComboCreateSeekerBreaker::originPattern, &ComboCreateSeekerBreaker::moveSeekerControllerMechanic,
                &ComboCreateSeekerBreaker::comboToNumber, &ComboCreateSeekerBreaker::breakAction,
                &ComboCreateSeekerBreaker::originBreakPatternAction>()
        .Mark(Handlers<&ComboCreateSeekerBreaker::OnCombo>());
}
DESCRIBED_TYPE(ComboCreateSeekerBreaker, "PuzzleGame.ComboCreateSeekerBreaker")

void ComboCreateSeekerBreaker::InitialSetup() {
    FindRule(targetSelectMechanic);
    FindRule(moveSeekerControllerMechanic);
    shouldCreate = false;
    cachedBlockCombo = {};
}

void ComboCreateSeekerBreaker::OnCombo(const Block::Combo &combo) {
    if (!comboToNumber.contains(combo.combo))
        return;
    // Checked before any trait is set, so a rejected combo leaves its blocks unchanged.
    if (shouldCreate)
        throw InvalidOperationError("ComboCreateSeekerBreaker: contain multiple combo in same Tick, improve cache");
    ShowOriginForTappable(combo.block0);
    ShowOriginForTappable(combo.block1);
    shouldCreate = true;
    cachedBlockCombo = combo;
}

void ComboCreateSeekerBreaker::ShowOriginForTappable(const Block &block) const {
    if (block.GetTraitBool(tappable))
        block.SetTrait(tappableSeekerOriginBreak, 1);
}

void ComboCreateSeekerBreaker::Tick(const PuzzleGame::Tick &) {
    // The flag and the combo are taken out before any event is raised, so a combo that follows
    // from these events is noted for a later tick instead of throwing.
    if (!std::exchange(shouldCreate, false))
        return;
    const Block::Combo combo = std::exchange(cachedBlockCombo, {});
    // OnCombo stores only combos that are in the map, so at() finds the key.
    const int32_t count = comboToNumber.at(combo.combo);
    // Must come before the calls of CreateSeeker, which fetch the calculated targets by index.
    targetSelectMechanic->CalculateTargets(count);
    CreateSeeker(0, combo.block0);
    CreateSeeker(1, combo.block1);
    // Further seekers start from block0. With a count of 4, the origins are block0, block1, block0
    // and block0.
    for (int32_t i = 2; i < count; ++i)
        CreateSeeker(i, combo.block0);
}

void ComboCreateSeekerBreaker::CreateSeeker(int32_t index, const Block &originBlock) {
    Vector3Int target;
    // With no target for this index, nothing flies and no event is raised; the other seekers
    // aren't affected.
    if (!targetSelectMechanic->GetTarget(target, index))
        return;
    const Fix64 duration = moveSeekerControllerMechanic->CloneAndMoveView(originBlock, target);
    target.z = depth ? depth->DefaultValue() : 0;
    // Raised for each seeker that takes off, so a tappable block0 can raise it several times for
    // one combo.
    if (originBlock.GetTraitBool(tappable))
        originBreakPatternAction.Invoke(originBlock.Cell(), originPattern);
    breakAction.Invoke(target, duration);
}

}
