/*
 * Runs the popup before a level from opening to closing. Setup resets the state of the last
 * showing, and Display fills the boosters, pets, badges and main panel and then blocks the
 * buttons. OnShowComplete starts the popup's sequence, whose end frees the buttons again. The
 * video button takes a place among the boosters, so its state is settled before the rows are
 * filled. Affirmative leads to the level, Close undoes what Display registered, and OnHideComplete
 * resets the booster buttons and the pet selector.
 */
#include "Game/Cards/PreLevelPopup.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelIcons.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/Pets/IPetSuggester.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/Store/IOfferViews.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"
#include "Game/UI/UIService.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/GSEvent.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static constexpr std::string_view PLAY_KEY = "play";
static constexpr std::string_view TRY_AGAIN_KEY = "try_again";
static constexpr std::string_view SHOW_WITH_ANIMATIONS = "ShowWithAnimations";
static constexpr float pgbButtonShowAnimationStaggerTime = 0.03f;

// The positions of the popup's parts with one row of boosters, and with two.
static constexpr struct BoosterRowsLayout {
    // Used for the lower and the upper offset alike, so the part moves by 48 with two rows and
    // keeps its height.
    float mainTemplateOffset;
    // Used for the lower offset only, so the backing grows downwards. From 235.95 to 127.485 it
    // gains 108.465, the same distance by which the pets' selector moves down, from -255.85 to
    // -364.315.
    float backgroundBottom;
    float petsSelectorPosY;
    float stampCardPosY;
} oneBoosterRow{0, 235.95f, -255.85f, -450}, twoBoosterRows{48, 127.485f, -364.315f, -542};

static const PreLevelPopupConfig &PreLevelSettings() { return *Services::Config()->Get<PreLevelPopupConfig>(); }
static ILevelProgressionManager &PreLevelProgression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

// --- Opening ---

void PreLevelPopup::OnCreated() {
    BasePopup::OnCreated();
    // Not added to the handlers that Close removes, so this request is also heard while the popup
    // is closed.
    Services::Event()->AddEventHandler<RequestAirShipFlow>(this, &PreLevelPopup::OnRequestAirShipFlow);
}

// Leaves out the video's button, whose clicks the advert service reports.
void PreLevelPopup::AttachOnClickListenerToAllButtons() {
    // The argument includes inactive buttons, so one that is shown later is tracked too.
    for (Button *button : GetComponentsInChildren<Button>(true)) {
        if (button != adButton.button.Get())
            TrackClicksOf(*button);
    }
}

bool PreLevelPopup::Setup() {
    // If buttonClicked stayed true from the last showing, Affirmative would return without doing
    // anything.
    rewardedVideoWatched = buttonClicked = false;
    // Loading begins here, so that the advert has time to arrive before Affirmative asks for it.
    if (const ServiceRef<IVideoAdService> adverts; adverts)
        adverts->LoadInterstitial();
    Services::Client()->FireGameEvent(gs::GSEvent::PLAY_SCREEN);
    Config().useSnapshotBackground = false;
    showTriggerHash = PreLevelSettings().PlayShowAnimation ? SHOW_WITH_ANIMATIONS : SHOW_TRIGGER;
    return true;
}

void PreLevelPopup::Display() {
    // Unblocks the buttons, which a forced close leaves blocked.
    ToggleSequenceSafetyButtons(true);
    // Drops the suggestions of an earlier showing before OnShowComplete asks for one.
    ServiceRef<ISuggestedBoosterManager>()->ClearSuggestedBoosters();
    InitializePreGameBoosters();
    InitializePetSelectionsComponent();
    for (const Ref<ModelBindableObjectManager> &slot : {badgeManager, stampCardManager}) {
        if (slot)
            slot->RefreshObjectLayout();
    }
    // Has to come after the parts are filled. Blocking records the buttons that take input at this
    // moment, and setting up the video button changes whether it does.
    ToggleSequenceSafetyButtons(false);
    // These handlers last for one showing: Close removes them, and the next Display adds them
    // again.
    handlers.Add<Norvex::PurchaseSuccessEvent>(this, &PreLevelPopup::RefreshBoosterButtons);
    handlers.Add<LateVideoRewardEvent>(this, &PreLevelPopup::OnLateVideoReward);
    handlers.Add<Norvex::StartBlockadeEvent>(this, &PreLevelPopup::OnStartBlockade);
    handlers.Add<Norvex::StopBlockadeEvent>(this, &PreLevelPopup::OnStopBlockade);
    SetupMainPanel();
    BasePopup::Display();
}

void PreLevelPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    // The name goes to the buttons of both rows, and an empty one means that there is no
    // suggestion.
    if (const std::string name = ServiceRef<ISuggestedBoosterManager>()->GetSuggestedBooster("pgb", {});
        !name.empty()) {
        for (const Ref<PreGameBoosterButton> &button : PreGameBoosterButtons())
            button->TryToSuggest(name);
    }
    DoPreLevelPopupTimespanAnalytics();
    // Loads the level's screen while the player reads the popup, so that the level starts faster.
    ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(CanvasViewType::LEVEL_CANVAS);
    // The buttons blocked by Display stay blocked until the sequence reports its end. Without a
    // sequencer that step follows right away; otherwise the popup would take no taps.
    if (popupSequencer)
        popupSequencer->Execute(Delegate(this, &PreLevelPopup::OnPopupSequenceComplete));
    else
        OnPopupSequenceComplete();
}

void PreLevelPopup::OnPopupSequenceComplete() {
    ToggleSequenceSafetyButtons(true);
    // The popup may have been closed while the sequence ran. The buttons are freed even then, but
    // the event is left out.
    if (IsOpen())
        BasePopup::DispatchPopupDisplayedEvent();
}

// Frees just the buttons that it blocked itself. One that was already off, such as the button of a
// watched video, isn't recorded and stays off. The list is emptied while freeing, so a second call
// with true does nothing.
void PreLevelPopup::ToggleSequenceSafetyButtons(bool interactable) {
    if (interactable) {
        for (const Ref<Button> &button : std::exchange(blockedButtons, {})) {
            // A button may have been destroyed since it was blocked.
            if (button)
                button->SetInteractable(true);
        }
        return;
    }
    for (Button *button : GetComponentsInChildren<Button>(true)) {
        if (button->Interactable())
            blockedButtons.emplace_back(button)->SetInteractable(false);
    }
}

// Ends one measured span and begins the next. The name of the first depends on whether side
// content is active, and that of the second is fixed.
void PreLevelPopup::DoPreLevelPopupTimespanAnalytics() {
    const auto dispatchLoadingEvent = [](std::string name, bool isEnd) {
        LoadingEvent event;
        event.LoadingEventName = std::move(name);
        event.IsEnd = isEnd;
        Services::Event()->Dispatch(event);
    };
    const bool isSideContent = PreLevelProgression().IsSideContentActive();
    dispatchLoadingEvent(isSideContent ? "SideContentLoaded_PreLevelPopup" : "MapSceneLoaded_PreLevelPopup", true);
    dispatchLoadingEvent("PreLevelPopup_RoundStart", false);
}

// Without an active quest of this type it is the popup's own name. A timed quest with free cakes
// gives "PreLevelPopup_Variant_Timed_Cakedrop", an evergreen one without them
// "PreLevelPopup_Variant_Evergreen".
std::string PreLevelPopup::GetPopupCd(std::string_view) const {
    const ServiceRef<Norvex::IQuestModelManager> quests;
    const auto *portal = quests ? quests->GetFirstActiveQuest<ISuperRainbowCakeQuestModel>() : nullptr;
    if (!portal)
        return Name();
    return Format("PreLevelPopup_Variant_{0}{1}", portal->IsEvergreen() ? "Evergreen" : "Timed",
                  portal->FreeCakeEnabled() ? "_Cakedrop" : "");
}

