/*
 * Shows a bingo card and plays out draws that the model has already decided. A press spends spins
 * in the model and keeps the outcome in lastSpinResults; the balls then drop, hand out their
 * treats, fly to the card as hits or to the wild meter as misses, and the score and celebration
 * follow. One stage starts the next from a completion callback, and the chain stops if the popup
 * is hidden or closing. It ends in a choice of space, the rewards, an error message or a button
 * that is ready again. Chosen spaces go through the same final stages with a result list of their
 * own. Closing goes through the model too, because the event may have to be completed first.
 */
#include "Game/LiveEvents/Bingo/BingoV2MainPopup.h"

#include "Game/EventKit/Popups/SmallGameStandingView.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/Layout/MultiRowLayoutManager.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;
using MarkResult = BingoV2Card::MarkResult;

// Keys for the translation service, not texts to display. Where there is a pair, the code chooses
// by the count that goes into the text, so that one spin, charge or number can have its own
// wording.
static constexpr std::string_view WILD_METER_SELECTOR_KEY_SINGLE = "bingodrop_wildstate_1",
                                  WILD_METER_SELECTOR_KEY_PLURAL = "bingodrop_wildstate_x",
                                  WILD_METER_TOOLTIP_EMPTY = "bingodrop_wildTooltip_empty",
                                  WILD_METER_TOOLTIP_PROGRESS_SINGLE = "bingodrop_wildTooltip_progress_1",
                                  WILD_METER_TOOLTIP_PROGRESS_PLURAL = "bingodrop_wildTooltip_progress_x",
                                  SCORE_TOOLTIP_KEY = "bingodrop_pointTooltip_1",
                                  BOARD_TOOLTIP_KEY_SINGLE = "bingodrop_cardTooltipProgress_1",
                                  BOARD_TOOLTIP_KEY_PLURAL = "bingodrop_cardTooltipProgress_x",
                                  SPIN_METER_TOOLTIP_KEY = "bingodrop_tokentooltip",
                                  SPIN_METER_TOOLTIP_KEY_SINGLE = "bingodrop_tokentooltip_1",
                                  LAST_CHANCE_TOOLTIP_KEY = "bingodrop_lastTooltip";

// --- Opening and closing ---

void BingoV2MainPopup::OnCreated() {
    // The handlers are added here and not in Initialize, which resets the popup's state: adding
    // them there would subscribe them again on each run, and one click would then be handled
    // several times.
    BingoV2Popup::OnCreated();
    wildMeter->Button()->Clicked.Add({this, &BingoV2MainPopup::ShowWildMeterTooltip});
    boardUI->ScoreTooltipButton()->Clicked.Add({this, &BingoV2MainPopup::ShowScoreTooltip});
    boardUI->BoardTooltipButton()->Clicked.Add({this, &BingoV2MainPopup::ShowBoardTooltip});
    spinMeterTooltipButton->Clicked.Add({this, &BingoV2MainPopup::ShowSpinMeterTooltip});
    boardUI->OnSelectWildSpace.Add({this, &BingoV2MainPopup::SelectWildSpace});
}

// Puts the popup into its resting state before it is seen. A previous showing may have been closed
// in the middle of an animation or of the guide, so the flags, balls, star, tooltips and scrim are
// all set back here.
void BingoV2MainPopup::Initialize() {
    errorPopupShown = isGuiding = false;
    GemModel()->StartPopupShown();
    GemModel()->ResetDrawNowSliderLevelCount();
    RefreshUI();
    // Disabled until the popup has opened, as the player may have to choose a space first.
    spinButtonStateController->SetInteractable(false);
    // RefreshUI has just enabled the button, so disabling it has to come after that call.
    RestBefore(*noSpinsLeftAnimation, *noSpinsLeftAnimationClip);
    for (const Ref<BingoV2Ball> &ball : bingoBalls) {
        ball->Host()->SetActive(false);
        ball->GetTransform()->SetPosition(bingoBallTweenYOrigin->Position());
    }
    ballMask->SetEnabled(true);
    RestBefore(*wildSpaceSelectionAnimation, *showWildSpaceSelectorAnim);
    // If a choice of space is due, the selector's canvas catches touches from the start, even
    // before OnShowComplete opens the selection.
    wildMeterSelectorCanvas->SetBlocksRaycasts(GemModel()->WildMeterReady());
    wildStarTrail->SetActive(false);
    wildStarTweenObject->SetLocalScale(Vector3::Zero);
    spinButtonFtueMessage->SetActive(false);
    tokenCounterShine->SetActive(false);
    for (const Tip *tip : {&wildMeterTooltip, &scoreTooltip, &boardTooltip, &spinMeterTooltip, &lastChanceTooltip})
        tip->tooltip->HideInstant();
    ftueScrim->HideScrimImmediate();

    // The guide turns this button off in ShowFTUESpinButton. If the popup was closed before the
    // guide's first spin, nothing else has turned it on again.
    spinMeterTooltipButton->SetInteractable(true);
    // The guide asks the player to press the spin button, so it needs at least one spin. Without
    // spins it is not marked as shown and can still come at a later opening. Otherwise it is
    // marked at once, so closing the popup halfway does not bring it back.
    inFTUE = !BingoV2GemModel::FTUEShown() && GemModel()->Spins() > 0;
    if (inFTUE)
        BingoV2GemModel::SetFTUEShown(true);
}

