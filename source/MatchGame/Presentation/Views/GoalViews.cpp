/*
 * Shows what is left of a level's goals and lets collected pieces fly to them. BlockGoalViewSet
 * creates the pieces and hands them to a GoalView, which runs the flight, reports the arrival and
 * then changes its number. The set counts the pieces in flight, and each arrival leads back to it.
 * The progress bar moves in single steps meanwhile, and is corrected from the simulator after a
 * resolve, but not before the flying pieces have landed. Call Reset before ShowGoals, and
 * InitializeTotalGoal to connect the bar.
 */
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/TweenViews.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

namespace {

using Norvex::DooberConfig;

// Reads the setting anew on each call. If the cache, the provider or the configuration is missing,
// the setting counts as off.
bool IsOn(bool DooberConfig::*setting) {
    const auto *roots = Norvex::Services::Container().ResolveOpt<Norvex::ConfigRootCache>();
    const auto *provider = roots ? roots->TryGet<Norvex::IDooberConfigProvider>() : nullptr;
    const std::shared_ptr<const DooberConfig> config = provider ? provider->GetDooberConfig() : nullptr;
    return config && (*config).*setting;
}

void SetActive(const Ref<Component> &component, bool isActive) {
    if (component)
        component->Host()->SetActive(isActive);
}

// Empty entries are skipped and later views move up: from {A, null, C}, C gets index 1. Goal
// indices refer to this shortened list.
void AddTo(std::vector<GoalView *> &views, const std::vector<Ref<GoalView>> &more) {
    for (const Ref<GoalView> &view : more) {
        if (view)
            views.push_back(view.Get());
    }
}

}

// --- One goal ---

void GoalView::SetCount(int32_t newCount) {
    // The count stops at -1, however many surplus pieces arrive, so a single Add brings it back to
    // 0.
    count = std::max(newCount, -1);
    UpdateCount();
}

void GoalView::UpdateCount() {
    if (countText)
        countText->SetText(std::to_string(ShownCount()));
}

void GoalView::Consume() {
    // Counts before the check below. The piece that takes the count from 1 to 0 still plays its
    // animation; a further one makes it -1 and plays nothing.
    ApplyConsume();
    if (count < 0 || !IsActive())
        return;
    Hostside::Animator *animator = Animator();
    if (animator && animator->Controller())
        animator->SetTrigger("Consume");
    if (animatorBinding && onConsumeParameter)
        animatorBinding->Raise(onConsumeParameter.Get());
}

void GoalView::SetIcon(Norvex::View *icon, bool hidesCount) {
    // Takes effect at the next UpdateCount, so SetCount has to follow, as in ShowGoals.
    hideCount = hidesCount;
    if (!blockViewTransform)
        return;
    const std::vector<Transform *> old = blockViewTransform->Children();
    for (Transform *child : old)
        Destroy(child->Host());
    if (!icon)
        return;
    // The icon is a doober, which may have an animation for its flight. In the goal it stands still.
    if (auto *motion = icon->GetComponent<ClipPlayer>())
        Destroy(motion);
    icon->Show();
    icon->GetTransform()->SetParent(blockViewTransform.Get(), false);
    icon->SetLocalPosition(Vector3::Zero);
    icon->GetTransform()->SetLocalScale(Vector3::One);
}

