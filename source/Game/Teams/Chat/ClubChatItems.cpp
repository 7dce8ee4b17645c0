/*
 * Drives the rows of the club chat: gift requests, which members fill and their author redeems,
 * and messages with a name, an icon and an age. A request row derives its buttons from the
 * request's state and author, and passes taps to grant and redeem actions that it finds in its
 * parents and shares with the other rows. It therefore attaches its handlers when pressed and
 * removes them when its own answer comes. A row that offers the player something to do adds one to
 * the count for the pip. Cleanup must run before a row is dropped, as the shared actions and the
 * listeners would otherwise keep calling it.
 */
#include "Game/Teams/Chat/ClubChatItems.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Future.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Buttons are optional; a row without one is left as it is.
static void SetShown(const Ref<Button> &button, bool isShown) {
    if (button)
        button->Host()->SetActive(isShown);
}

// Changes the shared count by a difference, since several rows add to it. ClubChatBindable sets it
// to zero before it builds rows anew.
static void CountForPip(int32_t change) {
    const ServiceRef<ClubsServiceWrapper> clubs;
    clubs->SetChatNotifications(clubs->ChatNotifications() + change);
    clubs->UpdateNotificationPip();
}

// --- A request for gifts ---

void ClubChatGiftingItem::Init() {
    // Initialize runs again after a grant or a redemption. Connecting the buttons a second time
    // would make one tap act twice.
    if (std::exchange(init, true))
        return;
    const auto connect = [this](const Ref<Button> &button, void (ClubChatGiftingItem::*handler)()) {
        if (button)
            button->Clicked.Add(Delegate(this, handler));
    };
    connect(grantGiftButton, &ClubChatGiftingItem::OnButtonClicked);
    connect(alreadyGrantedGiftButton, &ClubChatGiftingItem::OnAlreadyGrantedButtonClicked);
    connect(redeemGiftButton, &ClubChatGiftingItem::OnRedeemButtonClicked);
    connect(cantRedeemGiftButton, &ClubChatGiftingItem::OnCantRedeemButtonClicked);
    // Searches upwards, so the row must already hang under the chat when it is initialized.
    clubsBindable = GetComponentInParent<ClubsBindable>(true);
    giftGrantAction = GetComponentInParent<ClubGrantGiftRequestAction>(true);
    giftRedeemAction = GetComponentInParent<ClubRedeemGiftRequestAction>(true);
}

void ClubChatGiftingItem::Initialize(const ClubsSdk::Club &ofClub, const Gift &request, Action refresh) {
    refreshUi = std::move(refresh);
    // Captures copies of the club and the request, since the user may arrive after the caller's
    // objects are gone. Whose request it is can't be decided before that.
    const Delegate<void(const ClubUserWrapper &)> onUser(
        this, [this, ofClub = ofClub, request = request](const ClubUserWrapper &user) {
            myUserId = user.UserId;
            Initialize(request.Meta.CreatedBy == myUserId, ofClub, request);
        });
    ServiceRef<ClubsServiceWrapper>()->CurrentClubUser()->Then(onUser);
}

void ClubChatGiftingItem::Initialize(bool myGiftRequest, const ClubsSdk::Club &ofClub, const Gift &request) {
    // Must come first: CanRedeem below uses clubsBindable, which Init looks up.
    Init();
    club = ofClub;
    giftRequest = request;
    const ClubsSdk::ClubGiftRequestAttributes &gift = giftRequest.Attributes;
    const bool isActive = gift.State == "active";
    const bool isCompleted = gift.State == "completed";
    ShowAsker(myGiftRequest);

    bool canGive = true;
    // Covers the two cases in which there is nothing to press: the player's own active request
    // without gifts, and another's that is already full. An active request of another member skips
    // this and can be given to.
    if (grantGiftButton && (myGiftRequest ? isActive && gift.GiftedAmount == 0 : isCompleted)) {
        if (progressBar)
            progressBar->SetOffsetMax({-progressBarMeRightAlign, progressBar->OffsetMax().y});
        canGive = false;
    }
    // The player's own request can be redeemed when completed, or earlier with at least one gift.
    // With 1 of 5 given and still active, one of the two redeem buttons appears. It counts for the
    // pip just when there is room for the gifts.
    if (redeemGiftButton && myGiftRequest && (isCompleted || (isActive && gift.GiftedAmount >= 1))) {
        const bool canRedeem = CanRedeem();
        SetShown(redeemGiftButton, canRedeem);
        SetShown(cantRedeemGiftButton, !canRedeem);
        if (canRedeem)
            CountForPip(1);
        canGive = false;
    }
    ShowGiving(canGive);
    ShowProgress();
    if (myGiftRequest && backgroundImage && backgroundMe)
        backgroundImage->SetSprite(backgroundMe.Get());
}