// Decides what the player meets first, and the order of the cases matters. A full card comes
// first, as it has no space left to choose. A full wild meter comes before the test for spins,
// because a player without spins can still use it. The last chance tip is left for a player who
// still has spins when the event is in its claim or end state.
void BingoV2MainPopup::OnShowComplete() {
    BingoV2Popup::OnShowComplete();
    const BingoV2GemModel *const bingo = GemModel();
    if (!bingo)
        return;
    spinButtonStateController->SetInteractable(true);
    // The guide begins only now, since the parts that it lights up must be in their places.
    if (inFTUE)
        return ShowFTUESpinButton();
    const PlayerFacingStates state = bingo->CurrentState();
    if (bingo->Card().BlackoutCompleted())
        CompleteStayingOpen();
    else if (bingo->WildMeterReady())
        ShowWildSpaceSelector(false);
    else if (bingo->Spins() < 1)
        CompleteStayingOpen();
    else if (state == PlayerFacingStates::CLAIM || state == PlayerFacingStates::END)
        ShowTip(lastChanceTooltip, LAST_CHANCE_TOOLTIP_KEY);
}

// Closes the popup, but lets the model complete the event first if that is due. In that case the
// popup stays open until the answer comes: a failure shows the error message, and success shows
// the rewards, whose end calls Close again. Without rewards the callback calls Close itself. The
// base class closes the popup once TryCompleteEvent returns false, which also means that the
// callback will not be called.
void BingoV2MainPopup::Close() {
    KillTweens(TWEEN_ID);
    wildMeter->Stop();
    boardUI->Stop();
    celebrationUI->Stop();
    StopDaubAudio();
    const auto onComplete = [this](bool isClosed) {
        if (!isClosed)
            ShowErrorMessage();
        else if (!TryShowRewards() && IsOpen())
            Close();
    };
    // After an error the event is not tried again here; otherwise a lasting failure would bring
    // the message back at each attempt to leave. The test for a null model must stand before the
    // call on it.
    if (errorPopupShown || !GemModel() || !GemModel()->TryCompleteEvent({this, onComplete}))
        BingoV2Popup::Close();
}

// The popup can be hidden while the guide or the choice of a space is still running, so the scrim
// and the sound are ended here as well. StopDaubAudio does nothing if Close has already ended the
// sound.
void BingoV2MainPopup::OnHideComplete() {
    BingoV2Popup::OnHideComplete();
    ftueScrim->HideScrimImmediate();
    StopDaubAudio();
}

// Wraps a stage of the animation chain so that it does nothing if the popup is hidden or closing
// when its turn comes. The test is made when the callback runs, not when it is created. It suits
// only methods without arguments; others must make the test themselves.
Action BingoV2MainPopup::Next(Step step) {
    return {this, [this, step] {
                if (!IsHiddenOrClosing())
                    (this->*step)();
            }};
}

// --- Display ---

void BingoV2MainPopup::RefreshUI() {
    RefreshSpinCounter();
    scoreText->SetText(ToText(GemModel()->Score()));
    boardUI->Setup(GemModel()->Card());
    scoreUI->SetLightAnimationPlaying(false);
    wildMeter->SetFill(*GemModel());
    infoButton->SetInteractable(true);
    spinButtonStateController->SetInteractable(true);
    spinButtonStateController->SetButtonState(true);
    backgroundBallContainer->SetLocalPosition(BackgroundBallPosition());
}

