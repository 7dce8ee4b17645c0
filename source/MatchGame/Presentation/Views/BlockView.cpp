/*
 * Runs the life of one block on the screen: it passes triggers and parameters to the animators
 * below it, creates break effects, leaves movement to a dropper or a mover, and changes parent,
 * tint, mask and sorting. Components are found through caches, which go stale when the hierarchy
 * changes and have to be reset then. Animations with a callback are counted, and a discard
 * requested while some are running waits for the last of them. Disabling the root animator is
 * likewise a request, carried out by a later update once the animator has settled.
 */
#include "MatchGame/Presentation/Views/BlockView.h"

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Presentation/Characters/CharacterView.h"
#include "MatchGame/Presentation/Motion/DropperV2.h"
#include "MatchGame/Presentation/Motion/FlowStateBehavior.h"
#include "MatchGame/Presentation/Motion/Mover.h"
#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

namespace {

// EnableIdleAnimations replaces the clip by this name, so it has to match the clip in the animator
// controllers.
constexpr std::string_view IdleClip = "Block_Ani_Idle";

// Whether all states have ended, and nothing else is about to start.
bool IsSettled(const Animator &animator) {
    // One layer that is in transition, loops or hasn't reached its end is enough to keep the
    // animator running. The normalized time is 0.5 halfway through a state and 1 at its end.
    for (int layer = 0; layer < animator.LayerCount(); layer++) {
        const AnimatorStateInfo state = animator.CurrentState(layer);
        if (animator.IsInTransition(layer) || state.loops || state.normalizedTime < 1)
            return false;
    }
    // A trigger that is still pending would start a state later, even though the current ones have
    // ended.
    return animator.PendingTriggers().empty();
}

}

template <typename F>
void BlockView::ForEachAnimator(F action) {
    // A copy, as the action may reset the cache.
    const std::vector<Ref<Animator>> all = animators.Get(*this);
    for (const Ref<Animator> &each : all) {
        if (each && !animatorBlackList.contains(each->InstanceId()))
            action(*each);
    }
}

template <typename F>
void BlockView::ForEachLayer(F action) const {
    // A copy here too, as actions discard layers or move them. The search includes this object, so
    // the view finds itself and must be skipped: Discard would otherwise call itself through this
    // loop.
    const std::vector<Ref<BlockView>> all = blockViews.Get(*this);
    for (const Ref<BlockView> &layer : all) {
        if (layer && layer != this)
            action(*layer);
    }
}

void BlockView::OnCreated() {
    View::OnCreated();
    // An animator assigned in the template has priority. There may be none at all, so the other
    // methods test for null.
    if (!animator)
        animator = GetComponent<Animator>();
    for (Animator *each : GetComponentsInChildren<Animator>(true))
        each->SetKeepsState(true);
    // Drawn once for each view, so that equal blocks don't idle in step. With a range of 2 the
    // offset lies between 0 and 2.
    if (animatorAlwaysEnabled && randomOffsetIdleAnim != 0 && animator)
        animator->SetFloat("Offset", SharedRandom().NextFloat(0, randomOffsetIdleAnim));
}

void BlockView::OnUpdate() {
    View::OnUpdate();
    // The request stays pending from frame to frame until the root animator has settled. A looping
    // state doesn't settle by itself, so it holds the request open. Without an animator the
    // request is just dropped.
    if (!disableAnimator || (animator && !IsSettled(*animator)))
        return;
    disableAnimator = false;
    if (animator)
        animator->SetEnabled(false);
}

void BlockView::OnDisabled() {
    // A pending request ends with the view's activity. After the view is enabled again,
    // DisableAnimator has to be called anew.
    disableAnimator = false;
    View::OnDisabled();
}

void BlockView::ResetCaches() {
    // The lists are destroyed here, so a reference obtained from Get must not be used after this
    // call. Each list is searched again at its next use.
    animators.Reset();
    blockViews.Reset();
    renderers.Reset();
    sprites.Reset();
    sortingGroups.Reset();
}

// --- Animation ---

