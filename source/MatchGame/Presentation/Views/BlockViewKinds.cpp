/*
 * Varies and extends block views: by another choice of break effect, by a picture made of four
 * quarters, by clips that follow the block's animation parameters, and by an extra trigger at
 * random times. The first two derive from the block view, the third listens to its onParameter
 * signal, and the last works on an animator of its own.
 */
#include "MatchGame/Presentation/Views/BlockViewKinds.h"

#include "Engine/UI/Views/AnimatorComponents.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace MatchGame {

const Norvex::View *BreakViewOptionsBlockView::OwnBreakView(bool completelyBroken, bool altBreakView) const {
    // Goes before the alternative effect: altBreakView matters only if the block isn't completely
    // broken or has no prototype for that.
    return completelyBroken && completelyBrokenViewPrototype ? completelyBrokenViewPrototype.Get()
                                                             : BlockView::OwnBreakView(completelyBroken, altBreakView);
}

void BreakViewOptionsBlockView::Describe(TypeDescription<BreakViewOptionsBlockView> type) {
    type.Base<BlockView>().Fields<&BreakViewOptionsBlockView::completelyBrokenViewPrototype>();
}
DESCRIBED_TYPE(BreakViewOptionsBlockView, "MatchGame.BreakViewOptionsBlockView")

void TileMapBlockView::SetSprite(Quadrant quadrant, Hostside::Sprite *sprite, bool isCorner, bool flipX, bool flipY) {
    // The quadrant's value is the index, so the order must be that of the enum: BottomLeft is 2.
    const Ref<SpriteRenderer> *quadrants[] = {&topLeftQuadrant, &topRightQuadrant, &bottomLeftQuadrant,
                                              &bottomRightQuadrant};
    SpriteRenderer *renderer = quadrants[static_cast<size_t>(quadrant)]->Get();
    if (!renderer)
        return;
    renderer->SetSprite(sprite);
    renderer->SetFlipX(flipX);
    renderer->SetFlipY(flipY);
    Transform &transform = *renderer->GetTransform();
    // Keeps x and y. By default a corner gets the depth -0.1 and other sprites -0.09.
    transform.SetLocalPosition({transform.LocalPosition().XY(), isCorner ? cornerDepth : normalDepth});
}

void TileMapBlockView::Describe(TypeDescription<TileMapBlockView> type) {
    type.Base<BlockView>()
        .Fields<&TileMapBlockView::topLeftQuadrant, &TileMapBlockView::topRightQuadrant,
                &TileMapBlockView::bottomLeftQuadrant, &TileMapBlockView::bottomRightQuadrant,
                &TileMapBlockView::normalDepth, &TileMapBlockView::cornerDepth>();
}
DESCRIBED_TYPE(TileMapBlockView, "MatchGame.TileMapBlockView")

void BlockViewAnimationController::OnCreated() {
    AnimationController::OnCreated();
    // Listens to the outermost view, so that layers follow the triggers of the whole block.
    const std::vector<BlockView *> views = GetComponentsInParent<BlockView>(true);
    // The list runs from this object upwards, so the last view is the outermost.
    if (!views.empty())
        views.back()->onParameter.Add(Delegate(this, &BlockViewAnimationController::Set));
}

void BlockViewAnimationController::Describe(TypeDescription<BlockViewAnimationController> type) {
    type.Base<Norvex::AnimationController>();
}
DESCRIBED_TYPE(BlockViewAnimationController, "MatchGame.BlockViewAnimationController")

bool StochasticView::SetAnimationCallback(const Norvex::AnimatorViewParameter &parameter, const Action &callback) {
    const Hostside::Animator *animator = Animator();
    if (!animator)
        return false;
    for (auto *state : animator->GetBehaviours<Norvex::TriggeredStateExitBehavior>()) {
        // Compares addresses, so it must be the same parameter object and not just an equal one.
        // The first match gets the callback, in addition to those it already has.
        if (state->trigger != &parameter)
            continue;
        state->onExit.Add(callback);
        return true;
    }
    return false;
}

void StochasticView::OnCreated() {
    AnimatorView::OnCreated();
    // Without a first draw, nextTrigger would be 0 and the first update would already count as
    // due.
    DrawNextTrigger();
}

void StochasticView::DrawNextTrigger() {
    // With the default limits this is a time from 2 to 4 seconds. The excess of the last frame
    // isn't carried over.
    nextTrigger = SharedRandom().NextFloat(timeMin, timeMax);
    elapsedTime = 0;
}

void StochasticView::OnUpdate() {
    AnimatorView::OnUpdate();
    elapsedTime += FrameTime::Delta();
    if (elapsedTime < nextTrigger)
        return;
    // Drawn before the tests, so a missed chance isn't made up for: an animator that is busy now
    // waits for a whole new interval.
    DrawNextTrigger();
    Hostside::Animator *animator = Animator();
    if (!animator || !idle || !triggerParameter || !animator->CurrentState().Is(idle->AnimatorHash()))
        return;
    // A disabled animator wouldn't act on the trigger.
    animator->SetEnabled(true);
    triggerParameter->ApplyTo(*animator);
}

void StochasticView::Describe(TypeDescription<StochasticView> type) {
    using Self = StochasticView;
    type.Base<Norvex::AnimatorView>().Fields<&Self::idle, &Self::triggerParameter, &Self::timeMin, &Self::timeMax>();
}
DESCRIBED_TYPE(StochasticView, "MatchGame.StochasticView")

}