bool ClubChatGiftingItem::CanRedeem() const {
    // Asks about what has been given so far, not about the amount wanted.
    return clubsBindable->CanRedeemCurrency(giftRequest.Attributes.RequestType, giftRequest.Attributes.GiftedAmount);
}

void ClubChatGiftingItem::ShowAsker(bool isMine) const {
    if (isMine) {
        playerIcon->SetupWithLocalPlayer();
        playerName->SetupWithName(Services::Translation()->Translate(PlayerNameComponent::ME_KEY));
    } else {
        playerIcon->SetupWithPlayerId(giftRequest.Meta.CreatedBy);
        playerName->SetupWithPlayerId(giftRequest.Meta.CreatedBy);
    }
}

void ClubChatGiftingItem::ShowGiving(bool canGive) {
    // At the help limit the gray button replaces the active one, and nothing is added for the pip.
    // If giving isn't possible at all, both buttons are hidden instead.
    if (canGive && AlreadyHelped() >= ClubsBindable::Config().giftRequestHelpLimit)
        return GrayOutHelpButton(true);
    SetShown(grantGiftButton, canGive);
    SetShown(alreadyGrantedGiftButton, false);
    if (canGive)
        CountForPip(1);
}

void ClubChatGiftingItem::ShowProgress() const {
    const int32_t given = giftRequest.Attributes.GiftedAmount;
    const int32_t wanted = giftRequest.Attributes.RequestAmount;
    if (requestFillText)
        requestFillText->SetText(Format("{0}/{1}", given, wanted));
    // Guards against dividing by zero when no amount is wanted. With 3 of 5 given, the text is
    // "3/5" and the bar is filled to 0.6.
    if (fillBar)
        fillBar->SetFillAmount(wanted < 1 ? 0 : float(given) / float(wanted));
}

void ClubChatGiftingItem::Cleanup() {
    if (playerIcon)
        playerIcon->CleanupListeners();
    if (playerName)
        playerName->CleanupListeners();
    // The actions belong to parents and stay when the row goes, so the handlers must be taken off
    // them.
    DetachFromGrant();
    DetachFromRedeem();
}

int32_t ClubChatGiftingItem::AlreadyHelped() const {
    // While the player's id is unknown, all responses count as the player's own, so the row leans
    // towards the gray button rather than offering a gift beyond the limit.
    return int32_t(std::ranges::count_if(giftRequest.Attributes.GiftResponses, [this](const auto &response) {
        return myUserId.empty() || response.GiftedBy == myUserId;
    }));
}

void ClubChatGiftingItem::GrayOutHelpButton(bool grayOut) {
    // Swaps the two buttons, so that just one of them is shown.
    SetShown(alreadyGrantedGiftButton, grayOut);
    SetShown(grantGiftButton, !grayOut);
}

void ClubChatGiftingItem::ShowMessage(std::string_view key, float duration) {
    clubsBindable->ShowMessage(Services::Translation()->Translate(key), duration, false);
}

// --- Giving: all items share giftGrantAction, so a press waits for its turn ---

void ClubChatGiftingItem::OnButtonClicked() {
    ClubsBindable::OnAdHocButtonClickedForTracking(*grantGiftButton);
    // Turns gray before the answer, so a second tap reaches the other button and doesn't grant
    // twice.
    GrayOutHelpButton(true);
    // Drops handlers from an earlier press, which would otherwise run twice for one answer.
    DetachFromGrant();
    giftGrantAction->ActionCompleteCB.Add(Delegate(this, &ClubChatGiftingItem::OnGrantActionComplete));
    giftGrantAction->ActionFailCB.Add(Delegate(this, &ClubChatGiftingItem::OnGrantActionFailed));
    giftGrantAction->Grant(giftRequest);
}

void ClubChatGiftingItem::OnAlreadyGrantedButtonClicked() {
    ClubsBindable::OnAdHocButtonClickedForTracking(*alreadyGrantedGiftButton);
    GrayOutHelpButton(true);
    ShowMessage(helpLimitMessageTranslateKey, helpLimitMessageDuration);
}

void ClubChatGiftingItem::DetachFromGrant() {
    // The action is unset until Init has run, and Cleanup may come earlier, while the row still
    // waits for the user.
    if (!giftGrantAction)
        return;
    giftGrantAction->ActionCompleteCB.Remove(Delegate(this, &ClubChatGiftingItem::OnGrantActionComplete));
    giftGrantAction->ActionFailCB.Remove(Delegate(this, &ClubChatGiftingItem::OnGrantActionFailed));
}

