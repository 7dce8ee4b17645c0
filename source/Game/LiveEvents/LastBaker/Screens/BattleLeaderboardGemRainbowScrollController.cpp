/*
 * Shows a page of the ranking as player icons on a scrollable rainbow, placed by score, with an
 * elimination zone and sparkles, and plays the rainbow's crumbling. Each Show method requests a
 * page; once loaded, it is stored under its id, made the active page and laid out by
 * RefreshScrollableView. activePageId ties these steps together, as the layout and scrolling
 * methods look up the page by it. When a page cannot be had, LoadFallbackView shows at most the
 * player's own icon. Initialize has to come first, since it supplies the model, and a crumble
 * leaves scrolling off until a page loads or Initialize runs again.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRainbowScrollController.h"

#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPlayerIconOverlayContainer.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/Instantiate.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;
using Kelvane::LeaderboardsSdk::RankLeaderboard;
using RainbowController = BattleLeaderboardGemRainbowScrollController;

// Added to the content's height only after everything is placed. CalculatePositionY spreads the
// scores over that height, so adding it sooner would stretch the icons into the buffer.
static constexpr float SCROLLABLE_BUFFER = 700;
static constexpr int32_t SPARKLE_SIBLING_INDEX = 0, ELIMINATION_ZONE_SIBLING_INDEX = 1;

static Kelvane::CommonSdk::IExecutor &RainbowExecutor() {
    return *Kelvane::CommonSdk::CommonInjector::Create()->Executor().Value();
}

// --- Lifecycle ---

void RainbowController::OnCreated() {
    playerIconPool.emplace(playerIconControllerTemplate.Get(), playerContainerRect.Get());
}

void RainbowController::Initialize(IBattleLeaderboardGemModel &model) {
    battleLeaderboardGemModel = &model;
    // The zone stays hidden until a loaded page with a threshold places it.
    eliminationZoneRect->Host()->SetActive(false);
    rainbowScrollRect->SetEnabled(true);
    overlayContainer->Initialize(model);
    rainbowAnimator->SetTrigger("Reset");
}

void RainbowController::Cleanup() {
    // The pool exists only once OnCreated has run; before that there are no icons to release.
    if (!playerIconPool)
        return;
    playerIconPool->ReleaseAllImmediate();
    pageProvider.Clear();
    overlayContainer->Cleanup();
}

// --- Pages ---

template <typename Request>
RainbowController::Loaded RainbowController::ShowPage(std::string_view pageId, Request request) {
    IBattleLeaderboardGemModel *model = battleLeaderboardGemModel.Get();
    auto *orchestrator = model ? model->GetComponent<IBattleLeaderboardGemOrchestrator>() : nullptr;
    // Completes with true although only the fallback is shown, so callers go down their success
    // path and no error popup appears.
    if (!orchestrator || !LeaderboardsServiceUtil::IsValid(model->LeaderboardEvent())) {
        LoadFallbackView();
        return CompletedFuture(RainbowExecutor(), true);
    }
    // Keeps its defaults when the model has no elimination component. From here on a negative
    // current threshold means there is no line: no zone is shown and the icons are not moved apart
    // for it.
    Thresholds thresholds;
    if (const auto *elimination = model->GetComponent<IBattleLeaderboardGemElimination>()) {
        elimination->TryGetCurrentEliminationThresholdRank(thresholds.current);
        elimination->TryGetMaxEliminationThresholdRank(thresholds.max);
    }
    return LoadStoreAndRefreshView(request(*orchestrator, thresholds), std::string(pageId), thresholds);
}

// Ranks count from zero, so the page starts at the leader.
RainbowController::Loaded RainbowController::ShowTopPage() {
    return ShowPage(LeaderboardPageProvider::TOP,
                    [this](IBattleLeaderboardGemOrchestrator &orchestrator, const Thresholds &) {
                        return orchestrator.GetPlayersLeaderboardByRankHelper(0, pageRankRange);
                    });
}

RainbowController::Loaded RainbowController::ShowCurrentPage() {
    return ShowPage(LeaderboardPageProvider::CURRENT,
                    [this](IBattleLeaderboardGemOrchestrator &orchestrator, const Thresholds &) {
                        return orchestrator.GetPlayersLeaderboardByPlayerHelper(pageRankRange);
                    });
}

RainbowController::Loaded RainbowController::ShowCurrentBottomPage() {
    return ShowPage(LeaderboardPageProvider::CURRENT_BOTTOM, [this](IBattleLeaderboardGemOrchestrator &orchestrator,
                                                                    const Thresholds &thresholds) {
        // On the last step the page is fetched around the outermost threshold instead of the
        // current one. The model can be used without a check because ShowPage calls the request
        // only when it has one. A negative line is raised to 0 before the cast, as -1 would turn
        // into 4294967295.
        const int32_t line = battleLeaderboardGemModel->IsLastStep() ? thresholds.max : thresholds.current;
        return orchestrator.GetPlayersLeaderboardByRankHelper(uint32_t(std::max(0, line)), pageRankRange);
    });
}

// Goes round ShowPage because the line comes from the caller, not from the model's present
// thresholds, and the leaderboard event is not checked for validity. The maximum of INT32_MAX
// keeps every loaded entry, so players beyond the line still get icons and can be seen falling.
RainbowController::Loaded RainbowController::ShowPastBottomPage(int32_t eliminationThresholdRank) {
    auto *orchestrator = battleLeaderboardGemModel
                             ? battleLeaderboardGemModel->GetComponent<IBattleLeaderboardGemOrchestrator>()
                             : nullptr;
    if (!orchestrator) {
        LoadFallbackView();
        return CompletedFuture(RainbowExecutor(), true);
    }
    const uint32_t rank = uint32_t(std::max(0, eliminationThresholdRank));
    return LoadStoreAndRefreshView(orchestrator->GetPlayersLeaderboardByRankHelper(rank, pageRankRange),
                                   std::string(LeaderboardPageProvider::PAST_BOTTOM),
                                   {eliminationThresholdRank, INT32_MAX});
}

RainbowController::Loaded
RainbowController::LoadStoreAndRefreshView(const IBattleLeaderboardGemOrchestrator::Page &request, std::string pageId,
                                           const Thresholds &thresholds) {
    // The content stays invisible until ShowLoadedPage or LoadFallbackView ends the loading, so
    // both of them must do so.
    SetLoading(true);
    // Holds a Ref instead of a bare this, as the controller may be gone when the answer comes.
    const auto show = [self = Ref(this), pageId, thresholds](const RankLeaderboard &page) {
        if (self)
            self->ShowLoadedPage(pageId, page.Entries, thresholds);
        return true;
    };
    return request->Then(show)->Recover([self = Ref(this)](const std::exception_ptr &error) -> bool {
        if (self)
            self->LoadFallbackView();
        // Thrown again after the fallback is up, so that the returned future still fails and the
        // caller's Catch can tell the player.
        throw Error("Failed to get players leaderboard for page current: " + MessageOf(error));
    });
}

void RainbowController::ShowLoadedPage(const std::string &pageId, std::vector<LeaderboardEntry> entries,
                                       const Thresholds &thresholds) {
    SetLoading(false);
    if (offlineNotice)
        offlineNotice->SetActive(false);
    ToggleOverlayAndScrollInput(true);
    // The id and the entries must both be set before the refresh below, which finds its page
    // through activePageId. Listeners of ActivePageUpdated can already read the new page, but the
    // icons on screen are still the old ones at that point.
    SetActivePage(pageId);
    pageProvider.StorePage(pageId, std::move(entries));
    ActivePageUpdated.Raise(pageId);
    IBattleLeaderboardGemModel *model = battleLeaderboardGemModel.Get();
    const auto *player = model ? model->GetComponent<IBattleLeaderboardGemPlayer>() : nullptr;
    perspectiveScroll->Initialize(model, player ? player->CurrentRankOrdinal() : 0, thresholds.current >= 0);
    // Brings the rainbow back whole if a crumble was played before this page.
    ResetAnimator();
    RefreshScrollableView(thresholds);
}

// Shows the player's own icon with the rank and score last observed, or no icon if no score was
// submitted. Both ways out pass through EndFrame, which closes the pool's frame begun here.
void RainbowController::LoadFallbackView() {
    playerIconPool->BeginFrame();
    SetLoading(false);
    // The notice tells of a lost connection only; if the page failed while online, it is hidden.
    if (const ServiceRef<IConnectionService> connection; offlineNotice && connection)
        offlineNotice->SetActive(!connection->Connected());
    SetActivePage(std::string(LeaderboardPageProvider::FALLBACK));
    eliminationZoneRect->Host()->SetActive(false);
    SetContentHeight(0);
    IBattleLeaderboardGemModel *model = battleLeaderboardGemModel.Get();
    const std::string playerId = PlayerProfileUtil::LocalPlayerId();
    Icon *icon = model && model->SubmittedScore() ? playerIconPool->GetOrCreate(playerId) : nullptr;
    if (!icon)
        return playerIconPool->EndFrame();
    icon->Initialize(*model, playerId, model->LastObservedRank(), model->LastObservedScore());
    icon->SetupPlayerIconComponent();
    RectTransform &rect = *icon->MainRectTransform();
    // Makes room for one icon at its largest. An icon 200 high with a maximum scale of 1.5 gives
    // 300, and the buffer added below brings the content to 1000.
    SetContentHeight(rect.Height() * perspectiveScroll->MaxScale());
    rect.SetAnchoredPosition({0.5f, 0});
    rect.SetLocalScale(Vector3::One);
    rect.SetAsFirstSibling();
    perspectiveScroll->ForceResizeAllImmediately();
    playerIconPool->EndFrame();
    SetContentHeight(ContentHeight() + SCROLLABLE_BUFFER);
    RefreshVerticalNormalizedPosition();
    ResetAnimator();
}

void RainbowController::SetActivePage(std::string pageId) {
    activePageId = std::move(pageId);
    if (debugActivePageIdLabel)
        debugActivePageIdLabel->SetText(activePageId);
}

void RainbowController::SetLoading(bool isLoading) const {
    loadingIcon->SetActive(isLoading);
    // Hides the content through its alpha, so its objects stay active while a page loads.
    rainbowContentCanvasGroup->SetAlpha(isLoading ? 0 : 1);
}

// Without a model the overlay is cleaned up even when isOn is true, yet the scroll input still
// follows isOn.
void RainbowController::ToggleOverlayAndScrollInput(bool isOn) const {
    if (isOn && battleLeaderboardGemModel) {
        overlayContainer->Initialize(*battleLeaderboardGemModel);
    } else {
        overlayContainer->Cleanup();
        perspectiveScroll->ForceResizeAllImmediately();
    }
    rainbowScrollRect->SetEnabled(isOn);
}

// --- Positions on the rainbow ---

void RainbowController::RefreshScrollableView(const Thresholds &thresholds) {
    // Starts from zero so that a page without usable scores does not keep the height of the page
    // before it. The order below matters: the icons set the height, the zone is placed next to an
    // icon and adds to the height, and the sparkles need both the final height and the zone's
    // position.
    SetContentHeight(0);
    RefreshPlayerIconControllers(thresholds);
    RefreshEliminationZone(thresholds);
    RefreshSparklePfx(thresholds);
    // Puts the sparkles and the elimination zone behind the icons.
    if (sparklePfxParent)
        sparklePfxParent->SetSiblingIndex(SPARKLE_SIBLING_INDEX);
    if (eliminationZoneRect->Host()->IsActiveSelf())
        eliminationZoneRect->SetSiblingIndex(ELIMINATION_ZONE_SIBLING_INDEX);
    perspectiveScroll->ForceResizeAllImmediately();
    SetContentHeight(ContentHeight() + SCROLLABLE_BUFFER);
    RefreshVerticalNormalizedPosition();
}

void RainbowController::RefreshPlayerIconControllers(const Thresholds &thresholds) {
    playerIconPool->BeginFrame();
    const LeaderboardPageProvider::Page *page = pageProvider.TryGetPage(activePageId);
    ScoreRange scores;
    if (!battleLeaderboardGemModel || !page ||
        !pageProvider.TryGetMinAndMaxScoreForPage(activePageId, thresholds.max, scores.min, scores.max)) {
        playerIconPool->EndFrame();
        return perspectiveScroll->ForceResizeAllImmediately();
    }
    std::vector<std::pair<Icon *, const LeaderboardEntry *>> placed;
    for (const LeaderboardEntry &entry : page->Entries) {
        // Entries ranked beyond the maximum threshold get no icon.
        Icon *icon = entry.Rank <= thresholds.max ? playerIconPool->GetOrCreate(entry.Id) : nullptr;
        if (!icon)
            continue;
        icon->Initialize(*battleLeaderboardGemModel, entry);
        icon->SetupPlayerIconComponent();
        placed.emplace_back(icon, &entry);
    }
    playerIconPool->EndFrame();

    // Icons are placed in a second pass because their positions depend on this height, which comes
    // from the scores of the whole page.
    SetContentHeight(CalculateRainbowContentHeight(scores));
    Icon *localIcon = nullptr;
    for (const auto &[icon, entry] : placed) {
        RectTransform &rect = *icon->MainRectTransform();
        rect.SetAnchoredPosition({CalculatePositionX(*entry), CalculatePositionY(*entry, scores, thresholds.current)});
        rect.SetLocalScale(Vector3::One);
        rect.SetAsLastSibling();
        if (icon->IsLocalPlayer())
            localIcon = icon;
    }
    // Moved to the end once more so that no other icon covers the player's own.
    if (localIcon)
        localIcon->MainRectTransform()->SetAsLastSibling();
}

// Grows with the logarithm of the score range, so a huge lead does not make the rainbow endless.
// With heights from 1000 to 3000 and a full-height delta of 9999, a range of 99 gives log(100) /
// log(10000) = 0.5 and so a height of 2000. Ranges above the full-height delta stay at the
// maximum.
float RainbowController::CalculateRainbowContentHeight(const ScoreRange &scores) const {
    const float delta = std::max(0.0f, float(scores.max - scores.min));
    if (delta == 0)
        return minRainbowScoreHeight;
    // Raising the delta to at least 1 keeps the divisor above zero.
    const float part = std::log(delta + 1) / std::log(std::max(scoreDeltaForMaxRainbowHeight, 1.0f) + 1);
    return minRainbowScoreHeight + (maxRainbowScoreHeightNew - minRainbowScoreHeight) * std::clamp(part, 0.0f, 1.0f);
}

// The player's own icon sits in the middle. The others get a random offset, drawn anew at each
// refresh, so they can change sides between two loads of one page. A width of 800 and a scalar of
// 0.25 spread them from -200 to 200.
float RainbowController::CalculatePositionX(const LeaderboardEntry &entry) const {
    if (entry.Id == PlayerProfileUtil::LocalPlayerId())
        return 0;
    const float reach = rainbowContentRect->Width() * randomXScalar;
    return SharedRandom().NextFloat(-reach, reach);
}

float RainbowController::CalculatePositionY(const LeaderboardEntry &entry, const ScoreRange &scores,
                                            int32_t threshold) const {
    // With equal scores everybody sits at the centre, and the division below by a range of zero is
    // avoided.
    if (scores.min == scores.max)
        return 0;
    const float height = ContentHeight();
    // Puts the lowest score at minus half the height and the highest at plus half. With a height
    // of 2000 and scores from 100 to 500, a score of 400 lands at 2000 * 300 / 400 - 1000 = 500.
    const float y = height * float(entry.Score - scores.min) / float(scores.max - scores.min) - height / 2;
    if (threshold < 0)
        return y;
    // Moves the players who are out down, and the others up, to leave room for the elimination zone between them.
    const float zoneHeight = eliminationZoneRect->Height();
    // The rank equal to the threshold still counts as in. With a threshold of 10 and a zone 200
    // high, rank 10 moves up by 100 and rank 11 down by 200.
    return entry.Rank > threshold ? y - zoneHeight : y + zoneHeight / 2;
}

// --- Elimination zone ---

void RainbowController::RefreshEliminationZone(const Thresholds &thresholds) const {
    eliminationZoneRect->Host()->SetActive(false);
    if (thresholds.current < 0)
        return;
    int32_t best = 0, worst = 0;
    if (!pageProvider.TryGetMinAndMaxRankForPage(activePageId, thresholds.max, best, worst)) {
        // With no ranks to go by there is no icon to stand next to, so bottom pages show the zone
        // at the origin and other pages leave it hidden.
        if (LeaderboardPageProvider::IsBottom(activePageId))
            ShowEliminationZone({}, thresholds.current);
        return;
    }
    // Tells whether the whole page lies beyond the line. For ranks 20 to 30, a threshold of 15
    // puts the zone above its neighbour, while 25 puts it below.
    const bool isAbovePage = thresholds.current < best;
    std::string neighbour;
    pageProvider.TryGetPlayerIdNearZone(activePageId, thresholds.current, !isAbovePage, neighbour);
    const Icon *icon = playerIconPool->TryGetActivePlayerIconController(neighbour);
    if (!icon)
        return;
    const float zoneHeight = eliminationZoneRect->Height();
    const Vector3 &position = icon->MainRectTransform()->LocalPosition();
    ShowEliminationZone({0, position.y + (isAbovePage ? zoneHeight : -zoneHeight), position.z}, thresholds.current);
    // The zone takes up height of its own, which the sparkles and the scroll range must include.
    SetContentHeight(ContentHeight() + zoneHeight);
}

void RainbowController::ShowEliminationZone(const Vector3 &localPosition, int32_t threshold) const {
    eliminationZoneRect->Host()->SetActive(true);
    eliminationZoneRect->SetLocalPosition(localPosition);
    const auto translation = Services::Translation();
    // The threshold is a rank counted from zero, while the texts count from one: threshold 9 is
    // shown as 10.
    eliminationZoneTitleText->SetText(translation->Translate("battleLeaderboard_eliminationZone", threshold + 1));
    eliminationZoneLabel->SetText(translation->Translate("battleLeaderboard_eliminationLine", threshold + 1));
}

// --- Sparkles ---

void RainbowController::RefreshSparklePfx(const Thresholds &thresholds) const {
    if (!sparklePfxParent || !sparklePfxTemplate)
        return;
    // Covers at least the viewport, so a short page has sparkles over all of its visible height.
    const float height = std::max(ContentHeight(), rainbowScrollRect->Viewport()->Height());
    // A template without height would give a spacing of zero, by which PlaceSparkles divides.
    if (height <= 0 || sparklePfxTemplate->Height() <= 0)
        return;
    const float scale = perspectiveScroll->MaxScale() * BattleLeaderboardGemPerspectiveScroll::SparkleStartScale;
    // Spaces the sparkles at three quarters of their height at the largest scale, so that
    // neighbours overlap. A scaled height of 200 gives a spacing of 150.
    PlaceSparkles(height, sparklePfxTemplate->Height() * scale * 0.75f);

    int32_t best = 0, worst = 0;
    if (eliminationZoneRect->Host()->IsActiveSelf()) {
        const float line = eliminationZoneRect->Position().y;
        // Removes the sparkles at or below the zone. It runs backwards because each removal shifts
        // the indexes of the children after it.
        for (int i = sparklePfxParent->ChildCount() - 1; i >= 0; --i)
            if (sparklePfxParent->Child(i)->Position().y <= line)
                DestroyImmediate(sparklePfxParent->Child(i)->Host());
    } else if (thresholds.current >= 0 &&
               pageProvider.TryGetMinAndMaxRankForPage(activePageId, thresholds.max, best, worst) &&
               thresholds.current < best) {
        // The zone is not on show, but its line lies above the best rank here, so the whole page
        // is beyond it and keeps no sparkles.
        ClearSparkles();
    }
}

void RainbowController::PlaceSparkles(float height, float spacing) const {
    // One more than the height needs, so the row reaches past the lower edge. A height of 1000
    // with a spacing of 150 gives 7 + 1 = 8 sparkles, from 500 down to -550.
    const int count = int(std::ceil(height / spacing)) + 1;
    // Existing sparkles are reused and only the difference is destroyed or created. The removal
    // must be immediate, as the loop ends only when the child count drops.
    while (sparklePfxParent->ChildCount() > count)
        DestroyImmediate(sparklePfxParent->Child(sparklePfxParent->ChildCount() - 1)->Host());
    while (sparklePfxParent->ChildCount() < count)
        Instantiate(sparklePfxTemplate, sparklePfxParent.Get())->Host()->SetActive(true);
    for (int i = 0; i < count; ++i) {
        Transform &sparkle = *sparklePfxParent->Child(i);
        sparkle.SetLocalPosition({0, height / 2 - spacing * float(i), 0});
        sparkle.SetLocalScale(Vector3::One * BattleLeaderboardGemPerspectiveScroll::SparkleStartScale);
    }
}

void RainbowController::ClearSparkles() const {
    while (sparklePfxParent && sparklePfxParent->ChildCount() > 0)
        DestroyImmediate(sparklePfxParent->Child(sparklePfxParent->ChildCount() - 1)->Host());
}

// --- Scrolling ---

void RainbowController::RefreshVerticalNormalizedPosition() const {
    // A normalized position of 1 is the top and 0 the bottom. The current page centres on the
    // player's own icon, or goes to the middle when that icon is missing. This must run after the
    // last change of the content's height, which would shift the result.
    if (activePageId == LeaderboardPageProvider::TOP) {
        rainbowScrollRect->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    } else if (LeaderboardPageProvider::IsBottom(activePageId)) {
        if (eliminationZoneRect->Host()->IsActiveSelf())
            CenterRectInViewport(*eliminationZoneRect);
        else
            rainbowScrollRect->SetNormalizedPosition(RectTransform::Axis::Vertical, 0);
    } else if (activePageId == LeaderboardPageProvider::CURRENT) {
        if (const Icon *own = playerIconPool->TryGetActivePlayerIconController(PlayerProfileUtil::LocalPlayerId()))
            CenterRectInViewport(*own->MainRectTransform());
        else
            rainbowScrollRect->SetNormalizedPosition(RectTransform::Axis::Vertical, 0.5f);
    }
}

void RainbowController::CenterRectInViewport(const RectTransform &target) const {
    const RectTransform &view = *rainbowScrollRect->Viewport();
    const Vector2 center = target.Rect().Center();
    // Brings the target's centre into the viewport's space, where the distance to the viewport's
    // own centre can be measured. If the target is 300 above it, the content moves down by 300.
    const float y = view.InverseTransformPoint(target.TransformPoint({center.x, center.y, 0})).y;
    const Vector2 position = rainbowContentRect->AnchoredPosition();
    rainbowContentRect->SetAnchoredPosition({position.x, position.y + view.Rect().Center().y - y});
    // Momentum left from a swipe would otherwise carry the target away from the centre again.
    rainbowScrollRect->StopMovement();
}

// --- Crumbling ---

void RainbowController::ResetAnimator() const {
    rainbowAnimator->Rebind();
    rainbowAnimator->SetTrigger("Reset");
    // Advancing by zero time lets the animator take in the reset now instead of at its next
    // update.
    rainbowAnimator->Advance(0);
}

void RainbowController::DoCrumbleHalfEliminationZoneAnimation(Action onComplete) {
    StartCrumble(CrumbleHalf(std::move(onComplete)));
}

void RainbowController::DoCrumbleFullAnimation(Action onComplete) {
    ClearSparkles();
    StartCrumble(CrumbleFull(std::move(onComplete)));
}

void RainbowController::StartCrumble(const Routine &crumble) {
    ToggleOverlayAndScrollInput(false);
    // Stops a crumble that is still running, so two routines never set triggers on the same
    // animator and the earlier one does not reach its onComplete.
    crumbleRoutine.Stop();
    crumbleRoutine = StartRoutine(crumble);
}

// The icons start falling between the crack and the fall, so they drop along with the rainbow's
// piece. onComplete comes last and brings up whatever follows the crumble.
Routine RainbowController::CrumbleHalf(Action onComplete) {
    co_await PlayAnimatorStateAndWait("HalfReset", "Half_Reset");
    co_await PlayAnimatorStateAndWait("HalfCrack", "Half_Crack");
    for (const Icon *icon : perspectiveScroll->GetAllChildrenInEliminationZone())
        icon->DoFallTween();
    co_await PlayAnimatorStateAndWait("HalfFall", "Half_Fall");
    onComplete();
}

Routine RainbowController::CrumbleFull(Action onComplete) {
    co_await PlayAnimatorStateAndWait("Reset", "Default");
    co_await PlayAnimatorStateAndWait("FullCrack", "Full_Partial_Crack");
    // Only icons in the viewport are moved. The leader, rank 0, goes to the target rectangle while
    // the others fall.
    for (Icon *icon : perspectiveScroll->GetAllChildrenInViewport()) {
        if (icon->Rank() == 0)
            icon->DoRewardTween(firstPlayerTargetRect.Get());
        else
            icon->DoFallTween();
    }
    co_await PlayAnimatorStateAndWait("FullFall", "Full_Partial_Fall");
    onComplete();
}

// Sets the trigger, then waits until the state has begun and until it has ended. Both views are
// kept across suspensions, so callers must pass text that outlives the routine, as the literals
// above do.
Routine RainbowController::PlayAnimatorStateAndWait(std::string_view trigger, std::string_view state) {
    rainbowAnimator->ResetTrigger(trigger);
    rainbowAnimator->SetTrigger(trigger);
    co_await NextFrame();
    const NameHash hash = state;
    const Delegate<bool()> hasBegun(this, [this, hash] { return rainbowAnimator->CurrentState().Is(hash); });
    // Without this first wait the second would end at once, because a state that has not yet begun
    // also counts as not current.
    co_await WaitForContent(hasBegun, "a state of the rainbow's animator");
    const Delegate<bool()> isOver(this, [this, hash] {
        const AnimatorStateInfo current = rainbowAnimator->CurrentState();
        // Over means that the animator has moved on to another state, or that this one has played
        // through once with no transition under way.
        return !current.Is(hash) || (!rainbowAnimator->IsInTransition() && current.normalizedTime >= 1);
    });
    co_await WaitForContent(isOver, "the end of a state of the rainbow's animator");
}

void RainbowController::Describe(TypeDescription<RainbowController> type) {
    using Self = RainbowController;
    // Lists the scene references and the tuning numbers. The model, the active page id, the icon
    // pool, the stored pages and the running crumble arise at run time and are left out.
    type.Base<Component>()
        .Fields<&Self::rainbowScrollRect, &Self::rainbowContentCanvasGroup, &Self::rainbowContentRect,
                &Self::perspectiveScroll, &Self::overlayContainer, &Self::eliminationZoneRect,
                &Self::eliminationZoneTitleText, &Self::eliminationZoneLabel, &Self::playerContainerRect,
                &Self::playerIconControllerTemplate, &Self::randomXScalar, &Self::minRainbowScoreHeight,
                &Self::maxRainbowScoreHeightNew, &Self::scoreDeltaForMaxRainbowHeight, &Self::pageRankRange,
                &Self::debugActivePageIdLabel, &Self::loadingIcon, &Self::offlineNotice, &Self::rainbowAnimator,
                &Self::firstPlayerTargetRect, &Self::sparklePfxParent, &Self::sparklePfxTemplate>();
}
DESCRIBED_TYPE(BattleLeaderboardGemRainbowScrollController, "Tarrowby.BattleLeaderboardGemRainbowScrollController")

}