// --- Boosters ---

PreLevelPopup::Buttons PreLevelPopup::PreGameBoosterButtons() const {
    // Row 1 comes before row 2, and ShowPGBButtonsCR animates the buttons in this order.
    Buttons all = preGameBoosterButtonsRow1;
    all.insert(all.end(), preGameBoosterButtonsRow2.begin(), preGameBoosterButtonsRow2.end());
    return all;
}

// Here canPlay means that the video button is visible and takes one of four places. With it, 3
// boosters fit in one row, 4 are split into 2 and 2, and 5 into 2 and 3. Without it, 4 fit in one
// row, 5 are split into 3 and 2, and 6 into 3 and 3.
size_t PreLevelPopup::GetFirstRowCapacity(size_t boosters, bool canPlay) {
    if (canPlay)
        return boosters == 4 || boosters == 5 ? 2 : 3;
    return boosters == 5 || boosters == 6 ? 3 : 4;
}

void PreLevelPopup::InitializePreGameBoosters() {
    // Boosters are chosen anew for each level. This also drops one that is no longer offered.
    ServiceRef<User>()->GetComponent<SelectedBoosters>()->Reset();
    const size_t boosters = PreLevelSettings().PreGameBoosterNames.size();
    // InitializeAdButton sets up the video button and also tells whether it takes a place, so it
    // must run before the rows are filled.
    const size_t capacity = GetFirstRowCapacity(boosters, InitializeAdButton());
    // Shared by both calls, so row 2 goes on where row 1 stopped. With 5 boosters and no video,
    // row 1 takes the names 0 to 2 and row 2 takes 3 and 4.
    size_t nextName = 0;
    SetupPregameBoosterButtons(preGameBoosterButtonsRow1, capacity, nextName);
    SetupPregameBoosterButtons(preGameBoosterButtonsRow2, preGameBoosterButtonsRow2.size(), nextName);
    // A second row is needed if the first can't hold all names: 3 places for 5 boosters need one,
    // 4 for 4 don't.
    LayOutRows(capacity < boosters);
    // Comes last, since it reads which buttons the steps above have switched on.
    AskForBoosters();
}

// Invites the player to choose boosters, or says that there are none, as in the first levels. The popup itself may not
// be active yet, so only the buttons' own state counts.
void PreLevelPopup::AskForBoosters() const {
    const auto isOffered = [](const Ref<PreGameBoosterButton> &button) {
        return button->Host()->IsActiveSelf() && !button->IsBoosterLocked();
    };
    // A visible video button is enough for the invitation, even if the boosters are all locked.
    const bool hasAny =
        adButton.button->Host()->IsActiveSelf() || std::ranges::any_of(PreGameBoosterButtons(), isOffered);
    if (boostersHint)
        boostersHint->SetText(
            Services::Translation()->Translate(hasAny ? "pre_level_boosters" : "pre_level_no_boosters"));
}

// Takes the next names until the capacity or the names run out. The remaining buttons are
// disabled, so none keeps a booster from an earlier showing.
void PreLevelPopup::SetupPregameBoosterButtons(const Buttons &row, size_t capacity, size_t &nextName) {
    const PreLevelPopupConfig &settings = PreLevelSettings();
    for (size_t i = 0; i < row.size(); ++i) {
        if (i < capacity && nextName < settings.PreGameBoosterNames.size())
            row[i]->Setup(settings.PreGameBoosterNames[nextName++], *pregameBoosterSpriteDictionary,
                          settings.MaxBoosterUsesPerAttempt, settings.PlayShowAnimation);
        else
            row[i]->Disable();
    }
}

