/*
 * Places boosters on the board by turning plain pieces into them. For each AddBoosterToBoard
 * event, the bridge picks a random free piece, creates the booster's block and starts Run, which
 * locks the cell, raises onAddApply, waits for the flight to end and then morphs the piece. The
 * view's Fly moves the picture in the same time, but changes nothing on the board. The bridge's
 * cells and its count of flying boosters are shared by all events, and FinalSetup sets them up
 * anew. An event that finds no mapping or no piece is still reported as complete.
 */
#include "Game/Prototypes/AddBoosterToBoard.h"

#include "Foundation/Describe.h"
#include "Game/Boosters/BoardBoosterTweener.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace Tarrowby {

using namespace PuzzleGame;

void AddBoosterToBoardBridge::MorphTraitData::Describe(TypeDescription<MorphTraitData> type) {
    type.Fields<&MorphTraitData::blockDefinition, &MorphTraitData::customTrait>();
}
void AddBoosterToBoardBridge::Describe(TypeDescription<AddBoosterToBoardBridge> type) {
    using Self = AddBoosterToBoardBridge;
    // isTappableMapping isn't described, so it stays false until SwitchTappableMappingDict is
    // called.
    type.Base<Mechanic>()
        .Fields<&Self::morphMechanic, &Self::cloneBlockMechanic, &Self::defaultBlockDefinition, &Self::depth,
                &Self::mappingDict, &Self::tappableMappingDict, &Self::viewDuration, &Self::delayPerBooster,
                &Self::onAddApply>()
        .Mark(Handlers<&Self::SwitchTappableMappingDict>());
}
DESCRIBED_TYPE(AddBoosterToBoardBridge, "AddBoosterToBoardBridge")
void AddBoosterToBoardView::Describe(TypeDescription<AddBoosterToBoardView> type) {
    using Self = AddBoosterToBoardView;
    // ApplyAdd takes the same three values in the same order as onAddApply passes them, so the two
    // must change together.
    type.Base<Component>().Fields<&Self::boardController, &Self::boardBoosterEffect, &Self::yOffsetCurve>().Mark(
        Handlers<&Self::ApplyAdd>());
}
DESCRIBED_TYPE(AddBoosterToBoardView, "AddBoosterToBoardView")

void AddBoosterToBoardBridge::OnCreated() {
    handlers.Add<AddBoosterToBoard>(this, &AddBoosterToBoardBridge::OnAddBoosterToBoard);
}

void AddBoosterToBoardBridge::FinalSetup() {
    FindRule(morphMechanic);
    FindRule(cloneBlockMechanic);
    flying = 0;
    cells.clear();
    // Without the trait, the layer is 0. If its default value is 2, just the cells with z = 2 are
    // kept.
    const int32_t layer = depth ? depth->DefaultValue() : 0;
    for (const Vector3Int &cell : Simulator().Cells()) {
        if (cell.z == layer)
            cells.push_back(cell);
    }
}

void AddBoosterToBoardBridge::OnAddBoosterToBoard(AddBoosterToBoard &event) {
    // Chosen when the event arrives. A later switch doesn't change boosters that are already on
    // their way.
    const Mapping &mapping = isTappableMapping ? tappableMappingDict : mappingDict;
    const auto mapped = mapping.find(event.BoosterName);
    if (mapped == mapping.end()) {
        // Reported as complete all the same, because the flow before the level waits for every booster.
        Console::Error("booster to breaker mapping is not defined: " + event.BoosterName);
        event.OnComplete.TryCall();
        return;
    }
    BoardSimulator &simulator = Simulator();
    // Shuffled before each search, so that the first cell that fits is a random one. The list only
    // changes its order and stays complete.
    simulator.Randomizer().ShuffleList(cells);
    const auto place = std::ranges::find_if(cells, [&](const Vector3Int &cell) {
        const Block block = simulator.GetBlock(cell);
        // A falling piece is no target: it would have left the cell when the booster arrives.
        return block && !simulator.IsLocked(cell) && !simulator.IsMoving(block) &&
               block.Definition() == defaultBlockDefinition;
    });
    // No plain piece is free, so the booster is dropped, but its sender isn't kept waiting.
    if (place == cells.end()) {
        event.OnComplete.TryCall();
        return;
    }
    const auto &[definition, customTrait] = mapped->second;
    Block booster;
    // The trait is read from the piece that is to be replaced, so this must happen while that
    // piece is still in its cell.
    if (customTrait)
        cloneBlockMechanic->CloneCustomTraitCreate(definition, simulator.GetBlock(*place), customTrait, booster, false);
    else
        cloneBlockMechanic->Create(definition, *place, booster, false);
    // The count before the increment sets the delay. With 200 ms per booster, three sent together
    // start after 0, 0.2 and 0.4 seconds. If the first has landed when a fourth comes, two are
    // flying, and it waits 0.4 seconds.
    const Fix64 delay = DelayPerBooster() * Fix64(flying++);
    simulator.Scheduler().StartImmediate(Run(booster, *place, delay, event.OnComplete));
}

// The arguments are taken by value, because the task outlives the event that started it.
SteppedTask AddBoosterToBoardBridge::Run(Block booster, Vector3Int cell, Fix64 delay, Action onComplete) {
    BoardSimulator &simulator = Simulator();
    // Locked before the first wait and held through delay and flight, so that the search for the
    // next booster passes over this cell.
    if (!simulator.TryLock(cell, morphMechanic.Get()))
        throw InvalidOperationError("AddBoosterToBoardTask lock failed");
    if (delay > Fix64())
        co_await WaitFor(delay);
    onAddApply.Invoke(ViewDuration(), booster, cell);
    co_await WaitFor(ViewDuration());
    // No wait stands between unlocking and morphing, so another booster's task can't pick the cell
    // in between.
    simulator.Unlock(cell, morphMechanic.Get());
    morphMechanic->Morph(cell, booster, true);
    // Lowered before the callback, so that a booster sent from there isn't delayed by this one.
    --flying;
    onComplete.TryCall();
}

Routine AddBoosterToBoardView::Fly(float seconds, Block block, Vector3Int cell) {
    // Without a view the flight isn't shown, but Run still morphs the piece in time.
    const Ref<BlockController> view = boardController->ControllerOf(block);
    if (!view)
        co_return;
    const BoardSpace::Bounds &bounds = boardController->Simulator().BoardSpace().BoardBounds();
    // The view is tested at each use, because it may be gone once the tween has run.
    const auto setMask = [&](SpriteMaskInteraction interaction) {
        if (view && view->Sprite())
            view->Sprite()->SetMaskInteraction(interaction);
    };
    // The flight starts below the board, where the mask would hide the picture. With a lower edge
    // at -4, it starts at -9.
    setMask(SpriteMaskInteraction::None);
    view->GetTransform()->SetLocalPosition({bounds.LocalCenter().x, float(bounds.min.y) - yStartOffset, 0});
    RoutineCurveTween tween;
    tween.yOffsetCurve = yOffsetCurve;
    tween.Initialize(*view->GetTransform(), seconds, BoardSimulator::GetCellCenter(cell).ToVector3());
    co_await tween.RunAndWait();
    setMask(SpriteMaskInteraction::VisibleInsideMask);
    if (view && boardBoosterEffect)
        Instantiate(boardBoosterEffect, view->GetTransform())->ShowParticleEffect();
}

}