// The multiplier on the button is what the next press will spend: with 23 spins and a maximum of
// 10 it reads "x10", with 4 spins "x4".
void BingoV2MainPopup::RefreshSpinCounter() const {
    standing->Refresh();
    spinsText->SetText(ToText(GemModel()->Spins()));
    for (const Ref<Label> &text : spinButtonMultiplierTexts)
        text->SetText("x" + ToText(std::min(GemModel()->Spins(), GemModel()->MaxSpins())));
    spinButtonImage->SetSprite((GemModel()->Spins() > 0 ? spinButtonSprite : noSpinsButtonSprite).Get());
}

// Places the heap of balls by the share of numbers still to be drawn: 30 spins remaining with a
// highest number of 75 give 0.4, so y lies four tenths of the way from the minimum to the maximum.
// Both counts become floats before the division, since a division of integers would give 0 for any
// share below one. Only y changes.
Vector3 BingoV2MainPopup::BackgroundBallPosition() const {
    const float part = float(GemModel()->MaxSpinsRemaining()) / float(GemModel()->MaxBoardNumber());
    Vector3 position = backgroundBallContainer->LocalPosition();
    position.y = Math::Lerp(minBackgoundBallYPos, maxBackgoundBallYPos, std::clamp(part, 0.0f, 1.0f));
    return position;
}

// Reads the new height from the model, so it must be called after the model's Spin; before it the
// heap would move to where it already is.
void BingoV2MainPopup::MoveBackgroundBalls() const {
    backgroundAnim->Play();
    TweenSequence()
        .Append(TweenStep::MoveLocal(backgroundBallContainer.Get(), BackgroundBallPosition(), 0.5f))
        .SetId(TWEEN_ID);
}

// Counts from the number on display to the model's score in at most about a hundred frames, as the
// step grows with the distance. From 0 to 250 the step is 250 / 100 + 1 = 3, which shows 0, 3, 6
// and so on up to 249 in 84 frames. The line after the loop then sets the exact goal, which the
// steps may miss. Text that is not a number counts as 0.
Routine BingoV2MainPopup::CountScoreUp() {
    int32_t shown = TryParse<int32_t>(scoreText->Text()).value_or(0);
    const int32_t goal = GemModel()->Score(), step = (goal - shown) / 100 + 1;
    for (; shown < goal; shown += step) {
        scoreText->SetText(ToText(shown));
        co_await WaitForEndOfFrame();
    }
    scoreText->SetText(ToText(goal));
}

// --- Drawing balls ---

void BingoV2MainPopup::OnSpinButton() {
    if (IsHiddenOrClosing())
        return;
    if (GemModel()->Spins() > 0)
        return Spin();
    // Stopping first makes the animation start over when the player presses again while it is
    // still playing.
    noSpinsLeftAnimation->Stop();
    noSpinsLeftAnimation->Play(noSpinsLeftAnimationClip->Name());
    spinButtonStateController->SetButtonState(true);
}

// Draws the balls and starts the chain that shows them. The model changes at once: when this
// returns, the spins are spent and the card is marked, though no ball has landed. The later stages
// must therefore take the outcome of this draw from lastSpinResults, and the card shows the state
// after all of its balls.
void BingoV2MainPopup::Spin() {
    if (inFTUE)
        EndFTUESpinButton();
    infoButton->SetInteractable(false);
    spinButtonStateController->SetInteractable(false);
    lastSpinResults = GemModel()->Spin();
    RefreshSpinCounter();
    // With no balls there is no animation to end the sequence, so it is ended here. Otherwise the
    // two buttons disabled above would stay disabled.
    if (lastSpinResults.empty())
        return OnSpinSequenceComplete();
    DropBalls();
    MoveBackgroundBalls();
    spinHapticsDefinition->Vibrate();
    // When nothing is left to play, completing the event starts while the balls are still falling.
    // No callback is given: OnBingoCelebrationComplete looks for the rewards when the animations
    // are over.
    if (!GemModel()->HasInteractions())
        GemModel()->TryCompleteEvent();
}

