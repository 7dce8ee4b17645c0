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

// The components of a kind on an object and below it, also inactive ones: looked up once, and again after Reset.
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

// Exchanges materials when a view begins and ceases to be animated.
class AnimatedViewMaterialSwapper final : public Component {
public:
    void Animate(bool enable);
    static void Describe(TypeDescription<AnimatedViewMaterialSwapper> type);

private:
    // A material of each list for each renderer.
    std::vector<Ref<SpriteRenderer>> renderers;
    std::vector<Ref<Material>> animatedMaterials;
    std::vector<Ref<Material>> staticMaterials;
    // Seen only while it is animated.
    std::vector<Ref<SceneObject>> animatedObjects;
};

// One block on the screen. Templates put it on their root object, with everything visible below the "view" transform;
// a block of several layers has a nested block view for each. Command handlers get it from the board controller and
// drive it with what follows.
//
// All animators below it hear every trigger and parameter. What a trigger starts is a state with a FlowStateBehavior
// (see FlowStateBehavior.h); a view without one for the trigger has nothing to wait for.
class BlockView : public Norvex::View {
public:
    // --- Animation ---

    // Calls back once, when the last animator has left the state that the trigger starts; at once where none has such
    // a state, or all are in it already. The speed holds for the whole animators.
    void TriggerAnimation(const Norvex::AnimatorViewParameter *trigger, const Action &onComplete = {}, float speed = 1);
    void SetAnimatorParameter(const Norvex::AnimatorViewParameter *parameter, const Norvex::AnimatorValue &value = {});
    bool IsAnimationActive(const Norvex::AnimatorViewParameter &trigger);
    static FlowStateController GetFlowStateController(Animator &animator);
    // All that is triggered and set, for those who show it in another way.
    Signal<BlockView, const Norvex::AnimatorViewParameter &> onParameter;

    // The root animator rests when it isn't needed: switched off as soon as it has come to an end. Some views never
    // rest, unless forced.
    void EnableAnimator();
    void DisableAnimator(bool force = false);
    // An animator that belongs to something else in this view. It is switched off and left alone from then on.
    void AddAnimatorToBlackList(Animator &animator);

    // --- Breaking and leaving ---

    // Plays the trigger, unless only effects are wanted, and leaves the break effects where the view stands.
    void BreakWithEffect(const Norvex::AnimatorViewParameter *trigger, const BreakContext &context,
                         bool completelyBroken, bool effectsOnly, const Action &onComplete, float speed = 1);
    // The effect for what has broken the block, where it has one of its own.
    const Norvex::View *TryGetInstigatorPrototype(NameId instigator) const;
    // Waits for triggered animations that somebody waits for.
    void Discard() override;

    // --- Falling, sliding, and changing into another view ---

    void Drop(DropRequest request);
    // On its depth, with the curves of the prototype; in place of a slide that is under way.
    void Slide(const Mover &prototype, const Vector2 &destination, float duration, const Action &onComplete);
    // The other one falls on in its place.
    void MoveComponentsTo(BlockView &other);
    void SyncWith(const BlockView &other) { SetLocalPosition(other.GetTransform()->LocalPosition()); }
    // The tween that moves it at present, if any.
    std::shared_ptr<Norvex::Tween> currentMoveTween;

    // --- Place in the hierarchy. All of these keep the place in the world ---

    // For a while: it goes back to the one that it had.
    void PushParent(Transform *newParent);
    void PopParent();
    // The layers stay on the screen while the view itself is animated alone.
    void DeparentChildren();
    void ReparentChildren();

    // --- Look ---

    Hostside::Sprite *Sprite() const;
    // What it answers with from now on. Nothing on the screen changes.
    void SetSprite(Hostside::Sprite *picture) { spriteOverride = picture; }
    // 0xAARRGGBB.
    void SetTintColor(uint32_t color);

    SpriteMaskInteraction GetMask() const { return maskInteraction; }
    void SetMask(SpriteMaskInteraction interaction);
    // For all below it, without being remembered.
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // Of the sorting group, or of the sprites without one. Layers are named; an empty name changes nothing.
    std::string GetSortingLayer();
    void SetSortingLayer(std::string_view name);
    void SetSortingLayer(int layer);
    int GetSortingOrder();
    void SetSortingOrder(int order);
    void CacheCurrentSortingLayer() { cachedSortingLayer = GetSortingLayer(); }
    void UseCachedSortingLayer() { SetSortingLayer(cachedSortingLayer); }
    void CacheCurrentSortingOrder() { cachedSortingOrder = GetSortingOrder(); }
    void UseCachedSortingOrder() { SetSortingOrder(cachedSortingOrder); }

    // Something was added to it or taken away.
    void ResetCaches();

    // --- What designers set ---

    // Layers and the preview of a contained block go below these; without a preview parent it is the view.
    Ref<Transform> view;
    Ref<Transform> previewParent;
    // What springs move.
    Ref<Transform> dynamicsTransform;
    // Some blocks carry one.
    Ref<CharacterView> characterView;

    // --- What the makers of views set ---

    bool showContainedBlocks = true;
    // The looks of a variant that a layer stands for; 0 for all.
    uint64_t displayFlag = 0;
    // Sounds of the board by index; -1 is none. The final one falls back on the usual one.
    int32_t breakSoundIndex = -1;
    int32_t finalBreakSoundIndex = -1;
    std::vector<int32_t> additionalBreakSoundIndex;
    std::vector<int32_t> additionalFinalBreakSoundIndex;

    static void Describe(TypeDescription<BlockView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override;

    // What the view leaves behind when it breaks.
    virtual const Norvex::View *OwnBreakView(bool completelyBroken, bool altBreakView) const;

private:
    struct InstigatorBreakEffect {
        std::vector<Ref<BlockDefinition>> instigators;
        Ref<Norvex::View> breakView;
        static void Describe(TypeDescription<InstigatorBreakEffect> type);
    };
    struct ActiveAnimation;

    // But those on the black list.
    template <typename F>
    void ForEachAnimator(F action);
    // The nested views.
    template <typename F>
    void ForEachLayer(F action) const;
    // The sorting group and the sprites.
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
    // In cells.
    Vector2 breakViewGridSizeOffset;
    std::vector<InstigatorBreakEffect> instigatorBreakEffects;
    // The root animator: that of the object, unless another one is set.
    Ref<Animator> animator;
    bool animatorAlwaysEnabled = false;
    // Idle animations start up to this many seconds apart.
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