void PreLevelPopup::LayOutRows(bool usesTwo) {
    const BoosterRowsLayout &layout = usesTwo ? twoBoosterRows : oneBoosterRow;
    const auto setHeight = [](const Ref<RectTransform> &part, float y) {
        // Changes the height alone and keeps x and z. Parts that aren't set are skipped.
        if (part)
            part->SetLocalPosition({part->LocalPosition().x, y, part->LocalPosition().z});
    };
    if (row2)
        row2->SetActive(usesTwo);
    if (mainTemplateTransform) {
        mainTemplateTransform->SetOffsetMin({mainTemplateTransform->OffsetMin().x, layout.mainTemplateOffset});
        mainTemplateTransform->SetOffsetMax({mainTemplateTransform->OffsetMax().x, layout.mainTemplateOffset});
    }
    if (popupBacking)
        popupBacking->SetOffsetMin({popupBacking->OffsetMin().x, layout.backgroundBottom});
    setHeight(petsSelectorTransform, layout.petsSelectorPosY);
    setHeight(stampCardRecTransform, layout.stampCardPosY);
}

// Buttons that aren't visible cost no waiting time. With the video and 4 boosters, the last
// animation starts after 4 waits of 0.03, which is 0.12 seconds.
Routine PreLevelPopup::ShowPGBButtonsCR() {
    if (adButton.button->IsActiveAndEnabled()) {
        adButton.animator->SetTrigger(SHOW_TRIGGER);
        co_await WaitForSeconds(pgbButtonShowAnimationStaggerTime);
    }
    // A local copy, which stays alive across the waits of the coroutine.
    const Buttons buttons = PreGameBoosterButtons();
    for (const Ref<PreGameBoosterButton> &button : buttons) {
        if (!button->IsActive())
            continue;
        button->PlayShowAnimation();
        co_await WaitForSeconds(pgbButtonShowAnimationStaggerTime);
    }
}

// Refreshes the boosters after a store has hidden the popup: something may have been bought there, also for coins.
void PreLevelPopup::ShowView() {
    // Has to be read before the base class shows the popup, as afterwards the answer would be
    // lost. The refresh must come after that call, because RefreshBoosterButtons does nothing
    // while the popup is hidden.
    const bool wasHidden = !IsShowing();
    BasePopup::ShowView();
    if (wasHidden)
        RefreshBoosterButtons();
}

// A purchase may be reported while the popup is hidden. It is passed over here, and ShowView
// refreshes the buttons later.
void PreLevelPopup::RefreshBoosterButtons() {
    if (!IsShowing())
        return;
    for (const Ref<PreGameBoosterButton> &button : PreGameBoosterButtons()) {
        if (button->IsActive())
            button->Refresh();
    }
}

// --- Video advert ---

static std::string_view PlacementBeforeLevel() {
    const bool isWalk = PreLevelProgression().Type() == WorldType::BISCANE_WALK;
    return isWalk ? WendalVideoAdsPlacements::PIE : WendalVideoAdsPlacements::EAB;
}

// The advert service, with this popup's placement. That is chosen anew each time, since other screens choose their own,
// and every advert clears it.
static IVideoAdService &AdvertsBeforeLevel(bool refreshProperties) {
    const ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(PlacementBeforeLevel(), refreshProperties);
    return *adverts;
}

// Returns whether the button takes a place in the first row, not whether a video can be played: it
// is also true for a watched one.
bool PreLevelPopup::InitializeAdButton() {
    if (const ServiceRef<IVideoAdService> adverts; !adverts) {
        SetInitialAdButtonState(false);
        return false;
    }
    // The placement is chosen first, so that the questions about playing and about rewards are
    // answered for this popup.
    IVideoAdService &adverts = AdvertsBeforeLevel(true);
    const bool canPlay = adverts.CanPlay();
    const IPlacementHandler *handler = adverts.GetHandler();
    // A reward that is earned but not used yet keeps the button visible with its check mark, even
    // if no further video can be played. This covers a popup that is opened again after the video.
    const bool isWatched = handler && !handler->EarnedRewards().empty();
    SetInitialAdButtonState(canPlay || isWatched);
    // Must follow SetInitialAdButtonState, which removes the check mark and makes the button take
    // taps. The button is reported as shown only if its video can still be played.
    if (isWatched)
        SetFinalAdButtonState();
    else if (canPlay)
        adverts.DispatchAdButtonShowed();
    // With show animations the button starts hidden, and ShowPGBButtonsCR brings it in with the
    // show trigger.
    if ((canPlay || isWatched) && PreLevelSettings().PlayShowAnimation)
        adButton.animator->SetTrigger(HIDE_TRIGGER);
    return canPlay || isWatched;
}