// Without a piece, a tweener or a destination, or if no flight starts, the piece arrives at once.
// onComplete must run in these cases too, since BlockGoalViewSet lowers its number of flying
// pieces there.
void GoalView::Consume(Norvex::View *doober, const Action &onComplete, bool effectOnly) {
    const bool isLegacy = legacyTweener && IsOn(&DooberConfig::legacyGoalDooberEnable);
    const Ref<Norvex::Tweener> &flights = isLegacy ? legacyTweener : tweener;
    if (!doober || !flights || !dooberDestination)
        return OnArrived(doober, onComplete, effectOnly);
    Transform &transform = *doober->GetTransform();
    if (parentToDestination) {
        transform.SetParent(dooberDestination.Get());
        transform.SetLocalScale(Vector3::One);
        // Keeps x and y but takes the same z as the destination below, so the flight stays in one
        // plane of the parent.
        transform.SetLocalPosition(Vector3(transform.LocalPosition().XY(), -1));
    }
    // Local to the parent or in the world, depending on the flag. The orienter gets the same flag,
    // so that both use the same space.
    const Vector3 destination = parentToDestination ? Vector3(0, 0, -1) : dooberDestination->Position();
    doober->Show();
    if (auto *orienter = doober->GetComponent<Norvex::OrienterComponent>())
        orienter->SetDestination(destination, parentToDestination);

    // The piece is held as a Ref because it may be destroyed during the flight; OnArrived then
    // finds null and skips hiding it.
    const Norvex::TweenEvents events{.onComplete =
                                         Action(this, [this, doober = Ref<Norvex::View>(doober), onComplete,
                                                       effectOnly] { OnArrived(doober, onComplete, effectOnly); })};
    // The overload of Activate is chosen by the static type, so an oriented view has to be cast
    // first.
    auto *flyingView = dynamic_cast<Norvex::OrientedPlaneTweenView *>(doober);
    const std::shared_ptr<Norvex::Tween> flight = flyingView ? flights->Activate(*flyingView, destination, events)
                                                             : flights->Activate(*doober, destination, events);
    if (!flight)
        return OnArrived(doober, onComplete, effectOnly);
    // Follows the goal, which may move during the flight. The raw pointer is safe, since the flight owns this callback.
    if (!parentToDestination)
        flight->events.onStep = Action(this, [this, flight = flight.get()] {
            // If the destination has been destroyed, the flight goes on to its last known
            // position.
            if (dooberDestination)
                flight->destination = dooberDestination->Position();
        });
}

void GoalView::OnArrived(const Ref<Norvex::View> &doober, const Action &onComplete, bool effectOnly) {
    // Runs first, so the set's bar and signal are handled before this goal's own number changes.
    onComplete();
    if (!effectOnly)
        Consume();
    if (doober)
        doober->Hide(Delegate(doober.Get(), &Norvex::View::Discard));
}

void GoalView::Describe(TypeDescription<GoalView> type) {
    type.Base<Norvex::AnimatorView>()
        .Fields<&GoalView::id, &GoalView::blockViewTransform, &GoalView::dooberDestination, &GoalView::countText,
                &GoalView::countTextOffset, &GoalView::parentToDestination, &GoalView::tweener,
                &GoalView::legacyTweener, &GoalView::animatorBinding, &GoalView::onConsumeParameter>();
}

// GoalView::Consume asks for the animator each time a piece is counted, so a changed setting swaps
// the controller just before the next trigger.
Hostside::Animator *BlockGoalView::Animator() const {
    Hostside::Animator *animator = GoalView::Animator();
    const bool isLegacy = legacyAnimatorController && IsOn(&DooberConfig::legacyGoalDooberEnable);
    const Ref<AnimatorController> &controller = isLegacy ? legacyAnimatorController : defaultAnimatorController;
    if (animator && controller && animator->Controller() != controller)
        animator->SetController(controller.Get());
    return animator;
}

void BlockGoalView::SetEnableCheckmark(bool enable) {
    enableCheckmark = enable;
    UpdateCount();
}

// With check marks enabled, a shown count of 3 gives the number, 0 the mark and -1 neither.
// hideCount hides the number but not the mark.
void BlockGoalView::UpdateCount() {
    GoalView::UpdateCount();
    SetActive(countText, !hideCount && (!enableCheckmark || ShownCount() >= 1));
    SetActive(checkImage, enableCheckmark && ShownCount() == 0);
}

void BlockGoalView::Describe(TypeDescription<BlockGoalView> type) {
    type.Base<GoalView>()
        .Fields<&BlockGoalView::checkImage, &BlockGoalView::defaultAnimatorController,
                &BlockGoalView::legacyAnimatorController, &BlockGoalView::enableCheckmark>();
}