void ClubChatGiftingItem::OnGrantActionComplete() {
    // The action reports to the rows that wait on it, whichever request was granted. A row whose
    // turn hasn't come ignores the call and stays attached.
    if (giftGrantAction->Request.Id != giftRequest.Id)
        return;
    DetachFromGrant();
    // Takes the row off the count before Initialize, which adds it again if the player can still
    // give. The row then shows the request as the action holds it.
    CountForPip(-1);
    Initialize(club, giftGrantAction->Request, refreshUi);
}

void ClubChatGiftingItem::OnGrantActionFailed(const std::exception_ptr &ex) {
    // As with success, the failure may belong to another row's request.
    if (giftGrantAction->Request.Id != giftRequest.Id)
        return;
    DetachFromGrant();
    const auto refusal = ClubsSdk::ClubException::In(ex);
    const bool isFull = refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::GiftRequestHasAlreadyBeenCompletedError;
    // The request may be gone if the page has been open for hours.
    const bool isGone = refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::GiftRequestNotFoundError;
    // Trying again can't help when the request is full or gone, so the whole chat is shown anew
    // instead of giving this row its button back.
    if (isFull || isGone) {
        ShowMessage(isFull ? "clubs_request_already_full" : "clubs_request_gone", 2);
        return clubsBindable->ShowChat(false);
    }
    // Takes the item off the count, since Initialize counts it again.
    CountForPip(-1);
    // Brings the give button back if the player is still below the limit, so the gift can be tried
    // again.
    Initialize(club, giftGrantAction->Request, refreshUi);
    clubsBindable->ShowMessageOperationFailed(1, false);
}

// --- Redeeming gifts ---

void ClubChatGiftingItem::OnRedeemButtonClicked() {
    ClubsBindable::OnAdHocButtonClickedForTracking(*redeemGiftButton);
    // isAskingForGifts covers the time before the action runs, while the request is being fetched;
    // IsRunning covers the time after that.
    if (giftRedeemAction->IsRunning() || isAskingForGifts)
        return;
    const ClubsSdk::ClubGiftRequestAttributes &gift = giftRequest.Attributes;
    // Room for the whole amount wanted also covers whatever has been given by now, so no fetch is
    // needed. If 5 are wanted, 3 are known to be given and there is room for 4, the request is
    // fetched, since it may hold 5 by now.
    if (clubsBindable->CanRedeemCurrency(gift.RequestType, gift.RequestAmount))
        return Redeem({});
    // Fetches the request again before its gifts are taken: others may have given more since the list came, and the
    // service hands out all at once.
    isAskingForGifts = true;
    // Asks for no requests older than the tapped one. The service returns only the oldest few, and might otherwise
    // leave out the tapped one.
    const auto own =
        ServiceRef<ClubsServiceWrapper>()->GetGiftRequests(ClubsSdk::SearchGiftRequestArgsBuilder()
                                                               .CreatedBy(myUserId)
                                                               .CreatedAfterMs(giftRequest.Meta.CreatedAt - 1)
                                                               .Build(),
                                                           {});
    // Finally runs after success and failure alike, so Redeem gets to clear isAskingForGifts
    // either way. The plain pointer avoids a future that owns itself through its own callback.
    own->Finally({this, [this, answer = own.get()] { Redeem(answer->Value()); }});
}

void ClubChatGiftingItem::Redeem(const std::vector<Gift> &known) {
    isAskingForGifts = false;
    // Takes the fetched version if the list has this request. With an empty list, as when no fetch
    // was needed, the known version stays.
    if (const auto now = std::ranges::find(known, giftRequest.Id, &Gift::Id); now != known.end())
        giftRequest = *now;
    // Checks again, since the fetched request may hold more than the row showed. With room for 4,
    // a rise from 3 to 5 gifts means that they can't be taken now.
    if (!CanRedeem()) {
        // The row was counted as redeemable. Initialize now shows the other button and doesn't
        // count it again.
        CountForPip(-1);
        Initialize(true, club, giftRequest);
        return ShowMessage(cantRedeemFullCapacityTranslateKey, helpLimitMessageDuration);
    }
    DetachFromRedeem();
    giftRedeemAction->ActionCompleteCB.Add(Delegate(this, &ClubChatGiftingItem::OnRedeemActionComplete));
    giftRedeemAction->ActionFailCB.Add(Delegate(this, &ClubChatGiftingItem::OnRedeemActionFailed));
    // The request and the handlers must be in place before the action starts.
    giftRedeemAction->Request = giftRequest;
    giftRedeemAction->ExecuteAction();
}

void ClubChatGiftingItem::OnCantRedeemButtonClicked() {
    ClubsBindable::OnAdHocButtonClickedForTracking(*cantRedeemGiftButton);
    ShowMessage(cantRedeemFullCapacityTranslateKey, helpLimitMessageDuration);
}

