#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/UI/Views/View.h"
#include "Hostside/Drawing/Drawable.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Drawing/SpriteRenderer.h"

#include <memory>
#include <optional>
#include <set>

namespace Norvex {
class Tween;
}

namespace MatchGame {

class CharacterView;
class FlowStateController;
class IDropper;
class Mover;
struct DropRequest;

// Caches the components of a type on an object and its children, also inactive ones. Reset makes the next Get search
// again.
template <typename T>
class ComponentCache {
public:
    const std::vector<Ref<T>> &Get(const Component &owner) {
        if (!components) {
            const std::vector<T *> found = owner.GetComponentsInChildren<T>(true);
            components.emplace(found.begin(), found.end());
        }
        return *components;
    }
    void Reset() { components.reset(); }

private:
    std::optional<std::vector<Ref<T>>> components;
};

// Switches materials when a view begins or stops to be animated.
class AnimatedViewMaterialSwapper final : public Component {
public:
    void Animate(bool enable);
    static void Describe(TypeDescription<AnimatedViewMaterialSwapper> type);

private:
    // Each list of materials has one for each renderer.
    std::vector<Ref<SpriteRenderer>> renderers;
    std::vector<Ref<Material>> animatedMaterials;
    std::vector<Ref<Material>> staticMaterials;
    // Active only while the view is animated.
    std::vector<Ref<SceneObject>> animatedObjects;
};

// One block on the screen. In templates it belongs to the root object, with everything visible below the "view"
// transform. A block of several layers has a nested block view for each. Command handlers get the view from the board
// controller.
//
// All animators in the view get every parameter. TriggerAnimation starts only states with a FlowStateBehavior for the
// trigger.
class BlockView : public Norvex::View {
public:
    // --- Animation ---

    // Starts the trigger's state in all animators that have it and aren't in it yet. Calls back once they have all left
    // it, or at once if there are none. The speed applies to everything that the animators play, not only to this
    // state.
    void TriggerAnimation(const Norvex::AnimatorViewParameter *trigger, const Action &onComplete = {}, float speed = 1);
    void SetAnimatorParameter(const Norvex::AnimatorViewParameter *parameter, const Norvex::AnimatorValue &value = {});
    bool IsAnimationActive(const Norvex::AnimatorViewParameter &trigger);
    static FlowStateController GetFlowStateController(Animator &animator);
    // Raised for each trigger and parameter, so that components without an animator can play their clips.
    Signal<BlockView, const Norvex::AnimatorViewParameter &> onParameter;

    // Enables the root animator, or disables it as soon as its animation has ended. Some views keep theirs enabled
    // unless `force` is set.
    void EnableAnimator();
    void DisableAnimator(bool force = false);
    // Excludes an animator that belongs to something else in this view: it is disabled, and gets no more triggers.
    void AddAnimatorToBlackList(Animator &animator);

    // --- Breaking and removal ---

    // Starts the trigger, unless only effects are wanted, and creates the break effects at the view's position.
    void BreakWithEffect(const Norvex::AnimatorViewParameter *trigger, const BreakContext &context,
                         bool completelyBroken, bool effectsOnly, const Action &onComplete, float speed = 1);
    // The view's special effect for breaks by this instigator, if any.
    const Norvex::View *TryGetInstigatorPrototype(NameId instigator) const;
    // Waits until all triggered animations with a callback are over, and then discards the view.
    void Discard() override;

    // --- Movement, and replacement by another view ---

    void Drop(DropRequest request);
    // Slides the view to the destination with the curves of the prototype, and keeps its depth. Replaces a slide that
    // is still running.
    void Slide(const Mover &prototype, const Vector2 &destination, float duration, const Action &onComplete);
    // Moves the dropper, and with it a running fall, to the other view.
    void MoveComponentsTo(BlockView &other);
    void SyncWith(const BlockView &other) { SetLocalPosition(other.GetTransform()->LocalPosition()); }
    // Set only while the command MoveBlock moves the view, not during falls and slides.
    std::shared_ptr<Norvex::Tween> currentMoveTween;

    // --- Place in the hierarchy. All of these keep the position in the world ---

    // Changes the parent temporarily. PopParent restores it.
    void PushParent(Transform *newParent);
    void PopParent();
    // Moves the layers out of the view, so that they stay unchanged while it is animated.
    void DeparentChildren();
    void ReparentChildren();

    // --- Appearance ---

    Hostside::Sprite *Sprite() const;
    // Changes only what Sprite() returns, not what is visible.
    void SetSprite(Hostside::Sprite *picture) { spriteOverride = picture; }
    // The colour is 0xAARRGGBB.
    void SetTintColor(uint32_t color);