void QuestGoalView::Describe(TypeDescription<QuestGoalView> type) { type.Base<GoalView>(); }

// --- Progress bar ---

void BlockGoalProgressBar::SetGoal(int32_t newGoal) {
    goal = newGoal;
    // Redraws against the new goal. Old and new progress are equal here, so nothing is celebrated.
    SetProgress(currProgress);
}

void BlockGoalProgressBar::SetProgress(int32_t progress) {
    const int32_t old = std::exchange(currProgress, progress);
    // Rounds up, so the first piece already shows: 1 of 30 gives 4 %. The old progress is also
    // measured against the current goal.
    const auto percentOf = [&](int32_t value) { return static_cast<int32_t>(std::ceil(Fraction(value) * 100)); };
    const bool wasPastThreshold = percentOf(old) >= threshold;
    if (progress >= goal) {
        Show(1, 100, true);
        // The full bar is drawn again on every call, but celebrated only if the progress has
        // grown.
        if (progress <= old)
            return;
        Celebrate(onCompletePfx);
        if (!wasPastThreshold && onThresholdCrossedPfx)
            onThresholdCrossedPfx->Play();
        return;
    }
    // 299 of 300 rounds up to 100 and is cut to 99, since 100 is kept for the finished state.
    // Negative progress gives 0.
    const int32_t percent = std::clamp(percentOf(progress), 0, 99);
    const bool isPastThreshold = percent >= threshold;
    Show(Fraction(progress), percent, isPastThreshold);
    // Works in both directions: with a threshold of 50 and a goal of 10, going from 4 to 5 plays
    // the effect and going back to 4 stops it.
    if (onThresholdCrossedPfx && isPastThreshold != wasPastThreshold) {
        if (isPastThreshold)
            onThresholdCrossedPfx->Play();
        else
            onThresholdCrossedPfx->Stop();
    }
    if (progress > old && Host()->IsActiveInHierarchy())
        Celebrate(onProgressPfx);
}

void BlockGoalProgressBar::Show(float fraction, int32_t percent, bool isPastThreshold) {
    const auto show = [&](const Ref<Image> &image, const Ref<Sprite> &usual, const Ref<Sprite> &pastThreshold) {
        if (!image)
            return;
        image->SetFillAmount(fraction);
        // A look without a sprite of its own keeps the one that is set.
        if (const Ref<Sprite> &sprite = isPastThreshold ? pastThreshold : usual)
            image->SetSprite(sprite.Get());
    };
    show(progressBar, defaultSprite, pastThresholdSprite);
    show(progressBarHighlight, defaultHighlightSprite, pastThresholdHighlightSprite);
    if (progressText)
        progressText->SetText(Format("{0}%", percent));
}

void BlockGoalProgressBar::Celebrate(const Ref<ParticleSystem> &particles) {
    if (progressAnimator)
        progressAnimator->SetTrigger("Progress");
    if (particles)
        particles->Play();
}

void BlockGoalProgressBar::Reset() {
    // Cleared first so that SetProgress sees no change and celebrates nothing. The goal stays
    // until the next SetGoal.
    currProgress = 0;
    SetProgress(0);
    for (const Ref<ParticleSystem> &particles : {onProgressPfx, onThresholdCrossedPfx, onCompletePfx}) {
        if (particles)
            particles->Stop();
    }
    if (!progressAnimator || !Host()->IsActiveInHierarchy())
        return;
    // A trigger that is still pending would otherwise start the progress animation right after
    // "Idle".
    progressAnimator->ResetTrigger("Progress");
    progressAnimator->Play("Idle");
}

void BlockGoalProgressBar::Describe(TypeDescription<BlockGoalProgressBar> type) {
    using Self = BlockGoalProgressBar;
    type.Base<Component>()
        .Fields<&Self::threshold, &Self::progressBar, &Self::progressBarHighlight, &Self::progressText,
                &Self::defaultSprite, &Self::defaultHighlightSprite, &Self::pastThresholdSprite,
                &Self::pastThresholdHighlightSprite, &Self::onProgressPfx, &Self::onThresholdCrossedPfx,
                &Self::onCompletePfx, &Self::progressAnimator>();
}