void ClubChatGiftingItem::DetachFromRedeem() {
    // As with granting, there may be no action yet if Cleanup comes before Init.
    if (!giftRedeemAction)
        return;
    giftRedeemAction->ActionCompleteCB.Remove(Delegate(this, &ClubChatGiftingItem::OnRedeemActionComplete));
    giftRedeemAction->ActionFailCB.Remove(Delegate(this, &ClubChatGiftingItem::OnRedeemActionFailed));
}

void ClubChatGiftingItem::OnRedeemActionComplete() {
    DetachFromRedeem();
    CountForPip(-1);
    Initialize(club, giftRedeemAction->Request, refreshUi);
    // Has the chat rebuilt from a new fetch, where the player's own request in the state
    // "redeemed" gets no row and is queued for deletion.
    refreshUi();
}

void ClubChatGiftingItem::OnRedeemActionFailed(const std::exception_ptr &) {
    DetachFromRedeem();
    Initialize(club, giftRedeemAction->Request, refreshUi);
    refreshUi();
    clubsBindable->ShowMessageOperationFailed(1, false);
}

// --- A message ---

static void SetTextIfAny(const Ref<Label> &label, std::string_view text) {
    if (label)
        label->SetText(text);
}

void ClubChatMessageItem::InitializeFromClub(const ClubsSdk::Club &club, std::string_view message) {
    playerIcon->SetVisible(false);
    teamIcon->Host()->SetActive(true);
    // Replaces the holder of an earlier load. The sprite's callback is tied to it, so that Cleanup
    // can end the wait by resetting it.
    teamIconFuture.emplace();
    if (const auto sprite = ServiceRef<ISpriteService>()->TryLoadSprite(club.Image, false))
        sprite->WithValue({&*teamIconFuture, [this](const Ref<Sprite> &loaded) { teamIcon->SetSprite(loaded.Get()); }});
    // A message of the club has neither author nor time, so both labels are emptied in case the
    // row's template has text in them.
    SetTextIfAny(nameText, "");
    SetTextIfAny(timeText, "");
    SetTextIfAny(messageText, message);
}

void ClubChatMessageItem::InitializeFromPlayer(const ClubsSdk::Club &club, const std::string &playerId,
                                               std::string_view message, int64_t timestamp) {
    playerIcon->SetupWithPlayerId(playerId);
    teamIcon->Host()->SetActive(false);
    if (nameText) {
        const auto member = club.Users.find(playerId);
        // The author may have left the club or have no data, so both are checked before the name
        // is read. A missing name, or one that isn't text, is passed on as empty along with the
        // player's id.
        const bool hasData = member != club.Users.end() && member->second.Data;
        const Value name = hasData ? member->second.Data[ClubsServiceWrapper::NameKey] : Value();
        ClubsNameUtil::SetPlayerName(nameText, name.IsText() ? name.AsText() : "", playerId);
    }
    const int64_t age = DateTimeUtil::GetUnixTimeInMilliseconds() - timestamp;
    // A timestamp below 1 means that the time is unknown and leaves the label empty. Otherwise the
    // age is shown: at 100000 ms, a message from 40000 is 60000 ms old.
    SetTextIfAny(timeText, timestamp < 1 ? "" : TimeFormat::MillisecondsToStandardizedHumanReadable(age));
    SetTextIfAny(messageText, message);
}

void ClubChatMessageItem::Cleanup() {
    if (playerIcon)
        playerIcon->CleanupListeners();
    // Drops the holder to which the sprite's callback is tied, so that a late sprite doesn't reach
    // a row that is being removed.
    teamIconFuture.reset();
}

void ClubChatGiftingItem::Describe(TypeDescription<ClubChatGiftingItem> type) {
    using Self = ClubChatGiftingItem;
    type.Base<Component>()
        .Fields<&Self::playerIcon, &Self::playerName, &Self::requestFillText, &Self::grantGiftButton,
                &Self::redeemGiftButton, &Self::cantRedeemGiftButton, &Self::alreadyGrantedGiftButton, &Self::fillBar,
                &Self::progressBar, &Self::progressBarMeRightAlign, &Self::helpLimitMessageTranslateKey,
                &Self::cantRedeemFullCapacityTranslateKey, &Self::helpLimitMessageDuration, &Self::backgroundImage,
                &Self::backgroundMe>();
}
void ClubChatMessageItem::Describe(TypeDescription<ClubChatMessageItem> type) {
    using Self = ClubChatMessageItem;
    // teamIconFuture is left out, as it exists just while a row is in use.
    type.Base<Component>()
        .Fields<&Self::playerIcon, &Self::teamIcon, &Self::nameText, &Self::messageText, &Self::timeText>();
}
DESCRIBED_TYPE(ClubChatGiftingItem, "Tarrowby.ClubChatGiftingItem")
DESCRIBED_TYPE(ClubChatMessageItem, "Tarrowby.ClubChatMessageItem")

}