void BingoV2MainPopup::DropBalls() {
    const auto count = std::min(lastSpinResults.size(), bingoBalls.size());
    bingoBallTweenTargetLayout->Setup(int32_t(count));
    // The slots' positions are read in the loop below, in the same frame, so the layout has to be
    // rebuilt now and not at its next regular update.
    bingoBallTweenTargetLayout->RebuildImmediate(true);
    for (size_t i = 0; i < bingoBalls.size(); ++i) {
        BingoV2Ball &ball = *bingoBalls[i];
        ball.SetShineActive(false);
        ball.Host()->SetActive(i < count);
        if (i >= count)
            continue;
        const SceneObject *slot = bingoBallTweenTargetLayout->GetEnabledObject(int32_t(i));
        const Vector3 target = slot ? slot->GetTransform()->Position() : Vector3::Zero;
        // The skin follows from the number, so a number has the same look whenever it is drawn:
        // with 5 skins, number 12 gets skin 2.
        ball.Setup(lastSpinResults[i], bingoBallSkins[size_t(lastSpinResults[i].Number) % bingoBallSkins.size()]);
        // The ball starts at its slot's x and the origin's y, so it falls straight down. The
        // starts are staggered, and the last ball alone carries the callback to the next stage,
        // which must run once.
        ball.PlayShowTween(float(i) * TWEEN_STAGGER, {target.x, bingoBallTweenYOrigin->Position().y, 0}, target,
                           i + 1 == count ? Next(&BingoV2MainPopup::OnAllBallsDisplayed) : Action());
    }
}

void BingoV2MainPopup::OnAllBallsDisplayed() {
    // The balls are about to leave the area where they landed. OnBingoCelebrationComplete turns
    // the mask on again for the next drop.
    ballMask->SetEnabled(false);
    // The number of treat animations still running. It is shared because the animations' callbacks
    // and the waiting routine use it after this method has returned.
    const auto treats = std::make_shared<int32_t>(0);
    for (size_t i = 0; i < lastSpinResults.size(); ++i)
        if (lastSpinResults[i].BonusReward) {
            // From here on the balls are indexed by result, so the popup needs a ball for each
            // result; the model limits a draw to ten. The count goes up before the animation
            // starts, so that a callback that comes at once still leaves it right.
            ++*treats;
            bingoBalls[i]->PlayRewardAnimation([treats] { --*treats; });
        }
    if (*treats > 0)
        StartRoutine(FlyWhenTreatsAreGiven(treats));
    else
        TweenBallsToBoard();
}

// Takes the counter by value, so the routine keeps it alive while it waits. The popup may close
// during the wait, which is why the test comes after it.
Routine BingoV2MainPopup::FlyWhenTreatsAreGiven(std::shared_ptr<int32_t> treats) {
    const Delegate<bool()> isDone = [treats] { return *treats == 0; };
    co_await WaitForContent(isDone, "the treats of the balls");
    if (!IsHiddenOrClosing())
        TweenBallsToBoard();
}

// Sends the hits to their spaces one after another. The misses wait until the last hit has landed,
// or leave at once if there are no hits.
void BingoV2MainPopup::TweenBallsToBoard() {
    boardUI->ResetShakeFlag();
    const auto hits = std::ranges::count_if(lastSpinResults, &BingoV2GemModel::SpinResult::IsHit);
    if (hits == 0)
        return TweenBallsToWildMeter();
    int32_t hit = 0;
    for (size_t i = 0; i < lastSpinResults.size(); ++i) {
        const auto data = GemModel()->Card().TryGetNumberData(lastSpinResults[i].Number);
        const BingoV2BingoBoardSpace *space =
            lastSpinResults[i].IsHit() && data ? boardUI->TryGetSpace(data->Row(), data->Col()) : nullptr;
        if (!space)
            continue;
        bingoBalls[i]->PlayShineTween();
        const auto land = [this, i, isLast = hit + 1 == hits] { OnBallAtSpace(i, isLast); };
        // The delay counts hits, not balls: if balls 0 and 4 hit, the second starts one
        // TWEEN_STAGGER after the first and not four. OnBallAtSpace learns from isLast, fixed
        // before the count goes up, which landing moves the chain on.
        bingoBalls[i]->PlayGoToBingoSpaceTween(BASE_BALL_DELAY + float(hit) * TWEEN_STAGGER,
                                               space->GetTransform()->Position(), {this, land});
        ++hit;
    }
}

// Shows the mark that the model made when the number was drawn. The highlights wait for the last
// hit, because the card in the model already contains all marks of this draw, including those
// whose balls are still in the air.
void BingoV2MainPopup::OnBallAtSpace(size_t index, bool isLast) {
    if (IsHiddenOrClosing() || index >= lastSpinResults.size())
        return;
    boardUI->MarkSpace(GemModel()->Card(), lastSpinResults[index].Number, lastSpinResults[index].Result, true);
    if (!isLast)
        return;
    boardUI->UpdateAlmostBingoHighlights(GemModel()->Card());
    TweenBallsToWildMeter();
}

