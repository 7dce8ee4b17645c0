/*
 * Runs the popup of a ranking, from the list of players to the final rank and the claiming of a
 * prize. Initialize resets the parts, fills the header and, depending on the event's state, lists
 * the players or waits for a locked event to start. A tick each second watches the time; once it
 * is up, the popup asks for the result until it is known, and DisplayFinalEvent then replaces the
 * header's progress parts with the rank and a chest. A successful claim opens the reward flow,
 * whose end closes the popup. OnHideComplete ends the ticks, handlers and scrolling.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpMainPopup.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/EventKit/Contests/FinalUserEvent.h"
#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "GemSdk/FinalPlace.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;
using PvpMainPopup = LeaderboardEventGemPvpMainPopup;
using CakePopup = RainbowCakeLeaderboardGemPvpMainPopup;

static TypedLogger &MainPopupLog() { return Services::GetLogger<PvpMainPopup>(); }
// A model without a layer counts as END, so SetupByState still lists its players instead of
// logging an error.
static PlayerFacingStates StateOf(LeaderboardEventGemPvpModel &model) {
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(&model);
    return layer ? layer->CurrentState() : END;
}

// --- Setup and header ---

void LeaderboardMultiplierGemPvpMepMiddleContainer::Initialize(
    ILeaderboardEventGemPvpProgressCoordinator &coordinator) {
    // For a coordinator that doesn't count wins in a row, the bar isn't touched.
    if (auto *streak = dynamic_cast<LeaderboardMultiplierWinStreakProgressCoordinator *>(&coordinator))
        multiplierBar->InitializeAndAnimateMep(*streak);
}

// Puts back what an earlier showing may have changed, since ShowResult hides the star section and
// shows one of the two result containers.
void PvpMainPopup::Initialize() {
    LeaderboardEventGemPvpModel &model = *EventModel();
    // A forced claim takes away the close button. OnAndroidBackButton blocks the other way out on
    // the same condition.
    closeButton->SetActive(!model.IsForceClaimActive());
    noRewardsContainer->SetActive(false);
    claimRewardsContainer->SetActive(false);
    SetClaimable(false);
    starSection->SetActive(true);
    rewardToolTip->HideInstant();
    simpleToolTip->HideInstant();
    SetupHeader(model);
    SetupByState();
    // Follows the ticks before the first direct call, because HandleOnSecond leaves them as soon
    // as the result is known. In the other order, a finished event would be followed again after
    // it had left. The direct call also shows a known result at once instead of at the next tick.
    SecondTicker::Follow({this, &PvpMainPopup::HandleOnSecond});
    HandleOnSecond();
}

// Without a coordinator the description is cleared. Without view data the pictures stay as they
// are and no middle part is made.
void PvpMainPopup::SetupHeader(const LeaderboardEventGemPvpModel &model) {
    titleText->SetText(Services::Translation()->Translate(model.LeaderboardTitleKey()));
    const auto *coordinator = model.TryGetLeaderboardProgressCoordinator();
    progressDescriptionText->SetText(coordinator ? coordinator->GetMepProgressDescriptionText() : "");
    const LeaderboardEventGemPvpProgressViewData *look = coordinator ? coordinator->TryGetViewData() : nullptr;
    if (!look)
        return;
    // Pairs each image with its sprite. The flag and the cloud each serve twice, once for the left
    // and once for the right side.
    const std::pair<Image *, Sprite *> pictures[] = {
        {progressImage.Get(), look->ProgressSprite.Get()},
        {gradientImage.Get(), look->MepProgressGradientSprite.Get()},
        {backgroundImage.Get(), look->MepProgressBackgroundSprite.Get()},
        {foregroundImage.Get(), look->MepProgressForegroundSprite.Get()},
        {leftFlagImage.Get(), look->MepProgressFlagSprite.Get()},
        {rightFlagImage.Get(), look->MepProgressFlagSprite.Get()},
        {leftCloudImage.Get(), look->MepProgressCloudSprite.Get()},
        {rightCloudImage.Get(), look->MepProgressCloudSprite.Get()},
        {middleContainerImage.Get(), look->MepMiddleContainerSprite.Get()},
    };
    // Images that aren't set are skipped, so a popup without some of these parts can use the same
    // code.
    for (const auto &[image, sprite] : pictures)
        if (image)
            image->SetSprite(sprite);
    if (stripesImage)
        stripesImage->SetColor(look->MepStripesColor());
    if (!look->MepMiddleContainerObj)
        return;
    SceneObject *const container = Instantiate(look->MepMiddleContainerObj.Get(), middleContainerParent.Get());
    container->GetTransform()->SetAsLastSibling();
    // Keeps the component rather than the object. Display sets it up, ShowResult hides it, and
    // OnHideComplete destroys it through its host.
    instantiatedMiddleContainer = container->GetComponent<LeaderboardEventGemPvpMepMiddleContainer>();
}

// Sets up the middle part only now, since its animations need a displayed popup.
void PvpMainPopup::Display() {
    LeaderboardEventGemPvpPopup::Display();
    const LeaderboardEventGemPvpModel *model = EventModel();
    auto *coordinator = model ? model->TryGetLeaderboardProgressCoordinator() : nullptr;
    // The middle part can already be inactive here: if the event was over when the popup opened,
    // Initialize has gone through HandleOnSecond to ShowResult, which hides it. Its animations
    // aren't started then.
    if (coordinator && instantiatedMiddleContainer && instantiatedMiddleContainer->Host()->IsActiveInHierarchy())
        instantiatedMiddleContainer->Initialize(*coordinator);
}

void PvpMainPopup::OnHideComplete() {
    // Stops the scrolling before the list is cleaned up, since the routine works on that same
    // list.
    std::exchange(scrollRoutine, {}).Stop();
    players->Container().Cleanup(false, true);
    // HandleOnSecond may have left the ticks already, but a popup hidden before the result was
    // known still follows them. In the same way, the handlers are still there if it was waiting
    // for a locked event.
    SecondTicker::Leave({this, &PvpMainPopup::HandleOnSecond});
    handlers.Remove();
    if (instantiatedMiddleContainer)
        Destroy(instantiatedMiddleContainer->Host());
    instantiatedMiddleContainer = nullptr;
    LeaderboardEventGemPvpPopup::OnHideComplete();
}

std::string PvpMainPopup::GetPopupCd(std::string_view) const {
    const LeaderboardEventGemPvpModel *model = EventModel();
    // Relies on the order of the enum: each state after InProgress counts as over, so the name can
    // change while the popup is open. Without a model it is the name of the main popup.
    const bool isOver = model && model->GemUserEvent()->State > GemUserEventState::InProgress;
    return isOver ? "Leaderboard FinalPopup" : "Leaderboard MainPopup";
}

// --- The ranking ---

void PvpMainPopup::SetupByState() {
    // START is only logged. A LOCKED event waits for its start if the prerequisite score is
    // complete, and otherwise nothing is listed. The other states list the players at once.
    LeaderboardEventGemPvpModel &model = *EventModel();
    const PlayerFacingStates state = StateOf(model);
    if (state == START)
        MainPopupLog().Error("LeaderboardEventGemPvpMainPopup Setup did not expect state {0}", NameOf(state));
    else if (state != LOCKED)
        InitializePlayers();
    else if (model.PrerequisiteScoreComplete())
        WaitForStart();
}

// Asks the servers to start the ranking, since the player has fulfilled its prerequisite, and waits for their answer.
void PvpMainPopup::WaitForStart() {
    // Removes the old handlers first, so that a repeated call doesn't handle each update twice.
    // The new handler is added before the request, so that an answer given during the call isn't
    // missed.
    handlers.Remove();
    handlers.Add<GemModelsUpdatedEvent>(this, &PvpMainPopup::OnModelsUpdated);
    if (const ServiceRef<IEventModelInstanceManager> events; events)
        events->RefreshEventModelInstanceManagers();
}

void PvpMainPopup::OnModelsUpdated(GemModelsUpdatedEvent &event) {
    LeaderboardEventGemPvpModel *const model = EventModel();
    // Goes on waiting if the ranking isn't among the updated events yet.
    if (model && std::ranges::count(event.GemModelsUpdated, model) == 0)
        return;
    // The first update that contains this event ends the waiting, whatever it brings, and so does
    // the loss of the model. The handler is removed before the checks below, so each of their
    // early returns leaves none behind.
    handlers.Remove();
    if (!model)
        return;
    if (model->GemUserEvent()->Offline)
        return ShowInternetConnectionTooltip();
    const PlayerFacingStates state = StateOf(*model);
    // By now the event should have left LOCKED. If it hasn't, this is logged and the list isn't
    // filled.
    if (state == PROGRESS || state == CLAIM || state == END)
        InitializePlayers();
    else
        MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup OnLockedGetUserEventSuccess did not expect state {0}",
                            NameOf(state));
}

// Rebuilds all rows from the leaderboard and scrolls to the player's own. It runs when the popup
// opens on a started event, when a locked event starts, and again for the final result, so it must
// work on a list that is already filled.
void PvpMainPopup::InitializePlayers() {
    const LeaderboardEventGemPvpModel &model = *EventModel();
    BasicGemPvpLeaderboardComponent *const leaderboard = model.Leaderboard();
    if (!leaderboard)
        return MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup basicGemPvpLeaderboardComponent is missing");
    BasicGemPvpLeaderboardComponent::Wrappers wrappers;
    // If the leaderboard has no list to give, the rows already shown and ownRow stay as they are.
    if (!leaderboard->TryGetLeaderboardList(wrappers))
        return;
    std::vector<ListItem> rows;
    // Stays 0 if the player isn't in the list, which then scrolls to its first row.
    ownRow = 0;
    for (const BasicGemPvpUserWrapper &wrapper : wrappers) {
        if (wrapper.CurrentWrapper.PlayerId == PlayerProfileUtil::LocalPlayerId())
            ownRow = int32_t(rows.size());
        rows.push_back(
            std::make_shared<LeaderboardEventGemPvpPlayerRowScrollObjectData>(model, wrapper, rewardToolTip.Get()));
    }
    players->Update(std::move(rows));
    ScrollToIndex(ownRow);
}

// Scrolls to the player's row again, which a list of another height may no longer show.
void PvpMainPopup::OnRectSizeChanged() {
    if (IsShowing())
        ScrollToIndex(ownRow);
}

// Stops a scroll that is still under way, so that two routines don't move the list at the same
// time, and starts the new one from the reset position.
void PvpMainPopup::ScrollToIndex(int32_t index) {
    std::exchange(scrollRoutine, {}).Stop();
    players->Controller().ResetScrollPos();
    // Run by the async service, since a reopened popup is still inactive while it is set up.
    scrollRoutine = Services::Async()->StartRoutine(Scroll(index));
}

Routine PvpMainPopup::Scroll(int32_t index) {
    // The list has its height only in the next frame.
    co_await NextFrame();
    co_await players->Controller().ScrollToIndex(&players->Container(), index, true, true, 1);
}

void PvpMainPopup::ShowInfoScreen() const {
    const auto config = std::make_shared<LeaderboardEventGemPvpInfoPopupConfig>();
    // The info popup is given the event's ID, not the model this popup holds.
    config->ID = EventId();
    Services::Popup()->DisplayImmediate(config);
}

// --- Result and rewards ---

void PvpMainPopup::HandleOnSecond() {
    // Nothing happens until the time left falls below 1. After that, an unfinished event or one
    // without a final place leads to a request, and the ticks go on so that the next one looks at
    // the state again. Otherwise the ticks end, and the result is displayed or an unexpected state
    // logged.
    LeaderboardEventGemPvpModel *const model = EventModel();
    if (!model || model->TimeLeft() >= 1)
        return;
    const GemUserEventState state = model->GemUserEvent()->State;
    // An event that was completed without a connection still lacks the player's final rank.
    const bool awaitsPlace = Kelvane::GemSdk::AwaitsPlace(*model->GemUserEvent());
    // This test has to come before the one for Completed, since a completed event can still lack
    // its final place and would then be displayed too early.
    if (state == GemUserEventState::InProgress || awaitsPlace)
        return AskForResult(*model);
    // Leaves the ticks before displaying the result. Otherwise each further second would rebuild
    // the list, scroll it again and replay the sound.
    SecondTicker::Leave({this, &PvpMainPopup::HandleOnSecond});
    if (state >= GemUserEventState::Completed)
        return DisplayFinalEvent(*model);
    MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup HandleTimeExpired did not expect gemUserEventState {0} in {1}",
                        NameOf(state), model->GemUserEvent()->Id);
}

// Called each second until the result is known, which may also come with the answer to another request.
void PvpMainPopup::AskForResult(LeaderboardEventGemPvpModel &model) {
    // Sets the flag and reads its old value in one step, so there is only one open request at a
    // time. If a tick asks and the answer takes three seconds, the ticks in between return here.
    // Success and failure both clear the flag, so the next tick can ask again if the result is
    // still unknown.
    if (std::exchange(isAsking, true))
        return;
    const Action fail(this, [this] {
        isAsking = false;
        ShowInternetConnectionTooltip();
    });
    // Doesn't display the result itself: it clears the flag, and the next tick finds the new state
    // and goes on from there. An answer marked as offline counts as a failure. The lambda holds
    // its own copy of fail, since the local one is gone once AskForResult has returned.
    const auto succeed = [this, fail](IGemModel &fetched) {
        isAsking = false;
        if (fetched.GemUserEvent()->Offline)
            fail();
    };
    FetchFinalUserEvent(model, {this, succeed}, fail);
}

void PvpMainPopup::DisplayFinalEvent(LeaderboardEventGemPvpModel &gemModel) {
    // Takes over the given model only if it stands for the same event, judged by Uuid. With a
    // model of another event, the popup goes on with its own.
    if (EventModel() && EventModel()->GemUserEvent()->Uuid == gemModel.GemUserEvent()->Uuid)
        SetModel(&gemModel);
    LeaderboardEventGemPvpModel *const model = EventModel();
    // The layer is looked up only if there is a model, and the warning names the first part that
    // is missing. With the layer known to exist, an END from StateOf below is the layer's own
    // state and not the fallback.
    const bool hasLayer = model && IStandardizedEventLayer::GetLayerFromModel(model);
    if (!hasLayer || !model->Leaderboard())
        return MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup DisplayFinalEvent {0} failed",
                                   !model      ? "leaderboardEventGemPvpModel"
                                   : !hasLayer ? "standardizedEventLayer"
                                               : "basicGemPvpLeaderboardComponent");
    // A tooltip about a failed request may still be up and no longer fits once the result is
    // there.
    simpleToolTip->Hide();
    InitializePlayers();
    const PlayerFacingStates state = StateOf(*model);
    if (state == CLAIM || state == END)
        return ShowResult(*model, state == CLAIM);
    MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup DisplayFinalEvent did not expect playerFacingState {0}. "
                        "GemUserEvent Id: {1}, GemUserEventState {2}",
                        NameOf(state), model->GemUserEvent()->Id, NameOf(model->GemUserEvent()->State));
}

// The player's rank, or 0 if he has none.
static int32_t PlaceOf(const LeaderboardEventGemPvpModel &model) {
    // No leaderboard and no row for the player both give 0, so callers test for a place above 0
    // before they show it.
    const auto *leaderboard = model.Leaderboard();
    const auto row = leaderboard ? leaderboard->GetLocalUserWrapperData() : std::nullopt;
    return row ? row->CurrentWrapper.Rank : 0;
}

// Shows the player's final rank, and a chest if the rank earns one. The claim button depends on isClaimable alone.
void PvpMainPopup::ShowResult(const LeaderboardEventGemPvpModel &model, bool isClaimable) {
    // A place of 7 that earns nothing shows the container without rewards and the text 7. A place
    // of 0 leaves that text empty.
    const int32_t place = PlaceOf(model);
    const LeaderboardEventGemPvpRewardWrapper reward = model.TryGetPotentialRewardWrapper(place);
    starSection->SetActive(false);
    progressDescriptionText->SetText("");
    if (instantiatedMiddleContainer)
        instantiatedMiddleContainer->Host()->SetActive(false);
    SetClaimable(isClaimable);
    noRewardsContainer->SetActive(!reward.IsValid());
    claimRewardsContainer->SetActive(reward.IsValid());
    noRewardsRankText->SetText(place > 0 ? ToText(place) : "");
    if (!reward.IsValid())
        return;
    // OnClaimRewardsSuccess works out the chest from the same reward and place, so the prize is
    // presented with the chest shown here.
    const auto &chest = rewardContainerProvider->GetContainerSpritesOrdinal(ContainerOrdinalOf(reward, place));
    giftBoxClosedImage->SetSprite(chest.spriteClosed.Get());
    // The chest is closed as long as the prize can be claimed and open otherwise. Just one of the
    // two pictures is active.
    giftBoxClosedImage->Host()->SetActive(isClaimable);
    giftBoxOpenImage->SetSprite(chest.spriteOpen.Get());
    giftBoxOpenImage->Host()->SetActive(!isClaimable);
    rank.Show(place);
    // Reached only with a valid reward, so a result without a chest is silent even if it can be
    // claimed.
    if (isClaimable)
        Services::Sound()->PlaySound(celebrationSound.Get(), 0.5f);
}

// Shows exactly one of the two buttons. Only while a claim is under way are both hidden, since
// ClaimFinalRewardsButtonClick then hides the claim button alone.
void PvpMainPopup::SetClaimable(bool isClaimable) const {
    claimButton->SetActive(isClaimable);
    continueButton->SetActive(!isClaimable);
}

// Looks up the reward anew at each click instead of keeping the one from ShowResult. Without a
// model or a reward, the click does nothing.
void PvpMainPopup::OnGiftBoxSpriteButton() const {
    const LeaderboardEventGemPvpModel *model = EventModel();
    const LeaderboardEventGemPvpRewardWrapper reward =
        model ? model->TryGetPotentialRewardWrapper(PlaceOf(*model)) : LeaderboardEventGemPvpRewardWrapper();
    if (reward.IsValid())
        rewardToolTip
            ->UpdateViewData(reward.RewardModels, rewardToolTipTarget.Get(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, IRewardService::UNSEEDED)
            .Show(true, 2);
}

void PvpMainPopup::ClaimFinalRewardsButtonClick() {
    LeaderboardEventGemPvpModel *const model = EventModel();
    if (!model)
        return Close();
    // Hides the button until the answer has come.
    claimButton->SetActive(false);
    // A failure brings the button back for another try. After a success it stays hidden, and the
    // popup closes once the prize has been shown.
    model->ClaimFinalRewards(Delegate(this, &PvpMainPopup::OnClaimRewardsSuccess),
                             Delegate(this, &PvpMainPopup::OnClaimRewardsFail));
}

void PvpMainPopup::OnClaimRewardsSuccess() {
    LeaderboardEventGemPvpModel *const model = EventModel();
    if (!model) {
        MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup OnClaimRewardsSuccess leaderboardEventGemPvpModel failed, "
                            "Closing");
        return Close();
    }
    model->TrackProgress(0, LeaderboardEventGemPvpModel::ROUND_END);
    const int32_t place = PlaceOf(*model);
    // Works on a copy, since the subtitle and the chest depend on this player's place and mustn't
    // be written into the shared rewardSetData. If that isn't set, a default one is used.
    const auto presentation =
        rewardSetData ? std::make_shared<RewardSetData>(*rewardSetData) : std::make_shared<RewardSetData>();
    // A place of 3 passes 3 as the subtitle's argument. Without a place the subtitle stays as it
    // was in the copied data.
    if (place > 0) {
        presentation->rewardsScreenSubtitleTextKey = "all_pvpSubtitle";
        presentation->RewardsScreenSubtitleArgs = {place};
    }
    rewardContainerProvider->SetContainerSpritesOrdinal(
        *presentation, ContainerOrdinalOf(model->TryGetPotentialRewardWrapper(place), place));
    // If there is no prize to show, onComplete is called at once, and closes this popup.
    ServiceRef<IRewardFlowManager>()->ShowPopup(
        {model->RewardSource()},
        {.rewardSetData = presentation, .onComplete = Delegate(this, &PvpMainPopup::OnPrizeShown)});
    // Uses the place read above and not the model, which OnPrizeShown may already have ended if
    // there was no prize to show. The manager is optional.
    if (const ServiceRef<ICrossPlayManager> platform; platform && place == 1)
        platform->LeaderboardFirstPlace();
}

// Ends the event before closing, while the popup still has its model. If the model has gone while
// the prize was shown, the popup just closes.
void PvpMainPopup::OnPrizeShown() {
    if (LeaderboardEventGemPvpModel *const model = EventModel())
        model->EndOnceShown();
    Close();
}

void PvpMainPopup::OnClaimRewardsFail() {
    // Shows the close button even if the claim is forced and Initialize had hidden it, so a player
    // whose claim fails can still leave by it.
    closeButton->SetActive(true);
    SetClaimable(true);
    if (const LeaderboardEventGemPvpModel *model = EventModel())
        MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup OnClaimRewardsFail, claiming rewards failed for event "
                            "{0} {1} {2}",
                            model->GemUserEvent()->Id, model->GemUserEvent()->Uuid,
                            NameOf(model->GemUserEvent()->State));
    else
        MainPopupLog().Warn("LeaderboardEventGemPvpMainPopup OnClaimRewardsFail, claiming rewards failed");
}

// Ignores the back button while a claim is forced. Without a model there is nothing to claim, so
// the button works as usual.
void PvpMainPopup::OnAndroidBackButton() {
    if (!EventModel() || !EventModel()->IsForceClaimActive())
        LeaderboardEventGemPvpPopup::OnAndroidBackButton();
}

void PvpMainPopup::ShowInternetConnectionTooltip() {
    // Tested here and again when the ping is answered, since the popup may be closed in between.
    if (!IsOpen())
        return;
    MainPopupLog().Info("LeaderboardEventGemPvpMainPopup ShowInternetConnectionTooltip");
    // Tests the connection first, since its loss may not have been noticed yet. The tooltip then blames either the
    // servers or the connection.
    ServiceRef<IConnectionService>()->Ping({this, [this](bool isConnected) {
                                                if (!IsOpen())
                                                    return;
                                                simpleToolTipText->SetText(Services::Translation()->Translate(
                                                    isConnected ? "all_error_server" : "all_error_internet"));
                                                simpleToolTip->Show(false, false, 1.7f);
                                            }});
}

// --- The contest for super rainbow cakes ---

void CakePopup::Initialize() {
    // The base class may already display a final result here, so the objects are updated after it,
    // by the state reached then.
    LeaderboardEventGemPvpMainPopup::Initialize();
    Services::Sound()->PlaySound(humSound.Get(), 0.5f);
    UpdateProgressOnlyObjects();
}

void CakePopup::DisplayFinalEvent(LeaderboardEventGemPvpModel &gemModel) {
    // Goes first, since it may take over a newer model, whose state then decides which objects are
    // shown.
    LeaderboardEventGemPvpMainPopup::DisplayFinalEvent(gemModel);
    UpdateProgressOnlyObjects();
}

void CakePopup::UpdateProgressOnlyObjects() const {
    // Without a model or a layer the event doesn't count as running, and the objects are hidden.
    const bool isRunning = EventModel() && StateOf(*EventModel()) == PROGRESS;
    for (const Ref<SceneObject> &object : progressOnlyUiObjects)
        object->SetActive(isRunning);
}

void CakePopup::Close() {
    // The hum started in Initialize mustn't go on after the popup has closed.
    Services::Sound()->StopSounds();
    LeaderboardEventGemPvpMainPopup::Close();
}

void LeaderboardEventGemPvpMepMiddleContainer::Describe(
    TypeDescription<LeaderboardEventGemPvpMepMiddleContainer> type) {
    type.Base<Component>();
}
void LeaderboardMultiplierGemPvpMepMiddleContainer::Describe(
    TypeDescription<LeaderboardMultiplierGemPvpMepMiddleContainer> type) {
    type.Base<LeaderboardEventGemPvpMepMiddleContainer>()
        .Fields<&LeaderboardMultiplierGemPvpMepMiddleContainer::multiplierBar>();
}
// Lists the references that the popup reads but doesn't set itself: mainly the header and the list
// first, then the result and the tooltips. State that belongs to one showing, such as ownRow,
// isAsking and the instantiated middle part, is left out.
void PvpMainPopup::Describe(TypeDescription<LeaderboardEventGemPvpMainPopup> type) {
    type.Base<LeaderboardEventGemPvpPopup>()
        .Fields<&PvpMainPopup::titleText, &PvpMainPopup::progressDescriptionText, &PvpMainPopup::closeButton,
                &PvpMainPopup::progressImage, &PvpMainPopup::stripesImage, &PvpMainPopup::gradientImage,
                &PvpMainPopup::backgroundImage, &PvpMainPopup::foregroundImage, &PvpMainPopup::middleContainerImage,
                &PvpMainPopup::leftFlagImage, &PvpMainPopup::rightFlagImage, &PvpMainPopup::leftCloudImage,
                &PvpMainPopup::rightCloudImage, &PvpMainPopup::middleContainerParent, &PvpMainPopup::starSection,
                &PvpMainPopup::players, &PvpMainPopup::rewardToolTip>()
        .Fields<&PvpMainPopup::noRewardsContainer, &PvpMainPopup::noRewardsRankText,
                &PvpMainPopup::claimRewardsContainer, &PvpMainPopup::giftBoxClosedImage,
                &PvpMainPopup::giftBoxOpenImage, &PvpMainPopup::rank, &PvpMainPopup::rewardToolTipTarget,
                &PvpMainPopup::rewardContainerProvider, &PvpMainPopup::claimButton, &PvpMainPopup::continueButton,
                &PvpMainPopup::rewardSetData, &PvpMainPopup::celebrationSound, &PvpMainPopup::simpleToolTip,
                &PvpMainPopup::simpleToolTipText>()
        .Methods<&PvpMainPopup::ShowInfoScreen, &PvpMainPopup::OnGiftBoxSpriteButton,
                 &PvpMainPopup::ClaimFinalRewardsButtonClick>();
}
void CakePopup::Describe(TypeDescription<RainbowCakeLeaderboardGemPvpMainPopup> type) {
    type.Base<LeaderboardEventGemPvpMainPopup>().Fields<&CakePopup::progressOnlyUiObjects, &CakePopup::humSound>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpMepMiddleContainer, "Tarrowby.LeaderboardEventGemPvpMepMiddleContainer")
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpMepMiddleContainer, "Tarrowby.LeaderboardMultiplierGemPvpMepMiddleContainer")
DESCRIBED_TYPE(LeaderboardEventGemPvpMainPopup, "Tarrowby.LeaderboardEventGemPvpMainPopup")
DESCRIBED_TYPE(RainbowCakeLeaderboardGemPvpMainPopup, "Tarrowby.RainbowCakeLeaderboardGemPvpMainPopup")

}