    SpriteMaskInteraction GetMask() const { return maskInteraction; }
    void SetMask(SpriteMaskInteraction interaction);
    // Changes the mask interaction of all renderers. GetMask() still returns the one that was set with SetMask.
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // The sorting layer and order of the sorting group; of the sprites if there is none. An empty name changes nothing.
    std::string GetSortingLayer();
    void SetSortingLayer(std::string_view name);
    void SetSortingLayer(int layer);
    int GetSortingOrder();
    void SetSortingOrder(int order);
    void CacheCurrentSortingLayer() { cachedSortingLayer = GetSortingLayer(); }
    void UseCachedSortingLayer() { SetSortingLayer(cachedSortingLayer); }
    void CacheCurrentSortingOrder() { cachedSortingOrder = GetSortingOrder(); }
    void UseCachedSortingOrder() { SetSortingOrder(cachedSortingOrder); }

    // Call this after adding or removing components or layers.
    void ResetCaches();

    // --- Set by designers ---

    // The parent of layers. The preview of a contained block belongs to previewParent, or to `view` if that is null.
    Ref<Transform> view;
    Ref<Transform> previewParent;
    // The part of the view that is pushed and tilted by springs.
    Ref<Transform> dynamicsTransform;
    // Null for blocks without a character.
    Ref<CharacterView> characterView;

    // --- Set when the view is created ---

    bool showContainedBlocks = true;
    // The display flags of this layer's variant. The layer's break effect appears when a variant with one of these
    // flags is hit, or always if this is 0.
    uint64_t displayFlag = 0;
    // Indices of the board's sounds; -1 for none. Without a final sound the usual one is played.
    int32_t breakSoundIndex = -1;
    int32_t finalBreakSoundIndex = -1;
    std::vector<int32_t> additionalBreakSoundIndex;
    std::vector<int32_t> additionalFinalBreakSoundIndex;

    static void Describe(TypeDescription<BlockView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override;

    // The effect that the view leaves behind when it breaks.
    virtual const Norvex::View *OwnBreakView(bool completelyBroken, bool altBreakView) const;

private:
    struct InstigatorBreakEffect {
        std::vector<Ref<BlockDefinition>> instigators;
        Ref<Norvex::View> breakView;
        static void Describe(TypeDescription<InstigatorBreakEffect> type);
    };
    struct ActiveAnimation;

    // Calls the action for each animator that isn't in animatorBlackList.
    template <typename F>
    void ForEachAnimator(F action);
    // Calls the action for each nested block view.
    template <typename F>
    void ForEachLayer(F action) const;
    // Calls the action for the sorting group, if there is one, and for each sprite renderer.
    template <typename F>
    void ForEachSorted(F action);
    SortingGroup *FirstSortingGroup();
    const Sorted *FirstSorted();

    void OnAnimationExit(ActiveAnimation &animation);
    void EnableIdleAnimations(bool enable);
    void ShowBreakView(const BlockView &source, const Norvex::View *prototype, const BreakContext &context);

    Ref<Hostside::Sprite> sprite;
    Ref<Norvex::View> breakViewPrototype;
    Ref<Norvex::View> altBreakViewPrototype;
    // Moves the break effect. In cells.
    Vector2 breakViewGridSizeOffset;
    std::vector<InstigatorBreakEffect> instigatorBreakEffects;
    // The root animator; by default that of the view's object.
    Ref<Animator> animator;
    bool animatorAlwaysEnabled = false;
    // Idle animations start after a random delay, up to this many seconds.
    float randomOffsetIdleAnim = 0;
    Ref<AnimatedViewMaterialSwapper> animatedViewMaterialSwapper;

    Ref<Hostside::Sprite> spriteOverride;
    SpriteMaskInteraction maskInteraction = SpriteMaskInteraction::None;
    std::string cachedSortingLayer;
    int cachedSortingOrder = 0;

    int triggeredAnimCount = 0;
    bool onCompleteDiscard = false;
    bool disableAnimator = false;
    Ref<AnimatorController> usualController;
    Owned<AnimatorController> controllerWithoutIdle;
    std::set<uint32_t> animatorBlackList;
    bool deparentedChildren = false;
    Ref<Transform> pushedParent;
    std::shared_ptr<IDropper> dropper;
    std::shared_ptr<Mover> mover;

    ComponentCache<Animator> animators;
    mutable ComponentCache<BlockView> blockViews;
    ComponentCache<Renderer> renderers;
    ComponentCache<SpriteRenderer> sprites;
    ComponentCache<SortingGroup> sortingGroups;
};

}
