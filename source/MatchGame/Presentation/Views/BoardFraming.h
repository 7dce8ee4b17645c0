#pragma once

#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Animation/Animator.h"

// Which of a level's boards is in sight, and what is fitted to it.
namespace MatchGame {

class GameModeIndicator;

// Brings the board that is played next into place. Nothing moves for the first one.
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

// With an animation that the trigger "SelectBoard" starts, for boards that take each other's place. The state in which
// it plays has a StateExitBehavior.
class AnimatorBoardViewSelector final : public BoardViewSelector {
public:
    static void Describe(TypeDescription<AnimatorBoardViewSelector> type);

private:
    void Prepare(BoardView &view, Transform &boardParent) override;
    void Move(Transform &boardParent, const Action &onArrived) override;
    Routine SwitchOffAnimator();

    Ref<Animator> animator;
    // Where the board before goes.
    Ref<Transform> priorBoardParent;
};

// By sliding the parent of all boards, which lie side by side.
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

// Keeps a camera on the outline of a board.
class CameraBoardViewConstraint final : public Component {
public:
    Ref<MatchGame::BoardView> boardView;
    static void Describe(TypeDescription<CameraBoardViewConstraint> type);

protected:
    void OnUpdate() override;

private:
    Ref<Camera> constraintCam;
};

// Keeps a picture as large as the longer side of a board's outline, and in its middle.
class SpriteBoardViewConstraint final : public Component {
public:
    Ref<MatchGame::BoardView> boardView;
    static void Describe(TypeDescription<SpriteBoardViewConstraint> type);

protected:
    void OnUpdate() override;

private:
    Ref<Renderer> spriteRenderer;
};

// Both, while a level of one game mode is played.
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