// --- Set of goals ---

void BlockGoalViewSet::OnCreated() {
    ComponentBehavior::OnCreated();
    if (componentBinder)
        componentBinder->Bind(this);
}

void BlockGoalViewSet::OnDestroyed() {
    // Disconnects from onResolveEnd, which would otherwise still call this object after its end.
    ForgetSimulator();
    if (componentBinder)
        componentBinder->UnBind(this);
    ComponentBehavior::OnDestroyed();
}

std::vector<GoalView *> BlockGoalViewSet::GoalViews() const {
    std::vector<GoalView *> views;
    AddTo(views, goalViews);
    return views;
}

GoalView *BlockGoalViewSet::TryGetBlockGoalView(int32_t goalIndex) const {
    const std::vector<GoalView *> views = GoalViews();
    return IsInside(goalIndex, static_cast<int>(views.size())) ? views[goalIndex] : defaultGoalView.Get();
}

void BlockGoalViewSet::Consume(int32_t goalIndex, const Norvex::View *dooberPrototype, const Vector3 &startPosition,
                               int32_t count, bool effectOnly, bool skipDoober) {
    GoalView *goal = TryGetBlockGoalView(goalIndex);
    if (!goal)
        return;
    const bool flies =
        dooberPrototype && !skipDoober && goal->IsActive() && !IsOn(&DooberConfig::disableDoobersForGoals);
    for (int32_t i = 0; i < count; i++) {
        if (flies) {
            // Raised before the call, because the piece may arrive within it and lower the number
            // again.
            ++consumesInProgress;
            // Of three flying pieces, the third reports to OnConsumed, so the signal is raised
            // once for the group. Without flights it is raised for each piece.
            const bool isLast = i == count - 1;
            goal->Consume(CreateDoober(*dooberPrototype, startPosition),
                          Action(this, [this, isLast] { OnArrived(isLast); }), effectOnly);
        } else {
            goal->Consume();
            OnConsumed();
        }
    }
}

Norvex::View *BlockGoalViewSet::CreateDoober(const Norvex::View &prototype, const Vector3 &position) const {
    Norvex::View *doober = Instantiate(&prototype);
    doober->GetTransform()->SetPosition(position);
    auto *renderer = doober->GetComponentInChildren<Renderer>();
    if (dooberSortingLayer && renderer)
        renderer->SetSortingLayer(dooberSortingLayer->SortingLayer());
    return doober;
}

void BlockGoalViewSet::OnArrived(bool isLast) {
    // Lowered first, so that IsConsuming below no longer includes this piece. A piece that isn't
    // the last of its group may still be the last to land, and then does the postponed update.
    --consumesInProgress;
    if (isLast)
        OnConsumed();
    else if (!IsConsuming() && std::exchange(syncOnLastConsumeComplete, false))
        ShowGoalsLeft();
}

void BlockGoalViewSet::OnConsumed() {
    onConsumeComplete.Raise();
    // The update sets the bar to the simulator's state, which replaces the single step. The
    // exchange clears the flag, so it happens once.
    if (!IsConsuming() && std::exchange(syncOnLastConsumeComplete, false))
        ShowGoalsLeft();
    else if (progressBar)
        progressBar->IncrementProgress();
}

void BlockGoalViewSet::Add(int32_t goalIndex, int32_t count) {
    GoalView *goal = TryGetBlockGoalView(goalIndex);
    if (!goal)
        return;
    // A larger goal lowers the percentage: 5 of 10 is 50 %, and after two more, 5 of 12 is 42 %.
    if (progressBar)
        progressBar->AddGoal(count);
    for (int32_t i = 0; i < count; i++)
        goal->Add();
}

void BlockGoalViewSet::Reset() {
    ForgetSimulator();
    // consumesInProgress is left alone, since pieces still in flight lower it when they land.
    syncOnLastConsumeComplete = false;
    for (GoalView *goal : GoalViews()) {
        goal->Host()->SetActive(false);
        goal->SetIcon(nullptr, false);
        goal->SetCount(0);
    }
    if (progressBar)
        progressBar->Reset();
}