// With false it hides and disables the button and leaves its pictures alone. With true it also
// undoes SetFinalAdButtonState, by hiding the check mark and setting the first background again.
void PreLevelPopup::SetInitialAdButtonState(bool canPlay) {
    adButton.button->Host()->SetActive(canPlay);
    adButton.button->SetInteractable(canPlay);
    if (!canPlay)
        return;
    SetAdButtonRewardIcon();
    adButton.checkMark->Host()->SetActive(false);
    adButton.backgroundImage->SetSprite(adButton.initialAdBg.Get());
}

void PreLevelPopup::SetFinalAdButtonState() {
    adButton.checkMark->Host()->SetActive(true);
    adButton.checkMark->Play();
    adButton.backgroundImage->SetSprite(adButton.finalAdBg.Get());
    adButton.button->SetInteractable(false);
}

// Uses the first reward whose key has a picture. Entries that are not dictionaries or have no text
// as key are skipped, and if none fits, the icon stays as it is.
void PreLevelPopup::SetAdButtonRewardIcon() {
    const IPlacementHandler *handler = ServiceRef<IVideoAdService>()->GetHandler();
    const Dictionary data = handler ? handler->PropertiesData() : nullptr;
    for (const Value &reward : Lenient<List>(data, "rewards").value_or(List())) {
        const Value *key = reward.IsDictionary() ? reward.AsDictionary().Find("key") : nullptr;
        const auto *pictures =
            key && key->IsText() ? boosterSpriteDictionary->TryGetValue(Convert<std::string>(*key)) : nullptr;
        if (pictures)
            return adButton.foregroundImage->SetSprite(pictures->Sprite());
    }
}

void PreLevelPopup::OnVideoAdButtonClick() {
    // Blocked before the video starts, so a second tap can't ask for another one. AfterVideo
    // decides whether the button takes taps again.
    adButton.button->SetInteractable(false);
    AdvertsBeforeLevel(false).Play(Delegate(this, &PreLevelPopup::AfterVideo));
}

// Only updates the button: the booster is given when the level starts.
void PreLevelPopup::AfterVideo(bool success) try {
    // After a failure the button is offered again if a video can still be played, and hidden
    // otherwise.
    if (!success)
        return SetInitialAdButtonState(AdvertsBeforeLevel(false).CanPlay());
    // Affirmative reads this and then leaves out the interstitial.
    rewardedVideoWatched = true;
    SetFinalAdButtonState();
} catch (...) {
    // Exceptions are logged here and go no further, so the advert service that calls back doesn't
    // see them.
    Norvex::CaughtExceptionLogger::Error<PreLevelPopup>();
}

void PreLevelPopup::OnLateVideoReward(LateVideoRewardEvent &event) {
    // Rewards for other placements are ignored. The expected one depends on the world that is
    // active now.
    if (event.Placement != PlacementBeforeLevel())
        return;
    // A video that seemed to have failed may have hidden the button, so it is brought back before
    // AfterVideo marks it as watched.
    SetInitialAdButtonState(true);
    AfterVideo(true);
}

// --- Pets, main panel, input ---

