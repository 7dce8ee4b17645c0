/*
 * Moves block views for show while the blocks on the board change state, and passes event values
 * on to an animator. For matches and seekers, a view is lifted out of its parent into the
 * component's own transform, tweened to another cell and then put back under its parent by a
 * shared helper. Fireworks depend on the order of breaks: the effector block comes first, as its
 * place becomes the starting point for marked blocks that break later. Views are looked up by
 * block through the board controller, and a block without a view is not animated.
 */
#include "SecondEngine/Presentation/EffectViews.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void BreakerCombiner::Describe(TypeDescription<BreakerCombiner> type) {
    using Self = BreakerCombiner;
    type.Base<Component>()
        .Fields<&Self::tweener, &Self::boardController, &Self::boardSimulator, &Self::breakDuration,
                &Self::suppressBreak, &Self::combiner, &Self::tweenDurationMS>()
        .Mark(Handlers<&Self::OnBlocksMatched>());
}
DESCRIBED_TYPE(BreakerCombiner, "PuzzleGame.BreakerCombiner")
void FireworksBridge::Describe(TypeDescription<FireworksBridge> type) {
    using Self = FireworksBridge;
    // `origin` is not among the fields, since it is run-time state that OnBreak fills in.
    type.Base<Component>()
        .Fields<&Self::fireworkView, &Self::fireworkTrait, &Self::effectorBlock, &Self::boardController,
                &Self::durationSec>()
        .Mark(Handlers<&Self::OnBreak>());
}
DESCRIBED_TYPE(FireworksBridge, "PuzzleGame.FireworksBridge")
void MoveSeekerControllerView::Describe(TypeDescription<MoveSeekerControllerView> type) {
    using Self = MoveSeekerControllerView;
    type.Base<Component>()
        .Fields<&Self::tweener, &Self::boardController, &Self::hitPointsTrait, &Self::breakTrait, &Self::breakDuration,
                &Self::fly>()
        .Mark(Handlers<&Self::OnApply>());
}
DESCRIBED_TYPE(MoveSeekerControllerView, "PuzzleGame.MoveSeekerControllerView")

static void LogMissingView() {
    Console::Error("Block controller not found for block, level probably unloaded already");
}

// A view on its way from one cell to another: it leaves its parent, so that nothing there moves or hides it, and comes
// back at the end.
struct Detour {
    // The destination is the view's own position plus the distance between the two cell centres,
    // so an offset inside the cell survives. With centres at x 1.5 and 3.5, a view at x 1.4 ends
    // at 3.4.
    Detour(BlockController &controller, Transform &layer, const Vector3Int &from, const Vector3Int &to)
        : place(controller.GetTransform()), parent(place->Parent()), origin(place->LocalPosition()),
          destination(origin + BoardSimulator::GetCellCenter(to).ToVector3() -
                      BoardSimulator::GetCellCenter(from).ToVector3()) {
        place->SetParent(&layer);
        // Sets the old local position again under the new parent, because a change of parent may
        // alter it. The numbers only mean the same place if the layer and the old parent share one
        // coordinate frame.
        place->SetLocalPosition(origin);
    }
    void Return() const {
        // The view or its parent may have been destroyed during the flight; then there is nothing
        // to put back.
        if (!place || !parent)
            return;
        place->SetParent(parent.Get());
        place->SetLocalPosition(destination);
    }

    // Members are initialized in the order of their declaration: `parent` reads `place`, and
    // `destination` reads `origin`, so keep this order.
    Ref<Transform> place, parent;
    Vector3 origin, destination;
};

// --- Gathering matched pieces ---

void BreakerCombiner::OnBlocksMatched(const Match &match) {
    if (!match.spawnBlockDefinition || match.spawnBlockDefinition->traits.GetValue(combiner) != 1)
        return;
    const Vector3Int target = match.instigator.Cell();
    for (const Vector3Int &cell : match.cells) {
        const Block block = boardSimulator->GetBlock(cell);
        if (!block)
            continue;
        // Both traits are set before the view is looked up, so a block without a view gets them
        // too.
        block.SetTrait(suppressBreak, 1);
        block.SetTrait(breakDuration, tweenDurationMS);
        BlockController *controller = boardController->ControllerOf(block);
        if (!controller) {
            LogMissingView();
            continue;
        }
        // The tween ends after this method has returned, so the callback shares ownership of the
        // detour and keeps it alive until then.
        const auto detour = std::make_shared<Detour>(*controller, *GetTransform(), cell, target);
        tweener->Activate(*tweener->TweenPrototype(), *controller, detour->origin, detour->destination,
                          {.onComplete = Action(controller, [detour] { detour->Return(); })});
    }
}

// --- Fireworks ---

void FireworksBridge::OnBreak(const Block &block) {
    BlockController *controller = boardController->ControllerOf(block);
    if (!controller)
        return;
    const Vector3 place = controller->GetTransform()->LocalPosition();
    if (block.Definition() == effectorBlock) {
        // Stays in force until the next effector block breaks, and marked blocks that break before
        // the first one get no firework.
        origin = place;
        return;
    }
    if (!origin || !block.GetTraitBool(fireworkTrait))
        return;
    // Clearing the mark first means that another break of the same block launches no second
    // firework.
    block.SetTrait(fireworkTrait, 0);
    // Start and end are local positions, so the firework goes under the same parent as the block's
    // view.
    Norvex::FireworkView &firework = *Instantiate(fireworkView, controller->GetTransform()->Parent());
    if (durationSec > 0)
        Destroy(firework.Host(), durationSec);
    else
        firework.OnShown().Set(Delegate(&firework, &Norvex::View::Discard));
    firework.Show({.origin = *origin, .destination = place});
}