// Sends all misses to the wild meter together, and the last of them starts the processing of the
// results. Without misses the processing starts directly and is told not to play the filling of
// the meter.
void BingoV2MainPopup::TweenBallsToWildMeter() {
    const auto misses = std::ranges::count(lastSpinResults, MarkResult::Miss, &BingoV2GemModel::SpinResult::Result);
    if (misses == 0)
        return ProcessSpinResults(false);
    int32_t miss = 0;
    for (size_t i = 0; i < lastSpinResults.size(); ++i) {
        if (lastSpinResults[i].Result != MarkResult::Miss)
            continue;
        // Makes its own test for a closing popup, since Next cannot pass the argument that
        // ProcessSpinResults needs.
        const auto land = [this] {
            if (!IsHiddenOrClosing())
                ProcessSpinResults(true);
        };
        bingoBalls[i]->PlayGoToWildMeterTween(BEFORE_WILD_DELAY, wildMeter->GetTransform()->Position(),
                                              ++miss == misses ? Action(this, land) : Action());
    }
}

// Shows what a draw or a series of chosen spaces has brought. Exactly one animation receives the
// callback, so the chain goes on once: the celebration if there is one, otherwise the meter's
// filling, and without either it is called directly. During a celebration the meter fills
// alongside with an empty callback.
void BingoV2MainPopup::ProcessSpinResults(bool playWildMeterAnimation) {
    StartRoutine(CountScoreUp());
    const Action next = Next(&BingoV2MainPopup::OnBingoCelebrationComplete);
    int32_t bingos = 0;
    // Bingos are added up over all results, so two balls with one bingo each count as a combo,
    // just like one ball that completes two. A full card takes precedence over both.
    for (const BingoV2GemModel::SpinResult &result : lastSpinResults)
        bingos += result.NumBingosCompleted;
    const bool isBlackout = GemModel()->Card().BlackoutCompleted();
    if (!isBlackout && bingos == 0)
        return playWildMeterAnimation ? wildMeter->PlayFillAnimation(*GemModel(), next) : next();

    if (isBlackout || playWildMeterAnimation)
        wildMeter->PlayFillAnimation(*GemModel(), {});
    scoreUI->SetLightAnimationPlaying(true);
    if (isBlackout)
        celebrationUI->PlayBlackoutBingoCelebration(next);
    else if (bingos > 1)
        celebrationUI->PlayComboBingoCelebration(next);
    else
        celebrationUI->PlayBingoCelebration(next);
}

// Chooses how the sequence ends. An open choice of space comes before the rewards, because the end
// of the reward popup closes this one. A full card without rewards to show at this point is
// treated as a failure; a card that is not full simply goes on to the next spin.
void BingoV2MainPopup::OnBingoCelebrationComplete() {
    scoreUI->SetLightAnimationPlaying(false);
    ballMask->SetEnabled(true);
    const bool isBlackout = GemModel()->Card().BlackoutCompleted();
    if (GemModel()->WildMeterReady() && !isBlackout)
        ShowWildSpaceSelector(true);
    else if (TryShowRewards())
        return;
    else if (isBlackout)
        ShowErrorMessage();
    else
        OnSpinSequenceComplete();
}

void BingoV2MainPopup::OnSpinSequenceComplete() {
    standing->Refresh();
    infoButton->SetInteractable(true);
    // Undoes what ShowWildSpaceSelector set, so that touches reach the popup's other parts again.
    wildMeterSelectorCanvas->SetBlocksRaycasts(false);
    spinButtonStateController->SetInteractable(true);
    spinButtonStateController->SetButtonState(true);
    // The flag is cleared as it is read, so the second half of the guide follows the first spin
    // and no later one. If that spin filled the wild meter, it waits until the spaces are chosen.
    if (std::exchange(inFTUE, false))
        ShowFTUETokens();
}

// --- Marking a space of one's choice ---