struct BlockView::ActiveAnimation {
    // One object is shared by the exit callbacks of a single TriggerAnimation call, and lives as
    // long as one of them holds it.
    Action onComplete;
    int count = 0;
};

// Two counts are kept: the one in ActiveAnimation decides when onComplete runs, and
// triggeredAnimCount, which spans all calls, decides when a postponed Discard goes ahead. If two
// animators accept the trigger, the first count rises from 1 to 3, falls to 2 after the loop, and
// reaches 0 with the second exit.
void BlockView::TriggerAnimation(const Norvex::AnimatorViewParameter *trigger, const Action &onComplete, float speed) {
    if (!trigger)
        return onComplete();
    // The count starts at 1, so that onComplete isn't called before all animators have been triggered: starting one
    // state may end another.
    const auto animation = std::make_shared<ActiveAnimation>(ActiveAnimation{onComplete, 1});
    // Without a callback there is no exit handler and nothing is counted, so such an animation
    // doesn't hold up Discard.
    const Action onExit = onComplete ? Action(this, [this, animation] { OnAnimationExit(*animation); }) : Action();
    ForEachAnimator([&](Animator &each) {
        // The root animator may have been switched off by an earlier DisableAnimator. One on an
        // inactive object still fails the test below.
        each.SetEnabled(true);
        // Only enabled animators count, since a state of a disabled one would never end.
        if (!each.IsActiveAndEnabled() || !GetFlowStateController(each).TriggerAnimation(*trigger, onExit, speed))
            return;
        if (onComplete) {
            ++triggeredAnimCount;
            ++animation->count;
        }
    });
    // Takes back the initial 1. If no animator accepted the trigger, the callback runs here.
    if (--animation->count == 0)
        onComplete();
    // Raised even if no animator has the state. In that case onComplete has already run.
    onParameter.Raise(*trigger);
}

void BlockView::OnAnimationExit(ActiveAnimation &animation) {
    // Lowered before the callback, so that a Discard called from within onComplete no longer
    // counts this animation and can go ahead if it was the last.
    --triggeredAnimCount;
    if (--animation.count == 0)
        animation.onComplete();
    // The flag is cleared before the call, so a postponed discard is carried out once. While other
    // animations are running it stays set.
    if (triggeredAnimCount == 0 && std::exchange(onCompleteDiscard, false))
        Discard();
}

// Unlike TriggerAnimation, this counts nothing, so a Discard doesn't wait for what the parameter
// starts.
void BlockView::SetAnimatorParameter(const Norvex::AnimatorViewParameter *parameter,
                                     const Norvex::AnimatorValue &value) {
    if (!parameter)
        return;
    ForEachAnimator([&](Animator &each) {
        each.SetEnabled(true);
        parameter->ApplyTo(each, value);
    });
    onParameter.Raise(*parameter);
}

bool BlockView::IsAnimationActive(const Norvex::AnimatorViewParameter &trigger) {
    // Disabled animators are passed over, since one that was stopped in the middle of a state
    // would go on reporting it as active.
    for (const Ref<Animator> &each : animators.Get(*this)) {
        if (each && each->IsEnabled() && GetFlowStateController(*each).IsStateActive(trigger))
            return true;
    }
    return false;
}

FlowStateController BlockView::GetFlowStateController(Animator &animator) { return FlowStateController(animator); }

void BlockView::EnableAnimator() {
    // Withdraws a pending request, which would otherwise switch the animator off again in a later
    // update.
    disableAnimator = false;
    if (!animator)
        return;
    animator->SetEnabled(true);
    EnableIdleAnimations(true);
}

void BlockView::DisableAnimator(bool force) {
    if (animatorAlwaysEnabled && !force)
        return;
    // OnUpdate does the disabling. With `force` the idle animations are stopped right now; without
    // it the materials stay the animated ones.
    disableAnimator = true;
    if (force && animator)
        EnableIdleAnimations(false);
}

