#pragma once

#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Animation/Animator.h"

// Switches between a level's boards, and fits cameras and pictures to a board.
namespace MatchGame {

class GameModeIndicator;

// Moves the next board into place. The first board is placed without an animation.
class BoardViewSelector : public Component {
public:
    void Select(BoardView &view, Transform &boardParent, const Action &onComplete, bool hidePriorView);
    static void Describe(TypeDescription<BoardViewSelector> type);

protected:
    virtual void Prepare(BoardView &view, Transform &boardParent) = 0;
    virtual void Place(Transform &boardParent) {}
    virtual void Move(Transform &boardParent, const Action &onArrived) = 0;

    Ref<BoardView> priorView;
};

// Switches boards that take each other's place, with an animation that the trigger "SelectBoard" starts. The
// animation's state must have a StateExitBehavior.
class AnimatorBoardViewSelector final : public BoardViewSelector {
public:
    static void Describe(TypeDescription<AnimatorBoardViewSelector> type);

private:
    void Prepare(BoardView &view, Transform &boardParent) override;
    void Move(Transform &boardParent, const Action &onArrived) override;
    Routine SwitchOffAnimator();

    Ref<Animator> animator;
    // The previous board's parent during the animation.
    Ref<Transform> priorBoardParent;
};

// Slides the parent of all boards, which lie side by side.
class PlaneTweenBoardViewSelector final : public BoardViewSelector {
public:
    static void Describe(TypeDescription<PlaneTweenBoardViewSelector> type);

protected:
    void OnUpdate() override;

private:
    void Prepare(BoardView &view, Transform &boardParent) override;
    void Place(Transform &boardParent) override { boardParent.SetLocalPosition(destination); }
    void Move(Transform &boardParent, const Action &onArrived) override;

    Norvex::PlaneTween tween;
    Vector3 destination;
};

// Fits a camera to the outline of a board.
class CameraBoardViewConstraint final : public Component {
public:
    Ref<MatchGame::BoardView> boardView;
    static void Describe(TypeDescription<CameraBoardViewConstraint> type);

protected:
    void OnUpdate() override;

private:
    Ref<Camera> constraintCam;
};

// Centres a sprite on a board, and makes it as large as the longer side of the board's outline.
class SpriteBoardViewConstraint final : public Component {
public:
    Ref<MatchGame::BoardView> boardView;
    static void Describe(TypeDescription<SpriteBoardViewConstraint> type);

protected:
    void OnUpdate() override;

private:
    Ref<Renderer> spriteRenderer;
};

// Activates a camera and a sprite constraint in levels of one game mode.
class SpreadMaskController final : public Component {
public:
    void SetConstraints(BoardView &view);
    static void Describe(TypeDescription<SpreadMaskController> type);

protected:
    void OnCreated() override;

private:
    void OnLevelLoad(LevelLoadComplete &);

    Ref<CameraBoardViewConstraint> cameraConstraint;
    Ref<SpriteBoardViewConstraint> spriteConstraint;
    Ref<GameModeIndicator> spreadModeIndicator;
};

}
