/*
 * Carries the race popup from opening to closing as a chain of animation callbacks and button
 * presses. SetupUI() fills it from the model, then OnShowComplete() starts either the enter
 * animations with the countdown or the progress animations. When a race is over, the play button
 * leads through EndRace() and the reward flow to the next race, to a rerun of the lost one or to
 * another popup. Between callbacks the popup keeps only a few flags and the claimed reward, and it
 * fetches the model afresh, as it may be gone by then.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2MainPopup.h"

#include "Game/EventKit/Popups/GenericOverlayScreen.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2Track.h"
#include "Game/Map/Pan/PanToMapViewComponent.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Layout/ScrollAlignment.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

using namespace Norvex;

// --- The start animation ---

void VazedUreradV2StartAnimation::Setup() const {
    // Stopped before the parts are scaled to zero, so that a clip still running can't scale them
    // up again.
    startAnimation->Stop();
    for (const Ref<Transform> &part : startAnimationTransforms)
        part->SetLocalScale({0, 0, 1});
}
void VazedUreradV2StartAnimation::Play() const { startAnimation->Play(); }
void VazedUreradV2StartAnimation::OnStartAnimationComplete() const { mainPopup->OnStartAnimationComplete(); }

// --- What the popup shows ---

void VazedUreradV2MainPopup::Initialize() {
    // Blocks input while the popup opens; OnShowComplete() lifts this.
    fullscreenAnimationCanvasGroup->SetBlocksRaycasts(true);
    SetupUI(*EventModel());
    StartTimer();
}

// Runs on opening, and again from PostClaimAnimation() when the next race follows in the same
// popup. It therefore has to undo whatever the last race left behind, not just fill in new values.
void VazedUreradV2MainPopup::SetupUI(VazedUreradV2QuestModel &race) {
    raceEndAnimationComplete = false;
    panner->Setup();
    tryAgainContainer->SetActive(false);
    // Must come before the player manager and the play button are set up, since both depend on
    // inStartAnimationSequence.
    ArmStartAnimation(race);
    EnableOverlayInputBlocker();
    ChooseShowTrigger(race);
    playerManager->Setup(race, false, inStartAnimationSequence);
    playerManager->SetIdlePfxEnabled(false);

    SetupPlayButton(race);
    SetupTrophies(race);
    raceText->SetText(race.RaceText());
    raceText->SetSharedMaterial(sharedAssets->CurrentTierTextOutlineMaterial(race));
    raceBackingImage->SetColor(sharedAssets->CurrentTierColor(race));
    SetupDescription(race);
    goalText->SetText(ToText(race.Goal()));
    backgroundImage->SetColor(race.GetDataFromTaskIndex(backgroundColors, Color::Clear));
    startAnimation->Setup();
    infoScreen->Setup();

    const EventTaskState state = race.TaskState();
    const bool isOver = state == EventTaskState::Won || state == EventTaskState::Lost;
    const bool wasSeenToEnd = !race.ShowFullRaceEndAnimation();
    // A race whose end was seen earlier can be ended by the play button at once. If the end is
    // still to be shown, the flag stays false until OnRaceEndAnimationComplete().
    raceEndAnimationComplete = wasSeenToEnd && isOver;
    if (wasSeenToEnd && state == EventTaskState::Won)
        ShowQuickWin();
    else if (currentTrophyPfx)
        currentTrophyPfx->Play();
    // Must follow everything above that reads ShowFullRaceEndAnimation(), because PopupShown()
    // clears that mark. Called earlier, it would make a race that has just ended look like one
    // already seen.
    race.PopupShown();
    DisableOverlayInputBlocker();
}

// Shows the end of a race on the whole screen if the race has just ended, unless the event skips that.
void VazedUreradV2MainPopup::ChooseShowTrigger(const VazedUreradV2QuestModel &race) {
    // A race won a moment ago gets the full-screen win unless the event's settings skip it. The
    // same race opened a second time has lost its mark and gets the normal trigger.
    const bool hasJustEnded = race.ShowFullRaceEndAnimation();
    const EventTaskState state = race.TaskState();
    if (hasJustEnded && state == EventTaskState::Won && !race.skipFullscreenWinAnim())
        showTriggerHash = showWinFullscreenHash;
    else if (hasJustEnded && state == EventTaskState::Lost && !race.skipFullscreenLoseAnim())
        showTriggerHash = showLossFullscreenHash;
    else
        showTriggerHash = SHOW_TRIGGER;
}

// The first match decides: a prize to claim outranks the end state, and both outrank the
// countdown. At the end, a sprint that is over offers to continue, and one that still runs offers
// another try.
void VazedUreradV2MainPopup::SetupPlayButton(const VazedUreradV2QuestModel &race) const {
    const PlayerFacingStates state = race.CurrentState();
    const std::string_view key = state == PlayerFacingStates::CLAIM ? claimKey
                                 : state == PlayerFacingStates::END ? (race.EventComplete() ? continueKey : tryAgainKey)
                                 : inStartAnimationSequence         ? continueKey
                                                                    : playKey;
    playButtonText->SetText(Services::Translation()->Translate(key));
}

void VazedUreradV2MainPopup::SetupDescription(const VazedUreradV2QuestModel &race) const {
    descriptionText->SetText(DescriptionOf(race));
}

// A result comes before the end of the event, so a player who reopens the popup late still reads
// how the race went. Only the loss texts are given the rank.
std::string VazedUreradV2MainPopup::DescriptionOf(const VazedUreradV2QuestModel &race) {
    ITranslationService &texts = *Services::Translation();
    const bool isFinal = race.IsFinalTask();
    const EventTaskState state = race.TaskState();
    if (state == EventTaskState::Lost)
        return texts.Translate(race.EventComplete() ? descLossEndKey
                               : isFinal            ? descLossFinalKey
                                                    : descLossKey,
                               race.GetPlayerLeaderboardRank(0));
    if (state == EventTaskState::Won)
        return texts.Translate(isFinal ? descWinFinalKey : descWinKey);
    if (race.EventComplete())
        return texts.Translate(descEndKey);
    // Tested before the number of levels left, so a race with a goal of 1 and no points gets the
    // opening text with its goal, not the singular progress text.
    if (race.Score() < 1)
        return texts.Translate(isFinal ? descFinalKey : descKey, race.Goal());
    if (race.LevelsLeft() == 1)
        return texts.Translate(isFinal ? descInProgressFinalSingularKey : descInProgressSingularKey);
    return texts.Translate(isFinal ? descInProgressFinalKey : descInProgressKey, race.LevelsLeft());
}

// --- Trophies ---

void VazedUreradV2MainPopup::SetupTrophies(const VazedUreradV2QuestModel &race) const {
    if (trophyScrollAligner)
        trophyScrollAligner->SetUpPadding();
    if (trophyScrollContainer)
        trophyScrollContainer->StopMovement();
    // Shifts the row by whole trophy widths to bring the current one to the middle. With 5 races,
    // index 1 gives 2 - 1 = 1 width and index 4 gives 2 - 4 = -2. With 4 races, index 2 stays at
    // 0.
    const int32_t fromMiddle = race.NumTasks() / 2 - race.TaskIndex();
    trophyContainer->SetLocalPosition(
        {referenceTrophy->Width() * float(fromMiddle), trophyContainer->LocalPosition().y, 0});

    // Position and scale are set anew for each race, as the popup may be reused after a win. The
    // position is read only after the row has been shifted above.
    Transform &winTrophy = *winTrophyContainer->GetTransform();
    winTrophy.SetPosition(currentTrophyImage->GetTransform()->Position());
    winTrophy.SetLocalScale(Vector3::One);
    winTrophyContainer->SetActive(false);
    winTrophyEndContainer->SetActive(false);
    for (const Ref<Image> &image : {currentTrophyImage, winTrophyImage, winTrophyEndImage})
        image->SetSprite(sharedAssets->CurrentTrophySprite(race));
    // ShowQuickWin() may have hidden this image for the race before. SetupUI() decides later
    // whether to hide it again.
    currentTrophyImage->SetEnabled(true);
    ShowTrophyRow(race);
}

// Fills the images outwards from the current race. With 5 races and index 2, the previous images
// take races 1 and 0 and the upcoming ones 3 and 4; a third image on either side would ask for -1
// or 5 and is hidden.
void VazedUreradV2MainPopup::ShowTrophyRow(const VazedUreradV2QuestModel &race) const {
    const auto show = [&](const Ref<Image> &image, int32_t task) {
        const bool isThere = task >= 0 && task < race.NumTasks();
        image->Host()->SetActive(isThere);
        if (isThere)
            image->SetSprite(sharedAssets->TrophySprite(task));
        return isThere;
    };
    // Stops at the shorter list, since each checkmark is shown or hidden together with the image
    // of the same index.
    for (size_t i = 0; i < std::min(previousTrophyImages.size(), previousTrophyCheckmarks.size()); ++i)
        previousTrophyCheckmarks[i]->SetActive(show(previousTrophyImages[i], race.TaskIndex() - 1 - int32_t(i)));
    for (size_t i = 0; i < upcomingTrophyImages.size(); ++i)
        show(upcomingTrophyImages[i], race.TaskIndex() + 1 + int32_t(i));
}

// Jumps straight to the final picture of a win whose full animation has been seen before.
void VazedUreradV2MainPopup::ShowQuickWin() const {
    HideCurrentTrophy();
    winTrophyEndContainer->SetActive(true);
    playerManager->HidePlayerRankPip();
    if (currentTrophyPfx)
        currentTrophyPfx->Stop();
}

void VazedUreradV2MainPopup::ShowTrophyTooltip(int32_t trophyIndex) const {
    const VazedUreradV2QuestModel *race = EventModel();
    if (!race)
        return;
    // Halts a scroll that is still gliding, so that the trophy doesn't slide away from its
    // tooltip.
    if (trophyScrollContainer)
        trophyScrollContainer->StopMovement();
    const auto &others = trophyIndex < 0 ? previousTrophyImages : upcomingTrophyImages;
    // The sign picks the list and the size picks the place: -2 becomes place 2, which is
    // previousTrophyImages[1]. Place 0 is the current trophy, so a place equal to the list's size
    // is still valid.
    const size_t place = size_t(std::abs(trophyIndex));
    if (place > others.size())
        return Services::GetLogger<VazedUreradV2MainPopup>().Error("There is no trophy {0}", trophyIndex);
    const Ref<Image> &trophy = place == 0 ? currentTrophyImage : others[place - 1];
    // Shows what first place pays in that race, whatever the player's present rank is.
    trophyTooltip
        ->UpdateViewData(race->RankRewards(1, race->TaskIndex() + trophyIndex, true), trophy->GetRectTransform(),
                         RewardHolderView::RewardTextFormat::RewardFormatter, -1)
        .Show(true, GenericTooltip::standardAutoHideTime);
}

// --- Opening and closing ---

void VazedUreradV2MainPopup::OnShowComplete() {
    PopupOfModel::OnShowComplete();
    fullscreenAnimationCanvasGroup->SetBlocksRaycasts(false);
    // The event may have gone while the popup was opening; input is then released so that the
    // popup can still be closed.
    if (!EventModel())
        return DisableOverlayInputBlocker();
    playerManager->SetIdlePfxEnabled(true);
    if (inStartAnimationSequence)
        PlayEnterAnimation();
    else
        playerManager->PlayProgressAnimations();
}

void VazedUreradV2MainPopup::PlayEnterAnimation() {
    // First link of the start sequence: the enter animations end in OnEnterAnimationComplete(),
    // which plays the countdown, whose end comes back through OnStartAnimationComplete() and opens
    // the tooltips.
    playerManager->PlayEnterAnimations(Delegate(this, &VazedUreradV2MainPopup::OnEnterAnimationComplete));
}
void VazedUreradV2MainPopup::OnEnterAnimationComplete() const { startAnimation->Play(); }
void VazedUreradV2MainPopup::OnStartAnimationComplete() const { playerManager->AutoShowTooltips(); }

// From here on the play button may end the race through EndRace().
void VazedUreradV2MainPopup::OnRaceEndAnimationComplete() {
    DisableOverlayInputBlocker();
    playerManager->BlockInput(false);
    raceEndAnimationComplete = true;
}

void VazedUreradV2MainPopup::PlayWinFullscreenAnimation() const { fullscreenAnimationController->SetTrigger(winHash); }
void VazedUreradV2MainPopup::PlayLossFullscreenAnimation() const {
    fullscreenAnimationController->SetTrigger(lossHash);
}
// The full-screen animation has an animator of its own, so its end must be passed on to the
// popup's animator.
void VazedUreradV2MainPopup::OnFullscreenAnimationComplete() const {
    GetComponent<Animator>()->SetTrigger(fullscreenAnimationCompleteHash);
}

void VazedUreradV2MainPopup::Minimize() {
    playerManager->SetIdlePfxEnabled(false);
    GetComponent<Animator>()->SetTrigger(minimizeHash);
}
void VazedUreradV2MainPopup::OnMinimizeComplete() {
    // The popup stays alive during the pan and closes when the pan reports its end. Without a
    // model there is nowhere to pan to, so it closes at once.
    if (VazedUreradV2QuestModel *race = EventModel())
        mapPan = panner->Play(*race, Delegate(this, &VazedUreradV2MainPopup::OnMapPanAnimationComplete));
    else
        Close();
}

void VazedUreradV2MainPopup::Close() {
    // The map shows a won race only while its end animation is due, and PopupShown() has cleared
    // that mark, so the map must ask again.
    if (const VazedUreradV2QuestModel *race = EventModel(); race && race->TaskState() == EventTaskState::Won)
        race->RefreshMapMarker();
    playerManager->SetIdlePfxEnabled(false);
    PopupOfModel::Close();
}

void VazedUreradV2MainPopup::OnHideComplete() {
    panner->Cleanup();
    PopupOfModel::OnHideComplete();
}

// --- Buttons ---

void VazedUreradV2MainPopup::OnPlayButton() {
    const VazedUreradV2QuestModel *race = EventModel();
    if (!race)
        return Close();
    // Checked before the end of the event, so that a finished race is still settled and paid when
    // the sprint is over.
    if (raceEndAnimationComplete || race->CurrentState() == PlayerFacingStates::CLAIM)
        return EndRace();
    if (race->EventComplete())
        return ShowEndPopup();
    Close();
    playLevelPopupComponent->GameControllerPlayLevel();
}

// Unlike the play button, this never calls EndRace(), so leaving this way doesn't settle a
// finished race.
void VazedUreradV2MainPopup::OnXButton() {
    if (const VazedUreradV2QuestModel *race = EventModel(); race && race->EventComplete())
        ShowEndPopup();
    else
        Close();
}

void VazedUreradV2MainPopup::OnInfoButton() { infoScreen->Show(); }

void VazedUreradV2MainPopup::OnAndroidBackButton() {
    // Another popup on top handles the button itself.
    if (Services::Popup()->CurrentPopup() != this)
        return;
    const VazedUreradV2QuestModel *race = EventModel();
    if (infoScreen->Showing()) {
        // An info screen that may not be closed yet swallows the press, and no event is sent.
        if (!infoScreen->CanCloseOnClick)
            return;
        infoScreen->Hide();
    } else if (race && race->EventComplete()) {
        ShowEndPopup();
    } else if (!inStartAnimationSequence) {
        // The base class takes over completely here, so the dispatch at the bottom is skipped. The
        // branches that act on the press themselves do reach it.
        return PopupOfModel::OnAndroidBackButton();
    } else {
        Close();
    }
    DispatchAndroidBackButtonEvent();
}

// --- After a race ---

template <typename TConfig>
std::shared_ptr<TConfig> VazedUreradV2MainPopup::PopupOfThisEvent() const {
    // Gives the follow-up popup the same event ID, so that it finds the same model.
    auto config = std::make_shared<TConfig>();
    config->ID = EventId();
    return config;
}

void VazedUreradV2MainPopup::ShowEndPopup() {
    // Queued before Close(), so that the end popup is already waiting when this one goes away.
    Services::Popup()->SetNextPopup(PopupOfThisEvent<VazedUreradV2EndPopupConfig>());
    DisableOverlayInputBlocker();
    Close();
}

void VazedUreradV2MainPopup::EndRace() {
    VazedUreradV2QuestModel *race = EventModel();
    // Must be cleared here, since PlayTryAgainSequence() doesn't run SetupUI(). If it stayed true,
    // the play button would end the repeated race instead of starting a level.
    raceEndAnimationComplete = false;
    EnableOverlayInputBlocker();
    // Rank and result are read before CompleteTask(), after which the model may already stand at
    // the next race with a score of 0.
    const int32_t rank = race->GetPlayerLeaderboardRank(0);
    const bool isWon = race->TaskState() == EventTaskState::Won;
    // Kept in a member because ShowRewards() hands the flow only a raw pointer to it.
    claimed = race->CompleteTask();
    if (isWon)
        return ShowRewards(firstRewardSetData, 1, &VazedUreradV2MainPopup::PostClaimAnimation);
    tryAgainBannerText->SetText(Services::Translation()->Translate(claimed ? tryAgainExclamationKey : goodLuckKey));
    // Rank 2 and rank 3 have looks of their own; rank 5, for example, takes the fourth-plus look
    // but still shows a 5 in the subtitle.
    ShowRewards(rank == 2   ? secondRewardSetData
                : rank == 3 ? thirdRewardSetData
                            : fourthPlusRewardSetData,
                rank, &VazedUreradV2MainPopup::PlayTryAgainSequence);
}

void VazedUreradV2MainPopup::ShowRewards(const RewardLook &look, int32_t rank, void (VazedUreradV2MainPopup::*next)()) {
    const ServiceRef<IRewardFlowManager> flow;
    // With nothing to pay or no flow to show it, the next step runs directly, so the sequence
    // doesn't stall.
    if (!claimed || !flow)
        return (this->*next)();
    // Works on a copy, since the rank and the container sprites are written into it and the
    // configured look must stay unchanged. A look that isn't set is replaced by a default one.
    const auto data = look ? std::make_shared<RewardSetData>(*look) : std::make_shared<RewardSetData>();
    data->RewardsScreenSubtitleArgs = {rank};
    if (rewardContainerProvider)
        rewardContainerProvider->SetContainerSpritesOrdinal(*data, rank);
    flow->ShowPopup({claimed.get()}, {.rewardSetData = data, .onComplete = Delegate(this, next)});
}

void VazedUreradV2MainPopup::PostClaimAnimation() {
    VazedUreradV2QuestModel *race = EventModel();
    if (!race)
        return Close();
    // The end of the whole series is tested first, so that finishing the last race gets its own
    // popup even if the event counts as complete too.
    if (race->TaskSequenceCompleted()) {
        const auto config = PopupOfThisEvent<VazedUreradV2AllRacesCompletePopupConfig>();
        config->useOverlay = true;
        Services::Popup()->SetNextPopup(config);
    } else if (race->EventComplete()) {
        Services::Popup()->SetNextPopup(PopupOfThisEvent<VazedUreradV2EndPopupConfig>());
    } else if (race->PrerequisiteCompleted()) {
        // The next race is already open, so the popup is refilled in place. The enter animation is
        // started by hand, because OnShowComplete() won't run again.
        SetupUI(*race);
        return PlayEnterAnimation();
    } else {
        Services::Popup()->SetNextPopup(PopupOfThisEvent<VazedUreradV2StartPopupConfig>());
    }
    Close();
}

// Shows a lost race that has begun again, with other rivals.
void VazedUreradV2MainPopup::PlayTryAgainSequence() {
    VazedUreradV2QuestModel *race = EventModel();
    if (!race)
        return Close();
    if (race->EventComplete())
        return ShowEndPopup();
    // The players stay hidden behind the banner until OnTryAgainAnimationComplete(). Input has
    // been blocked since EndRace() and is released there as well.
    playerManager->Hide();
    playerManager->Setup(*race, true, true);
    // Opening the race again has made its start animation due once more; it is consumed here, as
    // SetupUI() isn't run for a repeat.
    ArmStartAnimation(*race);
    race->PopupShown();
    tryAgainContainer->SetActive(true);
    SetupDescription(*race);
}

void VazedUreradV2MainPopup::OnTryAgainAnimationComplete() {
    playerManager->Show();
    tryAgainContainer->SetActive(false);
    DisableOverlayInputBlocker();
    PlayEnterAnimation();
    // Until now the button has kept the label of the lost race.
    if (const VazedUreradV2QuestModel *race = EventModel())
        SetupPlayButton(*race);
}

void VazedUreradV2StartAnimation::Describe(TypeDescription<VazedUreradV2StartAnimation> type) {
    using Self = VazedUreradV2StartAnimation;
    type.Base<Component>()
        .Fields<&Self::mainPopup, &Self::startAnimation, &Self::startAnimationTransforms>()
        .Methods<&Self::OnStartAnimationComplete>();
}
void VazedUreradV2MainPopup::Describe(TypeDescription<VazedUreradV2MainPopup> type) {
    using Self = VazedUreradV2MainPopup;
    // Registers the configured references and the methods that buttons and clips call. State that
    // exists only at run time, such as claimed and mapPan, is left out.
    type.Base<PopupOfModel>()
        .Fields<&Self::playLevelPopupComponent, &Self::sharedAssets, &Self::descriptionText, &Self::goalText,
                &Self::playButtonText, &Self::raceText, &Self::tryAgainBannerText, &Self::playerManager,
                &Self::startAnimation, &Self::infoScreen, &Self::overlayCanvas, &Self::panner,
                &Self::fullscreenAnimationController, &Self::fullscreenAnimationCanvasGroup, &Self::tryAgainContainer,
                &Self::previousTrophyImages, &Self::upcomingTrophyImages, &Self::previousTrophyCheckmarks,
                &Self::currentTrophyImage, &Self::currentTrophyPfx, &Self::trophyContainer, &Self::referenceTrophy,
                &Self::winTrophyContainer, &Self::winTrophyEndContainer, &Self::winTrophyImage,
                &Self::winTrophyEndImage, &Self::trophyTooltip, &Self::trophyScrollContainer,
                &Self::trophyScrollAligner, &Self::raceBackingImage, &Self::backgroundImage, &Self::backgroundColors,
                &Self::firstRewardSetData, &Self::secondRewardSetData, &Self::thirdRewardSetData,
                &Self::fourthPlusRewardSetData, &Self::rewardContainerProvider>()
        .Methods<&Self::OnPlayButton, &Self::OnXButton, &Self::OnInfoButton, &Self::ShowTrophyTooltip, &Self::Minimize,
                 &Self::OnMinimizeComplete, &Self::OnRaceEndAnimationComplete, &Self::PlayWinFullscreenAnimation,
                 &Self::PlayLossFullscreenAnimation, &Self::OnFullscreenAnimationComplete,
                 &Self::OnTryAgainAnimationComplete>();
}
DESCRIBED_TYPE(VazedUreradV2StartAnimation, "Tarrowby.VazedUreradV2StartAnimation")
DESCRIBED_TYPE(VazedUreradV2MainPopup, "Tarrowby.VazedUreradV2MainPopup")

}