// The animator must not be null here; both callers test it first.
void BlockView::EnableIdleAnimations(bool enable) {
    // An animator that stays enabled is stopped by removing its idle clip.
    if (animatorAlwaysEnabled && animator->Controller() && (controllerWithoutIdle || !enable)) {
        // Built at the first stop, while the usual controller is still in place, and reused from
        // then on. Enabling before any stop skips the whole block, as there is nothing to restore.
        if (!controllerWithoutIdle) {
            usualController = animator->Controller();
            controllerWithoutIdle = AnimatorController::Over(*usualController);
            controllerWithoutIdle->SetClip(IdleClip, nullptr);
        }
        animator->SetController(enable ? usualController.Get() : controllerWithoutIdle.get());
    }
    if (animatedViewMaterialSwapper)
        animatedViewMaterialSwapper->Animate(enable);
}

// Disabling alone isn't enough: the actions given to ForEachAnimator enable what they get, so the
// next trigger would switch the animator on again.
void BlockView::AddAnimatorToBlackList(Animator &foreign) {
    foreign.SetEnabled(false);
    animatorBlackList.insert(foreign.InstanceId());
}

// --- Breaking and removal ---

void BlockView::BreakWithEffect(const Norvex::AnimatorViewParameter *trigger, const BreakContext &context,
                                bool completelyBroken, bool effectsOnly, const Action &onComplete, float speed) {
    // An inactive view can't play the state, so the callback runs at once and nobody waits for it
    // in vain. The effects below don't depend on this choice.
    if (IsActiveAndEnabled() && !effectsOnly)
        TriggerAnimation(trigger, onComplete, speed);
    else
        onComplete();
    if (!context.showTemplateBreakView)
        return;
    const bool altBreakView = BoardServices::Current().Configuration()->blocks.altBreakViewEnable;
    const BlockDefinition *definition = context.targetDefinition;
    // Content blocks leave an effect of their own only when completely broken. The qualified call
    // then bypasses a subclass's override, so they get the effect of the base class.
    if (!definition || definition->variantType != BlockDefinition::VariantType::Content)
        ShowBreakView(*this, OwnBreakView(completelyBroken, altBreakView), context);
    else if (completelyBroken)
        ShowBreakView(*this, BlockView::OwnBreakView(true, altBreakView), context);
    // Layers use the base class's effect as well. A layer with the flags 0b0110 shows it for a
    // context with 0b0100, but not for one with 0b1000.
    ForEachLayer([&](const BlockView &layer) {
        if (layer.displayFlag == 0 || (layer.displayFlag & context.variantDisplayFlag) != 0)
            ShowBreakView(layer, layer.BlockView::OwnBreakView(completelyBroken, altBreakView), context);
    });
}

const Norvex::View *BlockView::OwnBreakView(bool completelyBroken, bool altBreakView) const {
    // The usual effect also stands in for a missing alternative one. The result may be null, and
    // then ShowBreakView creates nothing.
    return altBreakView && altBreakViewPrototype ? altBreakViewPrototype.Get() : breakViewPrototype.Get();
}

void BlockView::ShowBreakView(const BlockView &source, const Norvex::View *prototype, const BreakContext &context) {
    if (!prototype)
        return;
    Norvex::View *effect = Instantiate(prototype);
    Transform &transform = *effect->GetTransform();
    // The effect becomes a sibling of this view, not a child, so it can outlast the view. Scale
    // and offset are set after the parent, since both are relative to it.
    transform.SetPosition(source.GetTransform()->Position());
    transform.SetParent(GetTransform()->Parent());
    transform.SetLocalScale(Vector3::One);
    // Shifts the effect from the centre of the first cell to that of the whole variant. A grid
    // size of 2 by 3 gives 0.5 and 1, so x grows by 0.5 and y falls by 1; a single cell gives no
    // shift.
    const Vector2 size = context.targetVariant ? context.targetVariant->gridSize : Vector2Int::One;
    const Vector2 offset = (size - Vector2::One) * 0.5f + source.breakViewGridSizeOffset;
    transform.SetLocalPosition(transform.LocalPosition() + Vector3(offset.x, -offset.y));
    // Nothing here keeps the effect, so it discards itself. The handler is set before Show, in
    // case the effect hides at once.
    effect->OnHidden().Set(Delegate(effect, &Norvex::View::Discard));
    effect->Show();
}

