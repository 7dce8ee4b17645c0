/*
 * Runs the screen on which the player fills a guess with cupcakes from a scrambled row, has it
 * judged and moves through the stages with their rewards. The model from GemModel() holds the game
 * state, and this class turns its changes into lists, animations and popups. A click changes the
 * model first, then a cupcake flies, and OnFlightLanded decides whether the guess goes on to
 * TrySubmitCurrentGuess. The verdict starts a routine that prepares another guess or leads through
 * packing, rewards and a delay to the next stage. Blocked input, the tween count and the scrolling
 * state keep these steps from overlapping, and TryCompleteEvent can end the chain at several
 * points.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopup.h"

#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Popups/GameGuides.h"
#include "Game/EventKit/Popups/RewardTrackerPopup.h"
#include "Game/EventKit/Popups/SmallGameStandingView.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopupFtueController.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

using namespace Norvex;
using ContainerTier = RewardContainerProvider::ContainerTier;
using ScrambleFtue = ColorScrambleGemModel::FTUE;

// --- Opening and closing ---

void ColorScrambleMainPopup::OnCreated() {
    ColorScramblePopup::OnCreated();
    // Maps each row type to its template for the later SetData calls in ShowList. If a type is
    // listed twice, the later template wins.
    for (const ScrollObjectTypeTemplate &each : scrollObjectTypeTemplates)
        containerTemplateDict[each.ScrollObjectType] = each.ScrollObjectRef;
}

// Puts the popup into its starting state before it is shown. It needs a model, and it leaves
// submitting, reward claims and guides to OnShowComplete.
void ColorScrambleMainPopup::Initialize() {
    ColorScrambleGemModel &colors = *GemModel();
    // While this is false, OnFlightLanded returns at once, so a full guess isn't submitted before
    // the popup is completely shown.
    isOpen = false;
    colors.MarkMainPopupSeen();
    progressBar->SetupFromModel(&colors);
    puzzleArea->Reset();
    earnTokensTooltip->HideInstant();
    bonusTooltip->HideInstant();
    bonusTooltipUIComponent->Setup(&colors);
    ftueController->Initialize();
    grandpaRuloContainer->SetActive(true);
    // Drops any subscription left from an earlier showing before the bonus check is followed again
    // below.
    StopChecks();
    bonusOverlay->SetActive(colors.HasActivatedBonuses());
    if (colors.HasActivatedBonuses())
        SecondTicker::Follow({this, &ColorScrambleMainPopup::CheckForBonusEnded});
    RefreshTokenCounter();
    RefreshRewardPreview(true);
    RefreshGuessList();
    // Must come after RefreshGuessList, since the index to snap to is taken from the size of the
    // list built there.
    SnapToBottom();
    RefreshRemainingScramble();
}

void ColorScrambleMainPopup::OnShowComplete() {
    ColorScramblePopup::OnShowComplete();
    ColorScrambleGemModel *const colors = GemModel();
    if (!colors)
        return HardClose();
    // Has to be set before the branches below, because OnFlightLanded refuses to submit a guess
    // while the popup isn't open.
    isOpen = true;
    shippingBox->Host()->SetActive(true);
    SnapToBottom();
    BlockInput(false);
    // Picks up where an earlier session stopped. Unclaimed rewards come first, then a guess that
    // was filled but not submitted, and the intro guide is tried if neither is waiting.
    if (colors->HasUnclaimedRewards()) {
        BlockInput(true);
        progressBar->PlayAnimation();
        TryDoRewardFlow();
    } else if (colors->CanSubmitCurrentGuess()) {
        OnFlightLanded();
    } else {
        TryPlayFtue(ScrambleFtue::Intro);
    }
    SecondTicker::Follow({this, &ColorScrambleMainPopup::CheckForEventEnded});
}

// Stops everything that could still call back into the popup, then empties the list and its views.
// The routines and the delay go before the scroll data, as their steps read the current row.
void ColorScrambleMainPopup::OnHideComplete() {
    ftueController->Cleanup();
    shippingBox->Cleanup();
    selectionRow->Cleanup();
    puzzleArea->Cleanup();
    bonusTooltipUIComponent->Cleanup();
    CleanupScrollRoutine();
    afterVerdict.Stop();
    newPuzzleDelay.Stop();
    StopChecks();
    shippingBox->Host()->SetActive(false);
    grandpaRuloContainer->SetActive(false);
    scrollObjectDataList.clear();
    containerV2->Cleanup(false, true);
    if (GemModel())
        GemModel()->OnMainPopupClosed();
    ColorScramblePopup::OnHideComplete();
}

void ColorScrambleMainPopup::StopChecks() {
    SecondTicker::Leave({this, &ColorScrambleMainPopup::CheckForBonusEnded});
    SecondTicker::Leave({this, &ColorScrambleMainPopup::CheckForEventEnded});
}

// The polite way to close: it does nothing while input is blocked, and a last chance offer takes
// the place of closing if one can be shown. HardClose is used where neither check should apply.
void ColorScrambleMainPopup::Close() {
    if (!IsInputBlocked() && !TryShowLastChancePopup())
        HardClose();
}

// --- Input ---

bool ColorScrambleMainPopup::IsInputBlocked() const { return !GetComponent<CanvasGroup>()->BlocksRaycasts(); }
void ColorScrambleMainPopup::BlockInput(bool isBlocked) { GetComponent<CanvasGroup>()->SetBlocksRaycasts(!isBlocked); }

// --- Display ---

void ColorScrambleMainPopup::RefreshTokenCounter() const {
    if (GemModel())
        tokenCounterText->SetText(ToText(GemModel()->Tokens()));
    if (standing)
        standing->Refresh();
}

// Gives null for a negative index, for an index without an active scroll object and for an object
// of another type, so callers must check the result.
ColorScrambleShelfRow *ColorScrambleMainPopup::RowAt(int32_t index) const {
    const auto *view =
        index < 0 ? nullptr
                  : dynamic_cast<const ColorScrambleShelfRowScrollObject *>(containerV2->GetActiveScrollObject(index));
    return view ? view->Row() : nullptr;
}

// Counts flights in both directions: into the current guess and back into the selection row. A
// guess row without a view counts as zero.
int32_t ColorScrambleMainPopup::SlotsInTween() const {
    const ColorScrambleShelfRow *row = TryGetCurrentGuess();
    return selectionRow->SlotsInTween() + (row ? row->SlotsInTween() : 0);
}

void ColorScrambleMainPopup::ShowList(bool quietUpdate) const {
    containerV2->SetData(containerTemplateDict, scrollObjectDataList, false, quietUpdate);
    scrollViewControllerV2->RefreshItemContainers(true);
}

// Rebuilds the whole list from the model. While rewards are unclaimed the list stays empty, which
// also turns SnapToBottom and ScrollToBottom into no-ops.
void ColorScrambleMainPopup::RefreshGuessList() {
    scrollObjectDataList.clear();
    const ColorScrambleGemModel *const colors = GemModel();
    if (colors && !colors->HasUnclaimedRewards()) {
        const auto add = [&](const ColorScrambleGemModel::Indices &guess, bool isCurrent) {
            scrollObjectDataList.push_back(std::make_shared<ColorScrambleShelfRowScrollObjectData>(
                guess, colors->CurrentPattern(), colors->GuessSolvedStatus(), isCurrent,
                isCurrent ? Action(this, &ColorScrambleMainPopup::OnCurrentGuessShelfClicked) : Action()));
        };
        const auto &guesses = colors->PreviousGuesses();
        // Walks backwards so that the front entry ends up next to the current guess. Previous
        // guesses {C, B, A} give the rows A, B, C and then the current one.
        for (auto guess = guesses.rbegin(); guess != guesses.rend(); ++guess)
            if (!guess->empty())
                add(*guess, false);
        // The current guess must be added last: CurrentGuessData and the scrolling code take the
        // last entry for it.
        add(colors->CurrentGuess(), true);
    }
    ShowList(false);
}

std::shared_ptr<ColorScrambleShelfRowScrollObjectData> ColorScrambleMainPopup::CurrentGuessData() const {
    return scrollObjectDataList.empty()
               ? nullptr
               : std::dynamic_pointer_cast<ColorScrambleShelfRowScrollObjectData>(scrollObjectDataList.back());
}

// Changes the existing data object of the current guess in place and keeps its click action, so
// the list needn't be rebuilt after a cupcake is placed or taken back.
void ColorScrambleMainPopup::RefreshCurrentGuessScrollData() const {
    if (const auto current = CurrentGuessData(); current && current->IsCurrent)
        current->UpdateData(GemModel()->CurrentGuess(), GemModel()->CurrentPattern(), GemModel()->GuessSolvedStatus(),
                            true, current->OnClicked);
    ShowList(true);
}

// Fills the selection row with clickable cupcakes, or empties it while rewards are unclaimed. The
// const_cast is needed because the click handler changes the popup while this method is const.
void ColorScrambleMainPopup::RefreshRemainingScramble() const {
    const ColorScrambleGemModel &colors = *GemModel();
    if (colors.HasUnclaimedRewards())
        selectionRow->Setup({}, {}, {}, false);
    else
        selectionRow->Setup(
            colors.RemainingScramble(), colors.CurrentPattern(),
            Delegate(const_cast<ColorScrambleMainPopup *>(this), &ColorScrambleMainPopup::OnScrambleSlotClicked),
            false);
}

void ColorScrambleMainPopup::ClearRewardPreview() const {
    minorRewardFlowContainer->ResetImmediate();
    minorRewardFlowContainer->UpdateViewData(RewardHolderView::ViewData());
    minorRewardFlowContainer->Host()->SetActive(false);
}

void ColorScrambleMainPopup::RefreshRewardPreview(bool instant) const {
    const ColorScrambleGemModel &colors = *GemModel();
    const int32_t stages = colors.StageCount();
    // With unclaimed rewards the preview shows the stage after the last claimed one, as
    // CurrentStageIndex may already have moved past it.
    const int32_t stage =
        colors.HasUnclaimedRewards() ? colors.LastClaimedStageRewardsIndex() + 1 : colors.CurrentStageIndex();
    // The index is capped so that a finished event still reads as its last stage. With 5 stages,
    // index 2 gives 3/5, and both index 4 and index 5 give 5/5.
    progressText->SetText(Format("{0}/{1}", std::min(stage, stages - 1) + 1, stages));
    const RewardModels *const rewards = colors.TryGetRewardsForStage(stage);
    if (!rewards)
        return ClearRewardPreview();
    minorRewardFlowContainer->Host()->SetActive(true);
    minorRewardFlowContainer->ResetImmediate();
    // A single reward is shown as itself. Otherwise a closed container stands for the set, as in
    // ClaimRewards, where two or more rewards open from a chest.
    if (rewards->size() == 1) {
        minorRewardFlowContainer->UpdateViewData(rewards->front());
    } else {
        // The next stage to claim is the last one when the claimed index is two below the count:
        // with 5 stages, claimed index 3 means that index 4 comes next and gets the gold
        // container.
        const bool isLast = colors.LastClaimedStageRewardsIndex() == stages - 2;
        minorRewardFlowContainer->UpdateViewData({.RewardType = RewardHolderView::RewardType::NoValue,
                                                  .RewardSprite = rewardContainerProvider->GetContainerClosedSprite(
                                                      isLast ? ContainerTier::Gold : ContainerTier::Default)});
    }
    minorRewardFlowContainer->Display();
    if (!instant)
        minorRewardFlowContainer->PlayRewardResetAnimation({});
}

// --- Scrolling ---

void ColorScrambleMainPopup::SnapToBottom() const {
    if (!scrollObjectDataList.empty())
        scrollViewControllerV2->SnapToIndex(*containerV2, int(scrollObjectDataList.size()) - 1, true, true);
}

void ColorScrambleMainPopup::ScrollToCurrentGuess(bool instant, Action onComplete) {
    if (!instant)
        return ScrollToBottom(std::move(onComplete));
    SnapToBottom();
    onComplete();
}

// Scrolls to the current guess and runs onComplete once its row can be used. Calls made during a
// running scroll join it instead of starting another. With an empty list there is no scroll, and
// onComplete isn't called.
void ColorScrambleMainPopup::ScrollToBottom(Action onComplete) {
    if (scrollObjectDataList.empty())
        return;
    if (!IsScrolling()) {
        // Decided once per scroll and shared by later calls. If the row was already on screen,
        // callbacks run at once; otherwise they wait in onScrollingComplete until the scroll ends.
        scrollTargetStartedOnScreen = TryGetCurrentGuess() != nullptr;
        onScrollingComplete.clear();
        scrollingRoutine = StartRoutine(Scroll());
    }
    if (scrollTargetStartedOnScreen)
        onComplete();
    else
        onScrollingComplete.push_back(std::move(onComplete));
}

Routine ColorScrambleMainPopup::Scroll() {
    const int last = int(scrollObjectDataList.size()) - 1;
    co_await scrollViewControllerV2->ScrollToIndex(containerV2, last, true, false, scrollDuration);
    // Moves the callbacks into a local list, so that an action which scrolls again can clear or
    // fill the member without disturbing the loop below.
    const std::vector<Action> pending = std::exchange(onScrollingComplete, {});
    // Reset first, since these actions may scroll again.
    scrollingRoutine = {};
    for (const Action &action : pending)
        action();
    // Landings during the scroll were turned away by OnFlightLanded, so the check is repeated now
    // that IsScrolling no longer holds it back.
    OnFlightLanded();
}

void ColorScrambleMainPopup::CleanupScrollRoutine() {
    scrollingRoutine.Stop();
    onScrollingComplete.clear();
}

// --- Placing cupcakes ---

void ColorScrambleMainPopup::OnScrambleSlotClicked(int32_t slotIndex, int32_t patternIndex,
                                                   RectTransform *slotTransform) {
    ColorScrambleGemModel *const colors = GemModel();
    if (!colors || slotIndex < 0 || !colors->IsIndexValidForCurrentPattern(patternIndex))
        return;
    const auto refuse = [this](const std::string &key) {
        overlayMessage->ShowMessage(Services::Translation()->Translate(key));
    };
    if (colors->Tokens() < 1) {
        // If the offer is shown, input stays blocked until its accept or decline handler releases
        // it. If not, the player gets the animation and the error message.
        if (TryShowLastChancePopup())
            return BlockInput(true);
        grandpaRulo->PlayOutOfTokensAnimation();
        return refuse(notEnoughTokensErrorTextKey);
    }
    const ColorScrambleGemColorId color = colors->CurrentPattern()[size_t(patternIndex)];
    const std::optional<int32_t> place = colors->TryAddPatternIndexToGuess(patternIndex);
    if (!place)
        return refuse(wrongLocationErrorTextKey);
    RefreshTokenCounter();
    // The guess is now full, so further clicks are blocked until it is judged. Otherwise a cupcake
    // could be taken back while the last one is still flying.
    if (colors->CanSubmitCurrentGuess())
        BlockInput(true);
    // The callback may run much later, after a scroll, so the start transform is held by a Ref and
    // not by a raw pointer.
    const Ref<RectTransform> from = slotTransform;
    ScrollToBottom({this, [this, slotIndex, color, place, from] {
                        // The row data is refreshed before the row is looked up, so that the
                        // flight ends in a row that already reflects the new guess.
                        RefreshCurrentGuessScrollData();
                        ColorScrambleShelfRow *const row = TryGetCurrentGuess();
                        if (row)
                            row->TweenObjectIntoSlot(*place, color, from.Get(),
                                                     Action(this, &ColorScrambleMainPopup::OnFlightLanded));
                        selectionRow->SetSlotEmpty(slotIndex, false);
                        // Without a row no flight starts, so the block set for a full guess is
                        // lifted here.
                        if (!row)
                            BlockInput(false);
                    }});
}

// Takes back the cupcake added last and flies it to the slot it came from.
void ColorScrambleMainPopup::OnCurrentGuessShelfClicked() {
    ColorScrambleGemModel *const colors = GemModel();
    // During a scroll to a row that began off screen, placements may still be waiting as
    // callbacks. Taking one back then would let its flight run after the model had dropped it.
    if (!colors || (IsScrolling() && !scrollTargetStartedOnScreen))
        return;
    const auto taken = colors->TryRemoveLastAddedPatternIndexFromGuess();
    if (!taken)
        return;
    RefreshTokenCounter();
    ColorScrambleShelfRow *const row = TryGetCurrentGuess();
    if (!row)
        return;
    RefreshCurrentGuessScrollData();
    row->SetSlotEmpty(taken->GuessIndex);
    const ColorScrambleGemColorId color = colors->CurrentPattern()[size_t(taken->PatternIndex)];
    // The flight starts at the emptied guess slot. If that slot has no transform, the cupcake
    // appears in the selection row without a flight.
    if (RectTransform *from = row->TryGetSlotTransform(taken->GuessIndex))
        selectionRow->TweenObjectIntoSlot(taken->ScrambleIndex, taken->PatternIndex, color, from,
                                          Action(this, &ColorScrambleMainPopup::OnFlightLanded));
    else
        selectionRow->SetSlotColor(taken->ScrambleIndex, taken->PatternIndex, color);
}

// Called when a cupcake has landed. Submits the guess if it is full, the popup is open and nothing else moves.
void ColorScrambleMainPopup::OnFlightLanded() {
    // With two cupcakes in the air, the first landing returns here and the second passes. The end
    // of a scroll calls this method too, so a landing turned away by IsScrolling isn't lost.
    if (!isOpen || SlotsInTween() > 0 || IsScrolling())
        return;
    if (CanSubmitCurrentGuess())
        TrySubmitCurrentGuess();
    else if (GemModel() && !GemModel()->HasTimeLeft())
        TryCompleteEvent();
}

// --- Judging a guess ---

void ColorScrambleMainPopup::TrySubmitCurrentGuess() {
    // An empty result means that no guess was judged. Input is then released and the event gets a
    // chance to end. True and false choose the routine for a solved or a wrong guess.
    const std::optional<bool> isRight = GemModel() ? GemModel()->TrySubmitCurrentGuess() : std::nullopt;
    if (!isRight) {
        BlockInput(false);
        TryCompleteEvent();
        return;
    }
    BlockInput(true);
    // The handle is kept so that OnHideComplete can stop the routine if the popup goes away
    // halfway.
    afterVerdict = StartRoutine(*isRight ? TakeSolvedStage() : TakeWrongGuess());
}

// Lets the wrong cupcakes crumble, then prepares the next guess.
Routine ColorScrambleMainPopup::TakeWrongGuess() {
    const OwedCall regret("grandfather's regret"), crumb("the last crumb");
    grandpaRulo->PlayFailAnimation(regret.Call());
    co_await regret.Came();
    ColorScrambleShelfRow *const row = TryGetCurrentGuess();
    // The row and the model are looked up after the wait, since either may be gone by then.
    // Without them the crumbling is skipped and the next guess is still prepared.
    if (row && GemModel()) {
        const Delegate<bool(int32_t)> isRight = [model = Ref(GemModel())](int32_t place) {
            return model && model->IsGuessIndexPreviouslySolved(place);
        };
        row->PlayFailAnimation(isRight, crumb.Call());
        co_await crumb.Came();
    }
    const Action next(this, &ColorScrambleMainPopup::PrepareNextGuess);
    // The next guess is prepared unless the event ends here. If the fail guide plays, it receives
    // the preparation as its completion action; otherwise it runs directly.
    if (!TryCompleteEvent() && !TryPlayFtue(ScrambleFtue::Fail, next))
        next();
}

void ColorScrambleMainPopup::PrepareNextGuess() {
    if (!GemModel())
        return HardClose();
    RefreshGuessList();
    // After the list is rebuilt, the guess just judged is a previous row, and the current one
    // below it is new. Input stays blocked until the scroll has reached that new row.
    if (const ColorScrambleShelfRow *previous = TryGetPreviousGuess())
        previous->ScaleDown();
    RefreshRemainingScramble();
    ScrollToBottom({this, [this] { BlockInput(false); }});
}

// --- A solved stage ---

// The solved cupcakes go into the box while the puzzle area moves out.
Routine ColorScrambleMainPopup::TakeSolvedStage() {
    const OwedCall joy("grandfather's joy"), bloom("the last bloom"), box("the empty box");
    grandpaRulo->PlaySuccessAnimation(joy.Call());
    co_await joy.Came();
    if (ColorScrambleShelfRow *row = TryGetCurrentGuess()) {
        row->PlaySuccessAnimation(bloom.Call());
        co_await bloom.Came();
    }
    progressBar->PlayAnimation();
    shippingBox->Show(box.Call());
    co_await box.Came();
    if (!GemModel())
        co_return HardClose();
    // Packing and sliding out run side by side. Both are awaited before the box is hidden and the
    // rewards begin.
    const OwedCall packed("the packed cupcakes"), away("the counter's way out");
    PackSolvedPattern(packed.Call());
    puzzleArea->SlideOut(away.Call());
    co_await away.Came();
    // The model has already moved on, so an index equal to the stage count means that the last
    // stage was solved. This second animation isn't awaited.
    if (GemModel() && GemModel()->CurrentStageIndex() >= GemModel()->StageCount())
        grandpaRulo->PlaySuccessAnimation();
    co_await packed.Came();
    shippingBox->Hide();
    TryDoRewardFlow();
}

// Hands the box the colour and place of each solved cupcake, then empties their slots. It needs a
// model, which TakeSolvedStage checks just before calling.
void ColorScrambleMainPopup::PackSolvedPattern(const Action &onPacked) {
    const ColorScrambleGemModel &colors = *GemModel();
    std::vector<ColorScrambleShippingBox::Place> places;
    const ColorScrambleShelfRow *const row = TryGetCurrentGuess();
    if (row && !colors.PreviousPatterns().empty()) {
        // By now CurrentPattern belongs to the next stage, so the solved colours come from the
        // front of the previous patterns.
        const ColorScrambleGemModel::Colors &solved = colors.PreviousPatterns().front();
        for (int32_t i = 0; i < int32_t(solved.size()); ++i) {
            RectTransform *const place = row->TryGetSlotTransform(i);
            if (place && solved[size_t(i)] != ColorScrambleGemColorId::none)
                places.emplace_back(solved[size_t(i)], place);
            row->SetSlotEmpty(i);
        }
    }
    // Lays out the row for the next stage's cupcakes, but doesn't show them yet.
    selectionRow->Setup(colors.RemainingScramble(), colors.CurrentPattern(), {}, true);
    shippingBox->PlayPackAnimation(places, onPacked);
}

// --- The stage's rewards ---

void ColorScrambleMainPopup::TryDoRewardFlow() {
    // Entry to the rewards, both after a solved stage and when the popup opens with some left
    // over. With nothing to claim, it goes straight on to the next stage.
    if (GemModel() && GemModel()->HasUnclaimedRewards())
        return ClaimRewards();
    ClearRewardPreview();
    OnRewardFlowComplete();
}

void ColorScrambleMainPopup::ClaimRewards() {
    // Read before claiming, so that the error message names the stage whose claim was attempted.
    const int32_t index = GemModel()->LastClaimedStageRewardsIndex() + 1;
    const ColorScrambleGemModel::RewardSources sources = GemModel()->TryClaimRewards();
    const Action onComplete(this, &ColorScrambleMainPopup::OnRewardFlowComplete);
    if (sources.empty()) {
        Services::GetLogger<ColorScrambleMainPopup>().Error(
            "Attempted to claim rewards for stage index {0} but no rewards were found", index);
        ClearRewardPreview();
        return onComplete();
    }
    // One source is enough: all have the same id, by which `flow` finds the rewards.
    IRewardFlowManager &flow = *ServiceRef<IRewardFlowManager>();
    IRewardSource &source = *sources.front();
    // Fewer than two rewards fly out of the preview without a popup. Two or more are shown in a
    // chest, and the popup's completion action continues the flow.
    if (flow.GetRewards({&source}).size() < 2) {
        BlockInput(true);
        afterVerdict = StartRoutine(FlyReward(sources.front()));
        return;
    }
    ClearRewardPreview();
    // Read after the claim, so the comparison differs from the one in RefreshRewardPreview: with 5
    // stages, the last claimed index is now 4, and 4 + 1 gives the gold container.
    const bool isLast = GemModel()->StageCount() == GemModel()->LastClaimedStageRewardsIndex() + 1;
    const auto chest = std::make_shared<RewardSetData>();
    chest->alwaysUseContainer = true;
    rewardContainerProvider->SetContainerSprites(*chest, isLast ? ContainerTier::Gold : ContainerTier::Default);
    chest->useContainerTween = true;
    chest->containerTweenReferenceTransform = rewardContainerTweenReference;
    flow.ShowPopup({&source}, {.configOverride = std::make_shared<MajorRewardFlowPopupConfig>(),
                               .rewardSetData = chest,
                               .onComplete = onComplete});
}

Routine ColorScrambleMainPopup::FlyReward(std::shared_ptr<IRewardSource> source) {
    const OwedCall flight("the reward's flight");
    minorRewardFlowContainer->PlayRewardAnimation(flight.Call());
    co_await flight.Came();
    // No reward popup is shown on this path, so the routine removes the rewards from the flow
    // manager itself once the flight is over.
    ServiceRef<IRewardFlowManager>()->RemoveRewards(*source);
    OnRewardFlowComplete();
}

// Both reward paths and the case without rewards meet here. Ending the event comes first, and if
// it ends, no new puzzle is scheduled.
void ColorScrambleMainPopup::OnRewardFlowComplete() {
    if (TryCompleteEvent())
        return;
    RefreshGuessList();
    // The delay is stored so that closing the popup can cancel it before SetupNewPuzzle runs.
    newPuzzleDelay = Services::Async()->AfterDelay(0.5f, Action(this, &ColorScrambleMainPopup::SetupNewPuzzle));
}

// --- The next stage ---

void ColorScrambleMainPopup::SetupNewPuzzle() {
    // Without a pattern there is nothing left to play, so the popup closes. If the model is still
    // there, the preview is brought up to date first.
    if (!GemModel() || !GemModel()->HasCurrentPattern()) {
        if (GemModel())
            RefreshRewardPreview(true);
        BlockInput(false);
        return HardClose();
    }
    afterVerdict = StartRoutine(BringNextStage());
}

// The box brings its cupcakes to the puzzle area, which moves in.
Routine ColorScrambleMainPopup::BringNextStage() {
    const OwedCall counter("the counter's way in"), box("the full box"), unpacked("the unpacked cupcakes");
    // The row is laid out without click handlers, because UnpackPuzzle needs the slot transforms
    // as targets before the cupcakes may be used.
    selectionRow->Setup(GemModel()->RemainingScramble(), GemModel()->CurrentPattern(), {}, true);
    puzzleArea->SlideIn(counter.Call());
    shippingBox->Show(box.Call());
    co_await counter.Came();
    if (GemModel())
        RefreshRewardPreview(false);
    co_await box.Came();
    if (!GemModel())
        co_return HardClose();
    UnpackPuzzle(unpacked.Call());
    co_await unpacked.Came();
    shippingBox->Hide();
    // Sets up the row again, now with its click handler, once the unpacking animation is over.
    if (GemModel())
        RefreshRemainingScramble();
    const Action unblock(this, [this] { BlockInput(false); });
    // Input is released by the success guide when it finishes, or right away if no guide plays.
    if (!TryPlayFtue(ScrambleFtue::Success, unblock))
        unblock();
}

void ColorScrambleMainPopup::UnpackPuzzle(const Action &onUnpacked) {
    const ColorScrambleGemModel &colors = *GemModel();
    std::vector<ColorScrambleShippingBox::Place> places;
    const ColorScrambleGemModel::Indices &scramble = colors.RemainingScramble();
    for (int32_t i = 0; i < int32_t(scramble.size()); ++i) {
        RectTransform *const place = selectionRow->TryGetSlotTransform(i);
        // The scramble holds indices into the pattern, so with {2, 0, 1} slot 0 receives the
        // colour at pattern index 2. Entries that aren't valid for the pattern are left out.
        if (place && colors.IsIndexValidForCurrentPattern(scramble[size_t(i)]))
            places.emplace_back(colors.CurrentPattern()[size_t(scramble[size_t(i)])], place);
    }
    shippingBox->PlayUnPackAnimation(places, onUnpacked);
}

// --- End of the event ---

bool ColorScrambleMainPopup::TryCompleteEvent() {
    ColorScrambleGemModel *const colors = GemModel();
    if (colors)
        colors->TryCompleteEvent();
    if (!colors || colors->GemUserEvent()->State != GemUserEventState::Rewarded)
        return false;
    // With 5 stages, index 3 closes the popup directly, while index 5 means all were solved and
    // earns the celebration before closing.
    if (colors->CurrentStageIndex() < colors->StageCount())
        HardClose();
    else
        StartRoutine(Celebrate());
    return true;
}

Routine ColorScrambleMainPopup::Celebrate() {
    const OwedCall dance("grandfather's dance");
    grandpaRulo->PlayCelebrationAnimation(dance.Call());
    co_await dance.Came();
    HardClose();
}

// Runs on the second ticker until the time is up or the model is gone, then unsubscribes itself.
void ColorScrambleMainPopup::CheckForEventEnded() {
    if (GemModel() && GemModel()->HasTimeLeft())
        return;
    SecondTicker::Leave({this, &ColorScrambleMainPopup::CheckForEventEnded});
    // If something still moves, completion is left to OnFlightLanded, so that a guess filled just
    // in time can still be submitted.
    if (GemModel() && SlotsInTween() == 0 && !IsScrolling())
        TryCompleteEvent();
}

void ColorScrambleMainPopup::CheckForBonusEnded() {
    if (GemModel() && GemModel()->HasActivatedBonuses())
        return;
    SecondTicker::Leave({this, &ColorScrambleMainPopup::CheckForBonusEnded});
    bonusOverlay->SetActive(false);
}

// Returns whether the offer was really displayed. On false, Close goes on closing and
// OnScrambleSlotClicked shows its error message instead.
bool ColorScrambleMainPopup::TryShowLastChancePopup() {
    const auto offer = GemModel() ? GemModel()->CanShowLastChancePopup() : std::nullopt;
    if (EventId().empty() || !offer)
        return false;
    const auto config = std::make_shared<ColorScrambleLastChanceTokenPopupConfig>();
    config->ID = EventId();
    config->TokenReward = offer->MissingTokens;
    config->CoinCost = offer->CoinCost;
    config->AdEnabled = GemModel()->CustomData().LastChancePopupAdEnabled;
    config->closeActions = {Action(this, &ColorScrambleMainPopup::OnLastChancePopupDeclined)};
    config->affirmativeActions = {Action(this, &ColorScrambleMainPopup::OnLastChancePopupAccepted)};
    return Services::Popup()->DisplayImmediate(config);
}

void ColorScrambleMainPopup::OnLastChancePopupAccepted() {
    RefreshTokenCounter();
    BlockInput(false);
}

void ColorScrambleMainPopup::OnLastChancePopupDeclined() {
    if (GemModel()) {
        GemModel()->MarkLastChancePopupSeen();
        GemModel()->OnLastChancePopupDeclined();
    }
    // Input is released only if the popup stays in play. When the event completes, closing or the
    // celebration takes over.
    if (!TryCompleteEvent())
        BlockInput(false);
}

// --- Buttons ---

void ColorScrambleMainPopup::OnInfoButtonClicked() const {
    if (EventId().empty())
        return;
    const auto config = std::make_shared<ColorScrambleInfoPopupConfig>();
    config->ID = EventId();
    Services::Popup()->DisplayImmediate(config);
}

void ColorScrambleMainPopup::OnRewardPreviewClicked() {
    if (!GemModel())
        return;
    const auto config = std::make_shared<RewardTrackerPopupConfig>();
    config->title = Services::Translation()->Translate("oopsieDaisies_title");
    config->rewards = GemModel()->StageRewards();
    // Every stage starts with the default container and the last is then replaced by the gold one,
    // so 5 stages give four default boxes and one gold. The check below protects back() from an
    // empty list.
    config->giftboxes.assign(config->rewards.size(),
                             rewardContainerProvider->GetContainerClosedSprite(ContainerTier::Default));
    if (!config->giftboxes.empty())
        config->giftboxes.back() = rewardContainerProvider->GetContainerClosedSprite(ContainerTier::Gold);
    config->currentRewardIndex = GemModel()->CurrentStageIndex();
    // Matches the split used elsewhere in the popup: one reward is shown as itself, and two or
    // more as a container.
    config->minRewardCountForGiftBox = 2;
    Services::Popup()->DisplayImmediate(config);
}

// Shows what the final stage holds, whichever stage is being played. Without a model or rewards
// for that stage, no tooltip appears.
void ColorScrambleMainPopup::OnChestRewardClicked() const {
    const int32_t stage = GemModel() ? GemModel()->StageCount() - 1 : -1;
    if (const RewardModels *last = GemModel() ? GemModel()->TryGetRewardsForStage(stage) : nullptr)
        genericRewardTooltip
            ->UpdateViewData(*last, rewardToolTipTarget.Get(), RewardHolderView::RewardTextFormat::RewardFormatter,
                             IRewardService::UNSEEDED)
            .Show(true, 2);
}

void ColorScrambleMainPopup::OnTokenCounterClicked() {
    ColorScrambleGemModel *const colors = GemModel();
    if (!colors)
        return;
    (colors->HasActivatedBonuses() ? bonusTooltip : earnTokensTooltip)
        ->ShowSharedToolTipAtTarget(*tokenCounterText->GetTransform(), true, true, 1.7f);
    // With debugging enabled, a tap also raises the tokens to at least 50: 12 becomes 50, while 80
    // stays 80.
    if (const ServiceRef<IDebugService> debug; debug && debug->Enabled()) {
        colors->DebugSetTokens(std::max(50, colors->Tokens()));
        RefreshTokenCounter();
    }
}

// --- Guides ---

bool ColorScrambleMainPopup::TryPlayFtue(std::string_view ftueId, Action onComplete) {
    return TryPlayGuide(*this, GemModel(), *ftueController, ftueId, std::move(onComplete));
}

// Names the fields and click handlers that the type description exposes. Members used purely at
// run time, such as isOpen and the routine handles, are left out.
void ColorScrambleMainPopup::Describe(TypeDescription<ColorScrambleMainPopup> type) {
    using Self = ColorScrambleMainPopup;
    type.Base<ColorScramblePopup>()
        .Fields<&Self::tokenCounterText, &Self::standing, &Self::selectionRow, &Self::progressBar, &Self::progressText,
                &Self::minorRewardFlowContainer, &Self::shippingBox, &Self::puzzleArea, &Self::genericRewardTooltip,
                &Self::rewardToolTipTarget, &Self::earnTokensTooltip, &Self::bonusTooltip, &Self::bonusOverlay,
                &Self::bonusTooltipUIComponent, &Self::grandpaRuloContainer, &Self::grandpaRulo, &Self::scrollDuration,
                &Self::ftueController, &Self::overlayMessage, &Self::notEnoughTokensErrorTextKey,
                &Self::wrongLocationErrorTextKey, &Self::scrollObjectTypeTemplates, &Self::scrollViewControllerV2,
                &Self::containerV2, &Self::rewardContainerProvider, &Self::rewardContainerTweenReference>()
        .Methods<&Self::OnInfoButtonClicked, &Self::OnRewardPreviewClicked, &Self::OnProgressBarClicked,
                 &Self::OnChestRewardClicked, &Self::OnTokenCounterClicked>();
}
DESCRIBED_TYPE(ColorScrambleMainPopup, "Tarrowby.ColorScrambleMainPopup")

}
