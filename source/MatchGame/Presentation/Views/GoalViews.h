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

// The goals of the board as the player sees them over it.
namespace MatchGame {

class BlockGoalSet;
class Queue;
class Simulator;

// One goal: its picture and the number that is left. Pieces fly to it and are counted when they arrive; then its
// animator gets the trigger "Consume".
class GoalView : public Norvex::AnimatorView {
public:
    const std::string &Id() const { return id; }
    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    // A negative one shows no number.
    void SetCount(int32_t newCount);
    // Added to the number that is shown, from the next count on.
    void SetCountTextOffset(int32_t offset) { countTextOffset = offset; }
    // None clears it.
    void SetIcon(Norvex::View *icon, bool hideCount);
    // Whether a mark takes the place of the number when nothing is left. Goals without such a mark don't care.
    virtual void SetEnableCheckmark(bool enable) {}

    // The piece flies there and then counts, unless it is only an effect. Or one counts at once.
    void Consume(Norvex::View *doober, const Action &onComplete, bool effectOnly);
    void Consume();
    void Add() { SetCount(count + 1); }

    static void Describe(TypeDescription<GoalView> type);

protected:
    int32_t ShownCount() const { return count + countTextOffset; }
    virtual void UpdateCount();
    // How one more changes the number.
    virtual void ApplyConsume() { SetCount(count - 1); }

    Ref<Label> countText;
    bool hideCount = false;

private:
    void OnArrived(const Ref<Norvex::View> &doober, const Action &onComplete, bool effectOnly);

    std::string id;
    // The icon hangs below this one.
    Ref<Transform> blockViewTransform;
    Ref<Transform> dooberDestination;
    // Pieces hang below the destination on their way, and so follow it; otherwise they fly in the world.
    bool parentToDestination = true;
    Ref<Norvex::Tweener> tweener;
    // In its place, where the configuration wants the older flights.
    Ref<Norvex::Tweener> legacyTweener;
    // Told of everything that is counted.
    Ref<Norvex::AnimatorViewParameterEventBinding> animatorBinding;
    Ref<Norvex::AnimatorViewParameter> onConsumeParameter;

    int32_t count = 0;
    int32_t countTextOffset = 0;
};

// Counts down to a mark.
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

// Counts up what was collected.
class QuestGoalView final : public GoalView {
public:
    static void Describe(TypeDescription<QuestGoalView> type);

protected:
    void ApplyConsume() override { Add(); }
};

// How much of all goals is done. It shows 100 % only at the end.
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

    // From this percentage on it looks different.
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
    // Gets the trigger "Progress", and rests in the state "Idle".
    Ref<Animator> progressAnimator;

    int32_t currProgress = 0;
    int32_t goal = 0;
};

// The goals of a board in their order.
class BlockGoalViewSet : public Norvex::ComponentBehavior {
public:
    // The ones in use.
    virtual std::vector<GoalView *> GoalViews() const;
    // The one at the index, else the one for all others; or none.
    GoalView *TryGetBlockGoalView(int32_t goalIndex) const;

    // So many pieces fly from the point in the world to the goal. Without a template, or with skipDoober, they count at
    // once.
    void Consume(int32_t goalIndex, const Norvex::View *dooberPrototype, const Vector3 &startPosition, int32_t count,
                 bool effectOnly, bool skipDoober);
    // The goal asks for more.
    void Add(int32_t goalIndex, int32_t count);
    // Pieces are on their way.
    bool IsConsuming() const { return consumesInProgress > 0; }
    Signal<BlockGoalViewSet> onConsumeComplete;

    void Reset();
    // With their pictures and numbers, as many as there are views.
    virtual void ShowGoals(const BlockGoalSet &goals);
    // From here on the overall progress follows this simulator.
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
    // Flying pieces lie on its sorting layer.
    Ref<Canvas> dooberSortingLayer;
    Ref<BlockGoalProgressBar> progressBar;

    // Until the next Reset, which whoever ends the simulator calls.
    Simulator *simulator = nullptr;
    Connection resolveEnd;
    int32_t consumesInProgress = 0;
    // The bar waits for what is still flying.
    bool syncOnLastConsumeComplete = false;
};

// Has further views, which come first in levels with more goals than it has of the others.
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