const Norvex::View *BlockView::TryGetInstigatorPrototype(NameId instigator) const {
    // The first entry that lists the instigator decides, even if its view is null. An unset name
    // matches no entry.
    for (const InstigatorBreakEffect &effect : instigatorBreakEffects) {
        if (instigator && ContainsName(effect.instigators, instigator))
            return effect.breakView.Get();
    }
    return nullptr;
}

void BlockView::Discard() {
    if (triggeredAnimCount > 0) {
        onCompleteDiscard = true;
        return;
    }
    // Deparented layers are no longer below this view and would stay behind without a discard of
    // their own.
    if (deparentedChildren)
        ForEachLayer([](BlockView &layer) { layer.Discard(); });
    View::Discard();
}

// --- Movement, and replacement by another view ---

void BlockView::Drop(DropRequest request) {
    // Created for the first fall and then kept, so a later request reaches the same dropper.
    if (!dropper) {
        dropper = std::make_shared<DropperV2>();
        dropper->Attach(*this);
    }
    dropper->Drop(std::move(request));
}

void BlockView::Slide(const Mover &prototype, const Vector2 &destination, float duration, const Action &onComplete) {
    // Works on a copy, so one prototype can serve many views. MoveComponentsTo doesn't hand the
    // mover over.
    mover = std::make_shared<Mover>(prototype);
    mover->Move(*this, destination, duration, *this, onComplete);
}

void BlockView::MoveComponentsTo(BlockView &other) {
    // Replaces the other view's dropper, even by null if this view has none. This view creates a
    // new one at its next Drop.
    other.dropper = std::exchange(dropper, nullptr);
    if (other.dropper)
        other.dropper->Attach(other);
}

// --- Place in the hierarchy ---

void BlockView::PushParent(Transform *newParent) {
    // There is room for one parent only, so pushes can't be nested: a second one overwrites the
    // first.
    pushedParent = GetTransform()->Parent();
    GetTransform()->SetParent(newParent);
}

void BlockView::PopParent() {
    if (pushedParent)
        GetTransform()->SetParent(pushedParent.Get());
    pushedParent = nullptr;
}

void BlockView::DeparentChildren() {
    deparentedChildren = true;
    ForEachLayer([this](BlockView &layer) { layer.PushParent(GetTransform()->Parent()); });
    // Triggers no longer reach the layers from here on. The list in blockViews must survive,
    // because a new search wouldn't find them: don't call ResetCaches before ReparentChildren.
    animators.Reset();
}

void BlockView::ReparentChildren() {
    deparentedChildren = false;
    ForEachLayer([](BlockView &layer) { layer.PopParent(); });
    // The next trigger searches again and includes the layers' animators.
    animators.Reset();
}

// --- Appearance ---

Hostside::Sprite *BlockView::Sprite() const {
    // The override comes first, then the assigned sprite, then the first renderer below the view,
    // even an inactive one. This also works on a prototype, as GetBlockSprite needs it.
    if (spriteOverride || sprite)
        return spriteOverride ? spriteOverride.Get() : sprite.Get();
    const auto *renderer = GetComponentInChildren<SpriteRenderer>(true);
    return renderer ? renderer->Sprite() : nullptr;
}

void BlockView::SetTintColor(uint32_t color) {
    // For example, 0x80FF4000 gives red 255, green 64, blue 0 and alpha 128.
    const Color tint = Color32(color >> 16 & 255, color >> 8 & 255, color & 255, color >> 24);
    for (const Ref<Renderer> &renderer : renderers.Get(*this)) {
        if (!renderer || dynamic_cast<ParticleSystem *>(renderer.Get()))
            continue;
        // Starts from the existing overrides, so that properties other than the colour are kept.
        MaterialProperties own = renderer->Overrides();
        own.SetColor("_Color", tint);
        renderer->SetOverrides(std::move(own));
    }
}

void BlockView::SetMask(SpriteMaskInteraction interaction) {
    maskInteraction = interaction;
    SetMaskInteraction(interaction);
}

