#pragma once

#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/UI/Motion/AnimationController.h"
#include "Engine/UI/Views/AnimatorView.h"

// Subclasses of BlockView, and components for the templates of blocks.
namespace MatchGame {

// Has a special break effect for when the block is completely broken, and not only loses a layer.
class BreakViewOptionsBlockView final : public BlockView {
public:
    static void Describe(TypeDescription<BreakViewOptionsBlockView> type);

protected:
    const Norvex::View *OwnBreakView(bool completelyBroken, bool altBreakView) const override;

private:
    Ref<Norvex::View> completelyBrokenViewPrototype;
};

// A block whose look connects with its neighbours: each quarter has its own sprite.
class TileMapBlockView final : public BlockView {
public:
    enum class Quadrant { TopLeft, TopRight, BottomLeft, BottomRight };

    // A corner lies a little in front of the other sprites.
    void SetSprite(Quadrant quadrant, Hostside::Sprite *sprite, bool isCorner, bool flipX, bool flipY);

    static void Describe(TypeDescription<TileMapBlockView> type);

private:
    Ref<SpriteRenderer> topLeftQuadrant;
    Ref<SpriteRenderer> topRightQuadrant;
    Ref<SpriteRenderer> bottomLeftQuadrant;
    Ref<SpriteRenderer> bottomRightQuadrant;
    float normalDepth = -0.09f;
    float cornerDepth = -0.1f;
};

// A component for the templates of blocks. Whenever the block's view sets an animation parameter, plays the clip for
// it.
class BlockViewAnimationController final : public Norvex::AnimationController {
public:
    static void Describe(TypeDescription<BlockViewAnimationController> type);

protected:
    void OnCreated() override;
};

// Starts an extra animation now and then while it idles.
class StochasticView final : public Norvex::AnimatorView {
public:
    // Calls back each time that the animator leaves the state for this parameter. Returns false if there is no such
    // state.
    bool SetAnimationCallback(const Norvex::AnimatorViewParameter &parameter, const Action &callback);

    static void Describe(TypeDescription<StochasticView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    void DrawNextTrigger();

    // The trigger is only set while the animator is in this state. In any other state it is skipped.
    Ref<Norvex::AnimatorViewParameter> idle;
    Ref<Norvex::AnimatorViewParameter> triggerParameter;
    // The shortest and the longest time between two extra animations, in seconds.
    float timeMin = 2;
    float timeMax = 4;

    float nextTrigger = 0;
    float elapsedTime = 0;
};

}