// --- Seekers ---

void MoveSeekerControllerView::OnApply(const SeekerMoveData &seekerMoveData) {
    const SeekerMoveData data = seekerMoveData;
    tweener->tweenPrototype.duration = data.duration.ToFloat();
    if (data.otherBlock) {
        BlockController *seeker = boardController->ControllerOf(data.seekerBlock);
        BlockController *other = boardController->ControllerOf(data.otherBlock);
        // Returning here means that the seeker is neither flown nor broken by this component.
        if (!seeker || !other) {
            LogMissingView();
            return;
        }
        for (SpriteRenderer *renderer : seeker->GetComponentsInChildren<SpriteRenderer>()) {
            // Looks for the first renderer that is still empty and gives it the other block's
            // picture, so the seeker appears to carry that block. Renderers with a sprite keep
            // theirs.
            if (renderer->Sprite() || !other->Sprite())
                continue;
            renderer->SetSprite(other->Sprite()->Sprite());
            break;
        }
    }
    StartRoutine(Animate(data.seekerBlock, data.destination, data.delay.ToFloat()));
}

// The parameters are taken by value because the routine goes on after OnApply has returned, when a
// reference into its data would dangle.
Routine MoveSeekerControllerView::Animate(Block block, Vector3Int target, float delay) {
    const Ref<BlockController> controller = boardController->ControllerOf(block);
    if (!controller) {
        LogMissingView();
        co_return;
    }
    // Sets how masks clip the seeker's picture. Without a mask, the seeker can fly over the board's rim.
    const auto setMask = [&](SpriteMaskInteraction interaction) {
        if (controller->Sprite())
            controller->Sprite()->SetMaskInteraction(interaction);
    };
    setMask(SpriteMaskInteraction::None);
    // Must come before the detour, which records the view's local position as the start of the
    // flight.
    controller->UpdatePosition();
    const Detour detour(*controller, *GetTransform(), block.Cell(), target);
    block.RaiseParameter(fly);
    if (delay > 0)
        co_await WaitForSeconds(delay);
    // The view can be destroyed during a wait, so it is checked again after each one. If it is
    // gone, the routine ends without breaking the block.
    if (!controller)
        co_return;
    const auto tween = tweener->Activate(*tweener->TweenPrototype(), *controller, detour.origin, detour.destination);
    // A tween that has not started yet is not active either, so checking only for activity could
    // end the wait too early.
    co_await WaitWhile([&tween] { return tween->IsActive() || tween->IsWaitingToStart(); });
    if (!controller)
        co_return;
    setMask(SpriteMaskInteraction::VisibleInsideMask);
    detour.Return();
    // The hit points are set to zero before the break is announced and carried out, so listeners
    // to the parameter already find them at zero. The duration is converted from milliseconds: a
    // default value of 250 gives 0.25 seconds, and a missing trait gives 0.
    block.SetTrait(hitPointsTrait, 0);
    block.RaiseParameter(breakTrait);
    block.Break(MsToSec(breakDuration ? breakDuration->DefaultValue() : 0));
}

}

namespace PuzzleGame::BlockSmash {

void AnimatorAdaptor::Describe(TypeDescription<AnimatorAdaptor> type) {
    using Self = AnimatorAdaptor;
    using Parameter = const Ref<Trait> &;
    // SetBool and SetInt are overloaded, so a cast has to select which version each handler refers
    // to.
    type.Base<Component>().Fields<&Self::animator>().Mark(
        Handlers<&Self::SetTrigger, &Self::ClearTrigger, static_cast<void (Self::*)(Parameter, bool)>(&Self::SetBool),
                 static_cast<void (Self::*)(Parameter)>(&Self::SetBool), &Self::ClearBool,
                 static_cast<void (Self::*)(Parameter, int32_t)>(&Self::SetInt),
                 static_cast<void (Self::*)(Parameter, float)>(&Self::SetInt), &Self::SetFloat>());
}
DESCRIBED_TYPE(AnimatorAdaptor, "BlockSmash.AnimatorAdaptor")

void AnimatorAdaptor::SetTrigger(const Ref<Trait> &parameter) { animator->SetTrigger(parameter->Name()); }
void AnimatorAdaptor::ClearTrigger(const Ref<Trait> &parameter) { animator->ResetTrigger(parameter->Name()); }
void AnimatorAdaptor::SetBool(const Ref<Trait> &parameter, bool value) { animator->SetBool(parameter->Name(), value); }
// The float overload also ends up here after its value is cut towards zero: 2.9 arrives as 2, and
// -2.9 as -2.
void AnimatorAdaptor::SetInt(const Ref<Trait> &parameter, int32_t value) {
    if (IsActiveAndEnabled())
        animator->SetInteger(parameter->Name(), value);
}
void AnimatorAdaptor::SetFloat(const Ref<Trait> &parameter, float value) {
    if (IsActiveAndEnabled())
        animator->SetFloat(parameter->Name(), value);
}

}