void BingoV2MainPopup::ShowWildSpaceSelector(bool playStarAnimation) {
    wildMeterSelectorCanvas->SetBlocksRaycasts(true);
    infoButton->SetInteractable(false);
    // SelectWildSpace collects its results in this list. Left in place, the bingos of the last
    // draw would be counted and celebrated a second time.
    lastSpinResults.clear();
    if (!playStarAnimation)
        return EnableWildSpaceSelection();
    wildMeter->SetFillPostUses(*GemModel());
    Transform *const star = wildStarTweenObject.Get();
    star->SetPosition(wildMeter->GetTransform()->Position());
    star->SetLocalScale(Vector3::One);
    wildStarTrail->SetActive(true);
    // The star grows until 0.25 s and is back at its normal size at 0.75 s, just as it arrives. It
    // then shrinks to nothing within 0.01 s, and OnStarLanded follows.
    TweenSequence()
        .Append(TweenStep::Move(star, boardUI->GetTransform()->Position(), 0.75f).SetEase(EaseKind::InSine))
        .Join(TweenStep::Rotate(star, Vector3::Zero, 0.75f))
        .Insert(0, TweenStep::Scale(star, Vector3::One * 1.15f, 0.25f))
        .Insert(0.25f, TweenStep::Scale(star, Vector3::One, 0.5f))
        .Insert(0.75f, TweenStep::Scale(star, Vector3::Zero, 0.01f))
        .SetId(TWEEN_ID)
        .OnComplete(Next(&BingoV2MainPopup::OnStarLanded));
}

void BingoV2MainPopup::OnStarLanded() {
    EnableWildSpaceSelection();
    wildStarImpactHapticsDefinition->Vibrate();
}

void BingoV2MainPopup::EnableWildSpaceSelection() {
    wildStarTrail->SetActive(false);
    wildStarImpactPfx->Play();
    ShowWildCharges();
    // A sound that is still running must be ended before its handle is overwritten, or it could no
    // longer be stopped.
    StopDaubAudio();
    freeDaubSfxWrapper = Services::Sound()->PlaySoundAndTemporarilyFadeMusic(freeDaubAmbientSfx.Get(), 1, 0, 1);
    wildSpaceSelectionAnimation->Play(showWildSpaceSelectorAnim->Name());
    Services::Sound()->PlaySound(wildMeterFillSFX.Get());
    boardUI->EnableFreeSpaceSelection(true);
}

// A charge is one full meter: a meter at 25 with a maximum of 10 holds two. SelectWildSpace calls
// this again after a choice that leaves charges, to show the new count.
void BingoV2MainPopup::ShowWildCharges() const {
    const int32_t charges = GemModel()->NumWildMeterCharges();
    wildSelectorText->SetText(charges < 2
                                  ? Services::Translation()->Translate(WILD_METER_SELECTOR_KEY_SINGLE)
                                  : Services::Translation()->Translate(WILD_METER_SELECTOR_KEY_PLURAL, charges));
}

// Uses one charge on the chosen space. Touches on a marked space or without a full meter are
// ignored, so no charge is lost by them. While charges and free spaces remain, it returns early
// and the selection stays open: with two charges the first choice only updates the text, and the
// second closes the selection and processes both results together.
void BingoV2MainPopup::SelectWildSpace(int32_t row, int32_t col) {
    const auto data = IsHiddenOrClosing() ? std::nullopt : GemModel()->Card().TryGetNumberData(row, col);
    if (!data || data->IsMarked() || !GemModel()->WildMeterReady())
        return;
    const BingoV2GemModel::SpinResult &result = lastSpinResults.emplace_back(GemModel()->ApplyWildMeter(row, col));
    boardUI->MarkSpace(GemModel()->Card(), result.Number, result.Result, false);
    boardUI->UpdateAlmostBingoHighlights(GemModel()->Card());
    selectWildSpaceVibrationDefinition->Vibrate();
    if (GemModel()->WildMeterReady() && !GemModel()->Card().BlackoutCompleted())
        return ShowWildCharges();

    StopDaubAudio();
    // As in Spin, completing the event starts before the animations if this choice left nothing to
    // play.
    if (!GemModel()->HasInteractions())
        GemModel()->TryCompleteEvent();
    boardUI->EnableFreeSpaceSelection(false);
    wildMeter->SetFill(*GemModel());
    wildSpaceSelectionAnimation->Play(hideWildSpaceSelectorAnim->Name());
    ProcessSpinResults(false);
}

// May be called at any time and repeatedly: the handle is cleared as it is handed over, so a
// second call finds nothing to end.
void BingoV2MainPopup::StopDaubAudio() {
    if (freeDaubSfxWrapper)
        Services::Sound()->EndSoundAndTemporaryMusicFade(std::exchange(freeDaubSfxWrapper, nullptr), 1);
}

// --- Completion and rewards ---

void BingoV2MainPopup::CompleteStayingOpen() {
    GemModel()->TryCompleteEvent({this, [this](bool isClosed) {
                                      if (isClosed)
                                          TryShowRewards();
                                      else
                                          ShowErrorMessage();
                                  }});
}

