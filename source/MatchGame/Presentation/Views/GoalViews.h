#pragma once

#include "MatchGame/Board/ViewTypes.h"

#include "Engine/UI/Views/AnimatorView.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class Tweener;
}

// The goals that the player sees above the board.
namespace MatchGame {

class BlockGoalSet;
class Queue;
class Simulator;

// One goal, with its picture and the number that is left. Pieces fly to it and are counted when they arrive; then its
// animator gets the trigger "Consume".
class GoalView : public Norvex::AnimatorView {
public:
    const std::string &Id() const { return id; }
    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    // If check marks are enabled, a negative count hides both the number and the mark.
    void SetCount(int32_t newCount);
    // Added to the displayed number, from the next SetCount on.
    void SetCountTextOffset(int32_t offset) { countTextOffset = offset; }
    // Null removes the picture.
    void SetIcon(Norvex::View *icon, bool hideCount);
    // Whether a check mark replaces the number when nothing is left. Ignored by goals without a check mark.
    virtual void SetEnableCheckmark(bool enable) {}

    // Lets the piece fly to the goal, which counts it on arrival; with effectOnly it isn't counted. `Consume()` counts
    // one piece at once.
    void Consume(Norvex::View *doober, const Action &onComplete, bool effectOnly);
    void Consume();
    void Add() { SetCount(count + 1); }

    static void Describe(TypeDescription<GoalView> type);

protected:
    int32_t ShownCount() const { return count + countTextOffset; }
    virtual void UpdateCount();
    // Changes the number when a piece has been counted.
    virtual void ApplyConsume() { SetCount(count - 1); }

    Ref<Label> countText;
    bool hideCount = false;

private:
    void OnArrived(const Ref<Norvex::View> &doober, const Action &onComplete, bool effectOnly);

    std::string id;
    // The parent of the picture.
    Ref<Transform> blockViewTransform;
    Ref<Transform> dooberDestination;
    // If true, flying pieces are children of the destination and follow it; if false, they fly in the world.
    bool parentToDestination = true;
    Ref<Norvex::Tweener> tweener;
    // Used instead of `tweener` if the configuration asks for the older flights.
    Ref<Norvex::Tweener> legacyTweener;
    // Fires onConsumeParameter each time a piece is counted.
    Ref<Norvex::AnimatorViewParameterEventBinding> animatorBinding;
    Ref<Norvex::AnimatorViewParameter> onConsumeParameter;

    int32_t count = 0;
    int32_t countTextOffset = 0;
};

// Counts down, and can show a check mark at the end.
class BlockGoalView final : public GoalView {
public:
    Hostside::Animator *Animator() const override;
    void SetEnableCheckmark(bool enable) override;

    static void Describe(TypeDescription<BlockGoalView> type);

protected:
    void UpdateCount() override;

private:
    Ref<Component> checkImage;
    Ref<AnimatorController> defaultAnimatorController;
    Ref<AnimatorController> legacyAnimatorController;
    bool enableCheckmark = true;
};

// Counts up the pieces that were collected.
class QuestGoalView final : public GoalView {
public:
    static void Describe(TypeDescription<QuestGoalView> type);

protected:
    void ApplyConsume() override { Add(); }
};

// The progress of all goals together. It only shows 100 % when all are done.
class BlockGoalProgressBar final : public Component {
public:
    void SetThreshold(int32_t percent) { threshold = percent; }
    void SetGoal(int32_t newGoal);
    void AddGoal(int32_t amount) { SetGoal(goal + amount); }
    void SetProgress(int32_t progress);
    void IncrementProgress() { SetProgress(currProgress + 1); }
    void SetGoalsLeft(int32_t left) { SetProgress(goal - left); }
    void Reset();

    static void Describe(TypeDescription<BlockGoalProgressBar> type);

private:
    float Fraction(int32_t progress) const { return goal > 0 ? static_cast<float>(progress) / goal : 0; }
    void Show(float fraction, int32_t percent, bool isPastThreshold);
    void Celebrate(const Ref<ParticleSystem> &particles);

    // From this percentage on the bar looks different.
    int32_t threshold = 100;
    Ref<Image> progressBar;
    Ref<Image> progressBarHighlight;
    Ref<Label> progressText;
    Ref<Sprite> defaultSprite;
    Ref<Sprite> defaultHighlightSprite;
    Ref<Sprite> pastThresholdSprite;
    Ref<Sprite> pastThresholdHighlightSprite;
    Ref<ParticleSystem> onProgressPfx;
    Ref<ParticleSystem> onThresholdCrossedPfx;
    Ref<ParticleSystem> onCompletePfx;
    // Gets the trigger "Progress", and must have the state "Idle".
    Ref<Animator> progressAnimator;

    int32_t currProgress = 0;
    int32_t goal = 0;
};

// Shows the goals of a board in their order.
class BlockGoalViewSet : public Norvex::ComponentBehavior {
public:
    // The views that are in use.
    virtual std::vector<GoalView *> GoalViews() const;
    // Returns the view of this goal. Goals without a view of their own share one, which may be null.
    GoalView *TryGetBlockGoalView(int32_t goalIndex) const;

    // Lets pieces fly from a point in the world to the goal. If there is no template, or with skipDoober, they are
    // counted at once.
    void Consume(int32_t goalIndex, const Norvex::View *dooberPrototype, const Vector3 &startPosition, int32_t count,
                 bool effectOnly, bool skipDoober);
    // Raises the goal's number when the goal asks for more.
    void Add(int32_t goalIndex, int32_t count);
    // Whether pieces are still flying.
    bool IsConsuming() const { return consumesInProgress > 0; }
    Signal<BlockGoalViewSet> onConsumeComplete;

    void Reset();
    // Shows the pictures and numbers of as many goals as there are views.
    virtual void ShowGoals(const BlockGoalSet &goals);
    // From now on the progress bar shows the progress in this simulator.
    void InitializeTotalGoal(Simulator &simulator);

    static void Describe(TypeDescription<BlockGoalViewSet> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

    std::vector<Ref<GoalView>> goalViews;

private:
    Norvex::View *CreateDoober(const Norvex::View &prototype, const Vector3 &position) const;
    void OnArrived(bool isLast);
    void OnConsumed();
    void SyncProgress(Queue &queue, bool didChange);
    void ShowGoalsLeft();
    void ForgetSimulator();

    Ref<Norvex::ComponentSetBinding> componentBinder;
    Ref<GoalView> defaultGoalView;
    // Flying pieces get the sorting layer of this canvas.
    Ref<Canvas> dooberSortingLayer;
    Ref<BlockGoalProgressBar> progressBar;

    // Set until the next Reset, which must come before the simulator is destroyed.
    Simulator *simulator = nullptr;
    Connection resolveEnd;
    int32_t consumesInProgress = 0;
    // Whether the bar must still catch up with the simulator, once the last flying piece has arrived.
    bool syncOnLastConsumeComplete = false;
};

// Adds further views if a level has more goals than `goalViews` can show. They are put before the usual ones.
class BlockGoalViewMultiSet final : public BlockGoalViewSet {
public:
    void SwitchGoalViewList(bool useExtended) { usingExtended = useExtended; }
    std::vector<GoalView *> GoalViews() const override;
    void ShowGoals(const BlockGoalSet &goals) override;

    static void Describe(TypeDescription<BlockGoalViewMultiSet> type);

private:
    std::vector<Ref<GoalView>> extendedGoalViews;
    bool usingExtended = false;
};

}