void BlockGoalViewSet::ShowGoals(const BlockGoalSet &goals) {
    Host()->SetActive(true);
    const std::vector<GoalView *> views = GoalViews();
    // Surplus goals are skipped. Surplus views aren't touched, so it is Reset that hides them.
    for (size_t i = 0; i < std::min(views.size(), goals.Goals().size()); i++) {
        const BlockGoal &goal = goals.Goals()[i];
        if (goal.blockDetector)
            views[i]->SetIcon(MatchGame::CreateDoober(*goal.blockDetector), goal.blockDetector->hideCountInHud);
        views[i]->SetCount(goal.count);
        views[i]->Host()->SetActive(true);
        views[i]->Show();
    }
}

void BlockGoalViewSet::InitializeTotalGoal(Simulator &newSimulator) {
    // Drops the earlier connection first, so that only one simulator drives the bar.
    ForgetSimulator();
    simulator = &newSimulator;
    resolveEnd = simulator->onResolveEnd.Add(Delegate(this, &BlockGoalViewSet::SyncProgress));
    if (progressBar)
        progressBar->SetGoal(simulator->TotalGoalCount(true));
}

void BlockGoalViewSet::ForgetSimulator() {
    if (simulator)
        simulator->onResolveEnd.Remove(resolveEnd);
    simulator = nullptr;
}

void BlockGoalViewSet::SyncProgress(Queue &, bool didChange) {
    if (!didChange)
        return;
    // While pieces are flying, the bar would run ahead of them, so the update waits for the last
    // landing.
    syncOnLastConsumeComplete = IsConsuming();
    if (!IsConsuming())
        ShowGoalsLeft();
}

void BlockGoalViewSet::ShowGoalsLeft() {
    // The simulator is null after Reset, when late pieces may still land. With a goal of 30 and 12
    // left, the progress becomes 18.
    if (progressBar && simulator)
        progressBar->SetGoalsLeft(simulator->TotalGoalCount(true));
}

void BlockGoalViewSet::Describe(TypeDescription<BlockGoalViewSet> type) {
    type.Base<Norvex::ComponentBehavior>()
        .Fields<&BlockGoalViewSet::componentBinder, &BlockGoalViewSet::goalViews, &BlockGoalViewSet::defaultGoalView,
                &BlockGoalViewSet::dooberSortingLayer, &BlockGoalViewSet::progressBar>();
}

std::vector<GoalView *> BlockGoalViewMultiSet::GoalViews() const {
    std::vector<GoalView *> views;
    if (usingExtended)
        AddTo(views, extendedGoalViews);
    AddTo(views, goalViews);
    return views;
}

void BlockGoalViewMultiSet::ShowGoals(const BlockGoalSet &goals) {
    // Must come before the base call, which reads GoalViews. With four usual views, six goals
    // switch the extended ones on and four switch them off.
    SwitchGoalViewList(goalViews.size() < goals.Goals().size());
    BlockGoalViewSet::ShowGoals(goals);
}

void BlockGoalViewMultiSet::Describe(TypeDescription<BlockGoalViewMultiSet> type) {
    type.Base<BlockGoalViewSet>().Fields<&BlockGoalViewMultiSet::extendedGoalViews>();
}

DESCRIBED_TYPE(GoalView, "MatchGame.GoalView")
DESCRIBED_TYPE(BlockGoalView, "MatchGame.BlockGoalView")
DESCRIBED_TYPE(QuestGoalView, "MatchGame.QuestGoalView")
DESCRIBED_TYPE(BlockGoalProgressBar, "MatchGame.BlockGoalProgressBar")
DESCRIBED_TYPE(BlockGoalViewSet, "MatchGame.BlockGoalViewSet")
DESCRIBED_TYPE(BlockGoalViewMultiSet, "MatchGame.BlockGoalViewMultiSet")

}