// Returns whether a reward popup was opened. Callers rely on this: after true they must leave the
// popup alone, as the end of the rewards calls Close; after false they have to go on themselves.
bool BingoV2MainPopup::TryShowRewards() {
    IRewardFlowManager &flow = *ServiceRef<IRewardFlowManager>();
    if (!flow.HasRewards({&prizeSource}))
        return false;
    const bool isBlackout = GemModel() && GemModel()->Card().BlackoutCompleted();
    // The chest is a copy, so the gold sprites set below do not change the reward data that the
    // popup holds for later use.
    const auto chest = std::make_shared<RewardSetData>(isBlackout ? *blackoutRewardSetData : *rewardSetData);
    if (isBlackout)
        containerProvider->SetContainerSprites(*chest, RewardContainerProvider::ContainerTier::Gold);
    flow.ShowPopup({&prizeSource}, {.configOverride = std::make_shared<MajorRewardFlowPopupConfig>(),
                                    .rewardSetData = chest,
                                    .onComplete = Action(this, &BingoV2MainPopup::Close)});
    return true;
}

void BingoV2MainPopup::ShowErrorMessage() {
    // Must be set before the message can be answered: its buttons call Close, which then skips
    // completing the event and really closes.
    errorPopupShown = true;
    const auto message = BasicMessagePopupConfig::Trouble("all_error_server");
    message->affirmativeActions = message->closeActions = {Action(this, &BingoV2MainPopup::Close)};
    Services::Popup()->DisplayImmediate(message);
}

// --- Buttons ---

void BingoV2MainPopup::OnInfoButton() const {
    const auto config = std::make_shared<BingoV2InfoPopupConfig>();
    config->Model = GemModel();
    Services::Popup()->DisplayImmediate(config);
}

// A template defined in this source, so calls with new argument types have to be made from here.
// The arguments go to the translation in the order given.
template <typename... Arguments>
void BingoV2MainPopup::ShowTip(const Tip &tip, std::string_view key, const Arguments &...arguments) const {
    tip.text->SetText(Services::Translation()->Translate(key, arguments...));
    // In the guide the tooltip stays until the player goes on.
    tip.tooltip->Show(!isGuiding, !isGuiding, 1.7f);
}

// With a full meter there is nothing to explain, so at least one step remains below: at 9 of 10
// the singular text appears, at 4 of 10 the plural with 6, and at 0 a text of its own.
void BingoV2MainPopup::ShowWildMeterTooltip() {
    if (!GemModel() || GemModel()->WildMeterReady())
        return;
    const int32_t remaining = GemModel()->WildMeterMax() - GemModel()->WildMeter();
    ShowTip(wildMeterTooltip,
            GemModel()->WildMeter() == 0 ? WILD_METER_TOOLTIP_EMPTY
            : remaining == 1             ? WILD_METER_TOOLTIP_PROGRESS_SINGLE
                                         : WILD_METER_TOOLTIP_PROGRESS_PLURAL,
            remaining);
}

void BingoV2MainPopup::ShowScoreTooltip() {
    if (GemModel())
        ShowTip(scoreTooltip, SCORE_TOOLTIP_KEY, GemModel()->RewardPointsPerBingo());
}

void BingoV2MainPopup::ShowBoardTooltip() {
    // Without a model the count is 0, which takes the plural text.
    const int32_t left = GemModel() ? GemModel()->MaxSpinsRemaining() : 0;
    ShowTip(boardTooltip, left == 1 ? BOARD_TOOLTIP_KEY_SINGLE : BOARD_TOOLTIP_KEY_PLURAL, left);
}

void BingoV2MainPopup::ShowSpinMeterTooltip() {
    const BingoV2GemModel *const bingo = GemModel();
    if (!bingo)
        return;
    const PlayerFacingStates state = bingo->CurrentState();
    // After the event has ended, wins are no longer the subject: a player with spins left is told
    // about the last chance, with the same text as on opening the popup.
    if ((state == PlayerFacingStates::CLAIM || state == PlayerFacingStates::END) && bingo->Spins() > 0)
        ShowTip(lastChanceTooltip, LAST_CHANCE_TOOLTIP_KEY);
    else
        ShowTip(spinMeterTooltip, bingo->SpinsPerWin() == 1 ? SPIN_METER_TOOLTIP_KEY_SINGLE : SPIN_METER_TOOLTIP_KEY,
                bingo->SpinsPerWin(), bingo->SpinsPerWinFirstAttempt());
}

// --- The guide ---