void PreLevelPopup::InitializePetSelectionsComponent() {
    // Without a suggester the player has no choice: the selector is hidden and the play button
    // takes the position for that case.
    const auto suggester = GetComponent<IPetSuggester>();
    const bool playerChooses = suggester && suggester->Suggest(petSelector.Get());
    // The selector is known by an interface, so the cast leads to the component that owns the
    // scene object. It throws if the selector is not a component.
    if (petSelector)
        dynamic_cast<Component &>(*petSelector).Host()->SetActive(playerChooses);
    if (playButtonTransform)
        playButtonTransform->SetAnchoredPosition(
            {playerChooses ? petSelectionEnabledPlayButtonXPosition : petSelectionDisabledPlayButtonXPosition,
             playButtonTransform->AnchoredPosition().y});
}

void PreLevelPopup::SetupMainPanel() {
    const int32_t world = PreLevelProgression().Type();
    const int32_t difficulty = ServiceRef<ILevelDataPayload>()->DifficultyIndicator();
    // Difficulty is shown from 1 on, and only in these three worlds. The special frame is for 1
    // and 2: a level of 3 shows its difficulty with the standard frame, and one of 0 shows none.
    const bool showsDifficulty = difficulty >= 1 && (world == WorldType::DEFAULT || world == WorldType::RAINBOW_RUN ||
                                                     world == WorldType::FLEXIBLE_SIDE_CONTENT);
    const bool hasHardFrame = showsDifficulty && difficulty <= 2;
    playButtonFrameImage->SetSprite(
        (hasHardFrame ? hardExtremeButtonFrameSprite : standardPlayButtonFrameSprite).Get());
    // Null takes away the material that an earlier hard level may have left on the frame.
    playButtonFrameImage->SetSharedMaterial(hasHardFrame ? playButtonFrameMat.Get() : nullptr);

    rainbowImage->SetActive(world == WorldType::RAINBOW_RUN);
    difficultyObj->SetActive(showsDifficulty);
    difficultyIcon->Host()->SetActive(showsDifficulty);
    difficultyIcon->Bind();
    difficultyLevelLabel->SetText(difficultyIcon->LevelDifficultyText());
    if (breakerUpdateIcon)
        breakerUpdateIcon->Bind();

    // An earlier attempt changes both the caption of the main button and the place for which
    // offers are requested.
    const bool isRetry = PreLevelProgression().LevelAttempted();
    mainButtonLabel->SetText(Services::Translation()->Translate(isRetry ? TRY_AGAIN_KEY : PLAY_KEY));
    if (offerContainerComponent)
        offerContainerComponent->Initialize(
            isRetry ? OfferConstants::Locations::TRY_AGAIN : OfferConstants::Locations::PRE_LEVEL, {});
}

void PreLevelPopup::OnStartBlockade(Norvex::StartBlockadeEvent &event) {
    // Compares the whole mask, so a blockade that combines this type with another has no effect
    // here.
    if (event.Mask == int(GameSpecificBlockadeType::StoreProductInput))
        SetTakesInput(false);
}

void PreLevelPopup::OnStopBlockade(Norvex::StopBlockadeEvent &event) {
    if (event.Mask == int(GameSpecificBlockadeType::StoreProductInput))
        SetTakesInput(true);
}

// Without input, the key for going back has no effect either, since it taps the popup's cross.
void PreLevelPopup::SetTakesInput(bool takes) {
    // Acts on the whole group and doesn't touch the buttons' own state, so it doesn't mix with the
    // list that ToggleSequenceSafetyButtons keeps.
    GetComponent<CanvasGroup>()->SetInteractable(takes);
    GetComponent<CanvasGroup>()->SetBlocksRaycasts(takes);
}

// --- Closing ---

