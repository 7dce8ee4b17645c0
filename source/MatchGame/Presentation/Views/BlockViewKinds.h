#pragma once

#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/UI/Motion/AnimationController.h"
#include "Engine/UI/Views/AnimatorView.h"

// Views of blocks that need more than a BlockView offers, and what stands in their templates.
namespace MatchGame {

// Leaves something else behind when the block is gone than when it only lost a layer.
class BreakViewOptionsBlockView final : public BlockView {
public:
    static void Describe(TypeDescription<BreakViewOptionsBlockView> type);

protected:
    const Norvex::View *OwnBreakView(bool completelyBroken, bool altBreakView) const override;

private:
    Ref<Norvex::View> completelyBrokenViewPrototype;
};

// A block that grows together with its neighbours: each quarter has a picture of its own.
class TileMapBlockView final : public BlockView {
public:
    enum class Quadrant { TopLeft, TopRight, BottomLeft, BottomRight };

    // Corners lie a little above the rest.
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

// In a block's template: plays clips for what the block is told, beside its animators.
class BlockViewAnimationController final : public Norvex::AnimationController {
public:
    static void Describe(TypeDescription<BlockViewAnimationController> type);

protected:
    void OnCreated() override;
};

// Does something extra now and then while it idles.
class StochasticView final : public Norvex::AnimatorView {
public:
    // After the state that belongs to the parameter, each time. False when there is none.
    bool SetAnimationCallback(const Norvex::AnimatorViewParameter &parameter, const Action &callback);

    static void Describe(TypeDescription<StochasticView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    void DrawNextTrigger();

    // The state in which it may happen; at any other time it is left out.
    Ref<Norvex::AnimatorViewParameter> idle;
    Ref<Norvex::AnimatorViewParameter> triggerParameter;
    // Seconds from one to the next.
    float timeMin = 2;
    float timeMax = 4;

    float nextTrigger = 0;
    float elapsedTime = 0;
};

}