void BingoV2MainPopup::ShowFTUESpinButton() {
    spinButtonFtueMessage->SetActive(true);
    tokenCounterShine->SetActive(true);
    spinMeterTooltipButton->SetInteractable(false);
    ftueScrim->ShowScrim({spinButtonFtueObj.Get(), tokenCounterFtueObj.Get()});
}

void BingoV2MainPopup::EndFTUESpinButton() {
    tokenCounterShine->SetActive(false);
    spinButtonStateController->ForceButtonDown();
    spinButtonFtueMessage->SetActive(false);
    spinMeterTooltipButton->SetInteractable(true);
    ftueScrim->HideScrim();
}

// Second step of the guide, after the first spin's animations. ShowFTUEScore and EndFTUE follow
// through the scrim's callbacks.
void BingoV2MainPopup::ShowFTUETokens() {
    // Must be set before the tooltip is shown, since ShowTip reads it to decide whether the
    // tooltip may go away by itself.
    isGuiding = true;
    tokenCounterShine->SetActive(true);
    ftueScrim->ShowScrim(Next(&BingoV2MainPopup::ShowFTUEScore), {tokenCounterFtueObj.Get()});
    ShowSpinMeterTooltip();
}

void BingoV2MainPopup::ShowFTUEScore() {
    tokenCounterShine->SetActive(false);
    // Either tooltip may be open: after the event's end the second replaces the first.
    spinMeterTooltip.tooltip->Hide();
    lastChanceTooltip.tooltip->Hide();
    ftueScrim->ShowScrim(Next(&BingoV2MainPopup::EndFTUE), {scoreMeterFtueObj.Get()});
    ShowScoreTooltip();
}

void BingoV2MainPopup::EndFTUE() {
    // From now on tooltips close by themselves again. The one for the score was opened during the
    // guide, so it has to be hidden by hand.
    isGuiding = false;
    scoreTooltip.tooltip->Hide();
    ftueScrim->HideScrim();
}

void BingoV2MainPopup::Tip::Describe(TypeDescription<Tip> type) { type.Fields<&Tip::tooltip, &Tip::text>(); }
// OnSpinButton and OnInfoButton are listed as methods because, unlike the tooltip handlers, they
// are not subscribed in OnCreated.
void BingoV2MainPopup::Describe(TypeDescription<BingoV2MainPopup> type) {
    using Self = BingoV2MainPopup;
    type.Base<BingoV2Popup>()
        .Fields<&Self::standing, &Self::spinsText, &Self::spinButtonMultiplierTexts, &Self::spinButtonStateController,
                &Self::spinButtonImage, &Self::spinButtonSprite, &Self::noSpinsButtonSprite, &Self::scoreText,
                &Self::boardUI, &Self::scoreUI, &Self::bingoBalls, &Self::bingoBallTweenTargetLayout,
                &Self::bingoBallTweenYOrigin, &Self::bingoBallSkins, &Self::noSpinsLeftAnimation,
                &Self::noSpinsLeftAnimationClip, &Self::ballMask, &Self::celebrationUI, &Self::infoButton,
                &Self::backgroundAnim, &Self::backgroundBallContainer, &Self::maxBackgoundBallYPos,
                &Self::minBackgoundBallYPos, &Self::wildMeter, &Self::wildSpaceSelectionAnimation,
                &Self::showWildSpaceSelectorAnim, &Self::hideWildSpaceSelectorAnim, &Self::wildMeterSelectorCanvas,
                &Self::wildStarTweenObject, &Self::wildSelectorText, &Self::wildStarTrail, &Self::wildStarImpactPfx,
                &Self::wildMeterTooltip, &Self::scoreTooltip, &Self::boardTooltip, &Self::spinMeterTooltip,
                &Self::lastChanceTooltip, &Self::spinMeterTooltipButton, &Self::freeDaubAmbientSfx,
                &Self::wildMeterFillSFX, &Self::ftueScrim, &Self::scoreMeterFtueObj, &Self::spinButtonFtueObj,
                &Self::tokenCounterFtueObj, &Self::spinButtonFtueMessage, &Self::tokenCounterShine,
                &Self::spinHapticsDefinition, &Self::wildStarImpactHapticsDefinition,
                &Self::selectWildSpaceVibrationDefinition, &Self::rewardSetData, &Self::blackoutRewardSetData,
                &Self::containerProvider>()
        .Methods<&Self::OnSpinButton, &Self::OnInfoButton>();
}
DESCRIBED_TYPE(BingoV2MainPopup, "Tarrowby.BingoV2MainPopup")

}