void PreLevelPopup::Affirmative() {
    // The flag is set only if the popup is open and not hiding, since the checks stop at the first
    // that is true. A tap that comes too early therefore doesn't use it up, while a second valid
    // tap returns here.
    if (!IsOpen() || Hiding() || std::exchange(buttonClicked, true))
        return;
    // A player who has watched the rewarded video gets no interstitial in this showing.
    if (!rewardedVideoWatched)
        Services::Event()->Dispatch<PlayPreLevelInterstitial>();
    // The screen stays dimmed for the banner that follows.
    if (!Services::Config()->Get<SmallFeatureConfig>()->disablePreLevelGoodLuckBanner) {
        const ServiceRef<Norvex::CanvasOverlay> overlay;
        // Adds to the count instead of setting it, so what others have already added is kept.
        overlay->SetHideAttemptsCountdown(overlay->HideAttemptsCountdown() + 1);
    }
    BasePopup::Affirmative();
    // If the base class has begun to hide the popup, the cleanup is done right here and doesn't
    // wait for the hiding to end.
    if (Hiding())
        OnHideComplete();
}

void PreLevelPopup::Close() {
    // Keeps a second call from sending the cancel event again while the popup is hiding.
    if (!IsOpen() || Hiding())
        return;
    const auto events = Services::Event();
    events->Dispatch<CancelRequestPreLevelPopup>();
    // The flag is cleared as it is read, so one request sets off one return to the map.
    if (std::exchange(backToMap, false))
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::BACK_TO_MAP);
    // Ends the handlers that Display added. Without this, the next Display would add them a second
    // time.
    handlers.Remove();
    if (offerContainerComponent)
        offerContainerComponent->Cleanup();
    // The counterpart of RefreshObjectLayout in Display. Either slot may be unset.
    for (const Ref<ModelBindableObjectManager> &slot : {badgeManager, stampCardManager}) {
        if (slot)
            slot->HideObjectLayout();
    }
    BasePopup::Close();
}

// Goes through both rows, including buttons that were disabled for this showing. The selector is
// optional, as in InitializePetSelectionsComponent.
void PreLevelPopup::OnHideComplete() {
    for (const Ref<PreGameBoosterButton> &button : PreGameBoosterButtons()) {
        button->ResetUiState();
        button->Cleanup();
    }
    if (petSelector)
        petSelector->Reset();
    BasePopup::OnHideComplete();
}

void PreLevelPopup::AdButton::Describe(TypeDescription<AdButton> type) {
    type.Fields<&AdButton::button, &AdButton::animator, &AdButton::checkMark, &AdButton::backgroundImage,
                &AdButton::foregroundImage, &AdButton::initialAdBg, &AdButton::finalAdBg>();
}
// What changes while the popup runs, such as blockedButtons and buttonClicked, is not described
// here. The two methods are listed so that they can be found through the type's description.
void PreLevelPopup::Describe(TypeDescription<PreLevelPopup> type) {
    using Self = PreLevelPopup;
    type.Base<BasePopup>()
        .Fields<&Self::popupSequencer, &Self::rainbowImage, &Self::difficultyObj, &Self::difficultyIcon,
                &Self::difficultyLevelLabel, &Self::breakerUpdateIcon, &Self::playButtonFrameImage,
                &Self::playButtonFrameMat, &Self::standardPlayButtonFrameSprite, &Self::hardExtremeButtonFrameSprite,
                &Self::mainButtonLabel, &Self::preGameBoosterButtonsRow1, &Self::preGameBoosterButtonsRow2, &Self::row2,
                &Self::boostersHint, &Self::adButton, &Self::boosterSpriteDictionary,
                &Self::pregameBoosterSpriteDictionary, &Self::petSelector, &Self::badgeManager, &Self::stampCardManager,
                &Self::offerContainerComponent, &Self::playButtonTransform, &Self::petsSelectorTransform,
                &Self::stampCardRecTransform, &Self::mainTemplateTransform, &Self::popupBacking,
                &Self::petSelectionEnabledPlayButtonXPosition, &Self::petSelectionDisabledPlayButtonXPosition>()
        .Methods<&Self::OnVideoAdButtonClick, &Self::ShowPGBButtons>();
}
DESCRIBED_TYPE(PreLevelPopup, "Tarrowby.PreLevelPopup")

}