void BlockView::SetMaskInteraction(SpriteMaskInteraction interaction) {
    for (const Ref<Renderer> &renderer : renderers.Get(*this)) {
        if (renderer)
            renderer->SetMaskInteraction(interaction);
    }
}

template <typename F>
void BlockView::ForEachSorted(F action) {
    // Group and sprites get the same value, so sprites with different orders have equal ones after
    // SetSortingOrder.
    if (SortingGroup *group = FirstSortingGroup())
        action(*group);
    for (const Ref<SpriteRenderer> &renderer : sprites.Get(*this)) {
        if (renderer)
            action(*renderer);
    }
}

SortingGroup *BlockView::FirstSortingGroup() {
    const std::vector<Ref<SortingGroup>> &all = sortingGroups.Get(*this);
    return all.empty() ? nullptr : all.front().Get();
}

const Sorted *BlockView::FirstSorted() {
    const Sorted *first = FirstSortingGroup();
    const std::vector<Ref<SpriteRenderer>> &all = sprites.Get(*this);
    return first || all.empty() ? first : all.front().Get();
}

std::string BlockView::GetSortingLayer() {
    const Sorted *first = FirstSorted();
    return first ? first->SortingLayerName() : "";
}
void BlockView::SetSortingLayer(std::string_view name) {
    // GetSortingLayer returns an empty name for a view with nothing to sort, so restoring a cached
    // layer is harmless there.
    if (!name.empty())
        SetSortingLayer(SortingLayers::Find(name));
}
void BlockView::SetSortingLayer(int layer) {
    ForEachSorted([&](Sorted &each) { each.SetSortingLayer(layer); });
}
int BlockView::GetSortingOrder() {
    const Sorted *first = FirstSorted();
    return first ? first->SortingOrder() : 0;
}
void BlockView::SetSortingOrder(int order) {
    ForEachSorted([&](Sorted &each) { each.SetSortingOrder(order); });
}

void AnimatedViewMaterialSwapper::Animate(bool enable) {
    const std::vector<Ref<Material>> &materials = enable ? animatedMaterials : staticMaterials;
    // Ends with the shorter list: of three renderers with two materials, the third keeps what it
    // has.
    for (size_t i = 0; i < std::min(renderers.size(), materials.size()); i++) {
        if (renderers[i])
            renderers[i]->SetSharedMaterial(materials[i].Get());
    }
    for (const Ref<SceneObject> &object : animatedObjects) {
        if (object)
            object->SetActive(enable);
    }
}

void AnimatedViewMaterialSwapper::Describe(TypeDescription<AnimatedViewMaterialSwapper> type) {
    type.Base<Component>()
        .Fields<&AnimatedViewMaterialSwapper::renderers, &AnimatedViewMaterialSwapper::animatedMaterials,
                &AnimatedViewMaterialSwapper::staticMaterials, &AnimatedViewMaterialSwapper::animatedObjects>();
}
DESCRIBED_TYPE(AnimatedViewMaterialSwapper, "MatchGame.AnimatedViewMaterialSwapper")

void BlockView::InstigatorBreakEffect::Describe(TypeDescription<InstigatorBreakEffect> type) {
    type.Fields<&InstigatorBreakEffect::instigators, &InstigatorBreakEffect::breakView>();
}

void BlockView::Describe(TypeDescription<BlockView> type) {
    type.Base<Norvex::View>()
        .Fields<&BlockView::view, &BlockView::previewParent, &BlockView::dynamicsTransform, &BlockView::characterView,
                &BlockView::showContainedBlocks, &BlockView::sprite, &BlockView::breakViewPrototype,
                &BlockView::altBreakViewPrototype, &BlockView::breakViewGridSizeOffset,
                &BlockView::instigatorBreakEffects, &BlockView::animator, &BlockView::animatorAlwaysEnabled,
                &BlockView::randomOffsetIdleAnim, &BlockView::animatedViewMaterialSwapper>();
}
DESCRIBED_TYPE(BlockView, "MatchGame.BlockView")

}
