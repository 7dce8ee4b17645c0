#pragma once

#include "Engine/UI/Motion/TweenViews.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Animation/Animator.h"
#include "SecondEngine/Breaking/SeekerMoveData.h"
#include "SecondEngine/Matching/Match.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace PuzzleGame {

// When a match makes a special, the other pieces slide into it before they break.
class BreakerCombiner final : public Component {
public:
    void OnBlocksMatched(const Match &match);

    static void Describe(TypeDescription<BreakerCombiner> type);

private:
    Ref<Norvex::PlaneTweener> tweener;
    Ref<Reference::BoardController> boardController;
    Ref<BoardSimulator> boardSimulator;
    Ref<Trait> breakDuration, suppressBreak;
    // The trait that a new special must have for the matched pieces to slide into it.
    Ref<Trait> combiner;
    int32_t tweenDurationMS = 200;
};

// After a special has broken, fireworks fly from its cell to all blocks that it has marked.
class FireworksBridge final : public Component {
public:
    void OnBreak(const Block &block);

    static void Describe(TypeDescription<FireworksBridge> type);

private:
    Ref<Norvex::FireworkView> fireworkView;
    Ref<Trait> fireworkTrait;
    Ref<BlockDefinition> effectorBlock;
    Ref<Reference::BoardController> boardController;
    // How long a firework stays. With 0 it stays until its animation has ended.
    float durationSec = 0;
    std::optional<Vector3> origin;
};

// Flies seekers to their targets, and breaks the seekers there.
class MoveSeekerControllerView final : public Component {
public:
    void OnApply(const SeekerMoveData &seekerMoveData);

    static void Describe(TypeDescription<MoveSeekerControllerView> type);

private:
    Routine Animate(Block block, Vector3Int target, float delay);

    Ref<Norvex::PlaneTweener> tweener;
    Ref<Reference::BoardController> boardController;
    Ref<Trait> hitPointsTrait, breakTrait, breakDuration, fly;
};

}

namespace PuzzleGame::BlockSmash {

// Lets events set an animator's parameters. A parameter is chosen by a Trait of the same name.
class AnimatorAdaptor final : public Component {
public:
    void SetTrigger(const Ref<Trait> &parameter);
    void ClearTrigger(const Ref<Trait> &parameter);
    void SetBool(const Ref<Trait> &parameter) { SetBool(parameter, true); }
    void SetBool(const Ref<Trait> &parameter, bool value);
    void ClearBool(const Ref<Trait> &parameter) { SetBool(parameter, false); }
    // Numbers only reach the animator while this component is active.
    void SetInt(const Ref<Trait> &parameter, int32_t value);
    void SetInt(const Ref<Trait> &parameter, float value) { SetInt(parameter, int32_t(value)); }
    void SetFloat(const Ref<Trait> &parameter, float value);

    static void Describe(TypeDescription<AnimatorAdaptor> type);

private:
    Ref<Animator> animator;
};

}
