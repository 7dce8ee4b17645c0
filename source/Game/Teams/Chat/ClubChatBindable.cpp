/*
 * Builds the chat page of the player's club from gift requests and an optional greeting, and keeps
 * the request button, the cooldown and the pip in step with it. Setup() empties the page and asks
 * for the club user; OnClubUser then starts the search for requests, whose answer runs through
 * List into MakeRows and ends in Refresh and OnSetupComplete. If the user or the search fails,
 * rows come from cachedGiftRequests instead. Rows, routines and queued deletions are shared by
 * these steps, so a new Setup() has to begin with CleanUp().
 */
#include "Game/Teams/Chat/ClubChatBindable.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/Teams/RowsInTurn.h"
#include "Game/Teams/Settings/ClubSettingsActions.h"
#include "Game/UI/Scrolling/ScrollRectUtil.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Utilities/LayoutGroupUtil.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Controls/Looks.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/Future.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// Dereferences the service without a test. Setup() checks that it exists before the first use, and
// the later steps rely on that check.
static Tarrowby::ClubsServiceWrapper &TheClubs() { return *ServiceRef<ClubsServiceWrapper>(); }

// --- Lifecycle ---

void ClubChatBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    clubsBindable = GetComponent<ClubsBindable>();
    getGiftRequestsAction = GetComponent<GetGiftRequestsAction>();
    deleteGiftRequestsAction = GetComponent<ClubDeleteGiftRequestAction>();
    // These two handlers stay attached while the component lives, unlike those of the creation and
    // deletion actions, which are attached for a single run.
    getGiftRequestsAction->SearchCompleteCB.Add(Delegate(this, &ClubChatBindable::OnGetGiftRequestsComplete));
    getGiftRequestsAction->ActionFailCB.Add(Delegate(this, &ClubChatBindable::OnGetGiftRequestsFailed));
    if (const auto icon = GetComponent<SetClubIconAction>())
        icon->ActionCompleteCB.Add(Delegate(this, &ClubChatBindable::OnSetClubIconActionComplete));
    giftRequestButton->Clicked.Add(Delegate(this, &ClubChatBindable::OnButtonRequestGift));
    giftRequestCooldownButton->Clicked.Add(Delegate(this, &ClubChatBindable::OnButtonCooldownRequestGift));
    if (messageButton)
        messageButton->Clicked.Add(Delegate(this, &ClubChatBindable::OnMessageButton));
}

void ClubChatBindable::Bind() {
    if (messageButton)
        messageButton->Host()->SetActive(false);
}

void ClubChatBindable::Unbind() {
    CleanUp();
    Close();
}

// Hides the page but leaves its rows and routines alone; removing those is the work of CleanUp.
void ClubChatBindable::Close() { chatCanvas->SetEnabled(false); }

void ClubChatBindable::CleanUp() {
    // The routines stop first. Otherwise MakeRows could add rows to the lists emptied below, and
    // ShowLoading could open the page after it was left.
    makingRows.Stop();
    loading.Stop();
    // Items let go of their listeners and of the shared grant and redeem actions before their
    // objects are destroyed.
    for (const auto &item : activeGiftRequests)
        if (item)
            item->Cleanup();
    for (const auto &item : activeChatMessages)
        if (item)
            item->Cleanup();
    for (const Ref<SceneObject> &object : destroyOnHide)
        Destroy(object);
    destroyOnHide.clear();
    activeGiftRequests.clear();
    activeChatMessages.clear();
    // Forgets deletions that haven't begun. If a later answer still has those requests as
    // "redeemed", they are queued again.
    toBeDeletedRequests.clear();
    creatingGiftRequest = false;
}

void ClubChatBindable::OnMessageButton() {
    messageText->GetTransform()->Parent()->Host()->SetActive(true);
    messageText->Activate();
}

// Without a new sprite the icon stays as it was.
void ClubChatBindable::OnSetClubIconActionComplete() {
    if (Sprite *icon = GetComponent<SetClubIconAction>()->TeamIconSprite())
        teamIcon->SetSprite(icon);
}

// --- Setting up ---

void ClubChatBindable::Setup() {
    // Returns before anything is cleared, so that an existing page survives when there is no
    // service.
    if (!ServiceRef<ClubsServiceWrapper>())
        return;
    // Starts the count at zero, since the rows add themselves to it again as they are initialized.
    // Without this, each rebuild would count the same requests once more.
    TheClubs().SetChatNotifications(0);
    CleanUp();
    if (IsActiveAndEnabled())
        loading = StartRoutine(ShowLoading());
    OnSetupComplete = Action(this, &ClubChatBindable::CheckShowWelcomeMessage);
    // The answer goes on in OnClubUser. On failure the stored team info and the cached requests
    // fill the page.
    TheClubs()
        .CurrentClubUser()
        ->Then(Delegate(this, &ClubChatBindable::OnClubUser))
        ->Catch({this, [this](const std::exception_ptr &) {
                     Setup(clubsBindable->TeamsState()->GetTeamInfo());
                     OnSetupFailedRequestButtonSetup();
                 }});
}

// Waits a moment, since most answers come soon.
Routine ClubChatBindable::ShowLoading() {
    // CleanUp and Refresh both stop this routine, so an answer within the half second means that
    // the loading look isn't shown.
    co_await WaitForSeconds(0.5f);
    // The player may have left meanwhile, and MapEntrySetup also starts this routine while the
    // chat is closed. The page must not open over another one.
    if (!clubsBindable->IsCurrentOrNextStateName("Chat_Show"))
        co_return;
    Setup(clubsBindable->TeamsState()->GetTeamInfo());
    // Hides both buttons, since it isn't known yet whether the player has asked already.
    giftRequestButton->Host()->SetActive(false);
    giftRequestCooldownButton->Host()->SetActive(false);
    ShowLook("loading");
    chatCanvas->SetEnabled(true);
}

void ClubChatBindable::ShowLook(std::string look) const {
    if (const auto looks = scrollContainer->GetComponentInParent<Looks>(true))
        looks->Show(std::move(look));
}

void ClubChatBindable::MapEntrySetup() {
    const ClubsConfig &config = ClubsBindable::Config();
    // With the chat in view, the CleanUp at the end would take away the very rows the player is
    // looking at.
    if (!config.Enabled() || config.comingSoon || clubsBindable->IsChatInView())
        return;
    Setup();
    // Must follow Setup(), which sets its own last step. CleanUp removes the rows but leaves the
    // number of notifications, so the pip keeps what the rows have counted.
    OnSetupComplete = Action(this, &ClubChatBindable::CleanUp);
}

void ClubChatBindable::OnClubUser(const ClubUserWrapper &user) {
    // An empty id doesn't overwrite a known one, on which IsMine and the button checks depend.
    if (!user.UserId.empty())
        myUserId = user.UserId;
    RefreshClub(user);
    if (!user.CurrentClub)
        return;
    // Keeps a copy, because rows made later, after this answer is gone, are initialized with the
    // club.
    club = *user.CurrentClub;
    Setup(clubsBindable->TeamsState()->GetTeamInfo());
    // The result arrives in OnGetGiftRequestsComplete or OnGetGiftRequestsFailed. The club and the
    // user's id must be set by then, as the rows need both.
    getGiftRequestsAction->ExecuteAction();
}

void ClubChatBindable::RefreshClub(const ClubUserWrapper &user) {
    if (!user.CurrentClub)
        return;
    // Converts the club before the converted team info is read back and shown.
    clubsBindable->ClubToTeamInfo(*user.CurrentClub, user.UserId);
    Setup(clubsBindable->GetClubToTeamInfo());
}

void ClubChatBindable::Setup(const Teams::TeamInfo &teamInfo) {
    if (!teamInfo.HasClub())
        return;
    teamName->SetText(ClubsNameUtil::GetClubName(teamName, teamInfo.Id(), teamInfo.Name()));
    SetTeamIcon(teamInfo);
}

void ClubChatBindable::SetTeamIcon(const Teams::TeamInfo &teamInfo) {
    // The sprite may arrive later. Until then, or if there is none, the former icon stays.
    if (const auto sprite = ServiceRef<ISpriteService>()->TryLoadSprite(teamInfo.Image(), false))
        sprite->WithValue({this, [this](const Ref<Sprite> &loaded) { teamIcon->SetSprite(loaded.Get()); }});
}

void ClubChatBindable::OnSetupFailedRequestButtonSetup() {
    // Set before Refresh, which reads it to choose between "failed" and "empty" when there are no
    // rows.
    hasFailed = true;
    // Walks over a copy, so that the loop doesn't depend on cachedGiftRequests staying unchanged
    // while rows are made. OnSetupComplete isn't called on this path, so a pending greeting waits
    // for a later Setup that succeeds.
    SetupGiftRequests(Gifts(cachedGiftRequests));
    RefreshGiftRequestButtons();
    Refresh(1);
}

// --- List of gift requests ---

void ClubChatBindable::OnGetGiftRequestsComplete(const Gifts &giftRequests) {
    hasFailed = false;
    if (!GetComponent<ClubRedeemGiftRequestAction>()->IsRunning())
        ClubRedeemGiftRequestAction::PayLostGifts(myUserId);
    // Arms LastSetupStep before the list is built, since MakeRows calls it at its end. A list set
    // up by another caller leaves it unarmed and so doesn't repeat the step.
    hasLastStepToDo = true;
    Setup(giftRequests);
}

// Calls OnSetupComplete, but only once each time that the requests have been loaded. Calls a copy, since the callback
// may replace itself.
void ClubChatBindable::LastSetupStep() {
    if (!std::exchange(hasLastStepToDo, false))
        return;
    const Action step = OnSetupComplete;
    step();
}

void ClubChatBindable::Setup(const Gifts &giftRequests) {
    // Hides the content while rows are added; Refresh shows it again once the scroll position is
    // set. Each path from here must therefore reach Refresh.
    ScrollRectUtil::SetContentSeen(scrollContainer, false);
    // Captures a copy, since the caller's list may be gone when the user arrives.
    const Delegate<void(const ClubUserWrapper &)> onUser(
        this, [this, giftRequests = giftRequests](const ClubUserWrapper &user) { List(user, giftRequests); });
    // Without the user no rows are made, but the content must be made visible again and the last
    // step must still run.
    TheClubs().CurrentClubUser()->Then(onUser)->Catch({this, [this](const std::exception_ptr &) {
                                                           RefreshGiftRequestButtons();
                                                           Refresh(1);
                                                           LastSetupStep();
                                                       }});
}

// Takes the requests by value, because both filters below remove entries from them.
void ClubChatBindable::List(const ClubUserWrapper &user, Gifts giftRequests) {
    if (!user.UserId.empty())
        myUserId = user.UserId;
    if (ClubsBindable::Config().showOnlyOneGiftRequestPerUser)
        OnlyOneGiftRequestPerUserFilter(giftRequests);
    // Cached after the filter for one request per member, but before that for membership. The
    // cache may thus hold requests of players who have left; SetupGiftRequests sorts those out
    // when it falls back on the cache.
    cachedGiftRequests = giftRequests;
    // Comes after the cache is set, since IsMyGiftRequestActive looks there for the player's own
    // request.
    RefreshGiftRequestButtons();
    // Drops requests whose author isn't in the current club. Without a club, all of them go.
    std::erase_if(giftRequests, [&](const Gift &gift) {
        return !user.CurrentClub || !user.CurrentClub->Users.contains(gift.Meta.CreatedBy);
    });
    // An earlier run may still be adding rows from an older answer, which would mix with the new
    // ones.
    makingRows.Stop();
    // A player who is in a level by now gets the rows when he is back on the map.
    if (IsActiveAndEnabled())
        makingRows = StartRoutine(MakeRows(std::move(giftRequests)));
}

// The list is a value so that the coroutine owns it while suspended; the reference in makeRow
// points to that copy.
Routine ClubChatBindable::MakeRows(Gifts giftRequests) {
    const auto makeRow = [this, &giftRequests](size_t i) { Setup(giftRequests[i]); };
    co_await RowsInTurn::Make(giftRequests.size(), makeRow);
    // Updates the pip even if there are no requests, since others may have answered the last one.
    TheClubs().UpdateNotificationPip();
    // Waits until the rows are done, because Setup(gift) fills the queue of deletions along the
    // way.
    CheckDeleteRequests();
    Refresh(1);
    LastSetupStep();
}

// Makes all rows at once, without RowsInTurn, and takes the members from the stored team info,
// since this path serves when no fresh answer came.
void ClubChatBindable::SetupGiftRequests(const Gifts &giftRequests) {
    const Dictionary members = clubsBindable->TeamsState()->GetTeamInfo().Users();
    for (const Gift &gift : giftRequests)
        if (members.Find(gift.Meta.CreatedBy))
            Setup(gift);
}

void ClubChatBindable::Setup(const Gift &giftRequest) {
    // Active requests get a row, and so does the player's own completed one, which still has gifts
    // to redeem. A completed request of someone else offers nothing to do and is left out. The
    // player's own redeemed one is spent and goes to the queue for deletion.
    const std::string &state = giftRequest.Attributes.State;
    const bool isMine = giftRequest.Meta.CreatedBy == myUserId;
    if (state == "active" || (isMine && state == "completed"))
        CreateGiftRequestItem(giftRequest);
    else if (isMine && state == "redeemed")
        toBeDeletedRequests.push_back(giftRequest);
}

void ClubChatBindable::CreateGiftRequestItem(const Gift &giftRequest) {
    const Ref<SceneObject> &model = IsMine(giftRequest) ? giftRequestMeTemplate : giftRequestTemplate;
    SceneObject *object = Instantiate(model.Get(), scrollContainer.Get());
    const auto item = object->GetComponent<ClubChatGiftingItem>();
    // Both lists are needed: CleanUp calls the item's Cleanup through the first and destroys the
    // object through the second. Refresh also takes any entry in destroyOnHide as a sign that the
    // page is filled.
    activeGiftRequests.emplace_back(item);
    destroyOnHide.emplace_back(object);
    // The action lets the item have the whole chat rebuilt, for example after its gifts are
    // redeemed.
    item->Initialize(club, giftRequest, Action(this, [this] { Setup(); }));
}

// Matches the requests that get a row. Others, such as a redeemed one, pass the filter untouched,
// so that the player's own can still reach the queue for deletion.
bool ClubChatBindable::IsCounted(const Gift &gift) const {
    return gift.Attributes.State == "active" || (IsMine(gift) && gift.Attributes.State == "completed");
}

// Returns true if an equally old or older request of the same player is already known; otherwise
// records this one as the oldest and returns false. With times 300, 200, 200 in turn, the first
// two are recorded and the third returns true.
bool ClubChatBindable::AddOrModifyOldestCreateAt(CreatedAtByUser &oldestCreatedAt, const Gift &giftRequest) {
    const auto [oldest, isFirst] = oldestCreatedAt.emplace(giftRequest.Meta.CreatedBy, giftRequest.Meta.CreatedAt);
    if (!isFirst && oldest->second <= giftRequest.Meta.CreatedAt)
        return true;
    oldest->second = giftRequest.Meta.CreatedAt;
    return false;
}

// Needs two passes, since an older request may turn up after a younger one was kept. With one
// member's times 200, 100, 300 in the list, the first pass goes from the end: it keeps 300, keeps
// 100 as the new oldest and erases 200. The second pass then erases 300, and 100 remains.
void ClubChatBindable::OnlyOneGiftRequestPerUserFilter(Gifts &giftRequests) const {
    CreatedAtByUser oldest;
    const auto isYounger = [&](const Gift &gift) { return IsCounted(gift) && AddOrModifyOldestCreateAt(oldest, gift); };
    // Begins at the end: of a player's two requests from the same moment, the one later in the list is kept.
    for (size_t i = giftRequests.size(); i-- > 0;)
        if (isYounger(giftRequests[i]))
            giftRequests.erase(giftRequests.begin() + ptrdiff_t(i));
    // Each counted request left here went through the first pass, so its author has an entry and
    // at() finds it.
    std::erase_if(giftRequests, [&](const Gift &gift) {
        return IsCounted(gift) && oldest.at(gift.Meta.CreatedBy) < gift.Meta.CreatedAt;
    });
}

// Deletes one request after the other: the end of each deletion calls this again.
void ClubChatBindable::CheckDeleteRequests() {
    const Delegate next(this, &ClubChatBindable::CheckDeleteRequests);
    // Removed first, so that the handler is never attached twice and doesn't remain once the queue
    // is empty.
    deleteGiftRequestsAction->ActionCompleteCB.Remove(next);
    if (toBeDeletedRequests.empty())
        return;
    deleteGiftRequestsAction->ActionCompleteCB.Add(next);
    deleteGiftRequestsAction->Request = toBeDeletedRequests.back();
    // Leaves the queue before the deletion starts; the call that follows its end must find the
    // next request, not this one.
    toBeDeletedRequests.pop_back();
    deleteGiftRequestsAction->ExecuteAction();
}

void ClubChatBindable::Refresh(float scrollPosition) {
    // Keeps a late ShowLoading from replacing the finished page with the loading look.
    loading.Stop();
    // Rows win over a failure: if the fetch failed but cached requests were shown, the look is
    // "filled". "failed" appears when there is nothing else to show.
    ShowLook(!destroyOnHide.empty() ? "filled" : hasFailed ? "failed" : "empty");
    LayoutGroupUtil::RefreshLayoutGroupSize(*_verticalLayoutGroup, true);
    ScrollRectUtil::SetScrollPosition(scrollPosition, scrollRect->Viewport(), _verticalLayoutGroup, true,
                                      Action(this, [this] { ScrollRectUtil::SetContentSeen(scrollContainer, true); }));
    // Opens the page a frame after the layout and scroll calls above. The state is checked at that
    // time, since the player may have left by then, and MapEntrySetup comes through here with the
    // chat closed.
    Services::Async()->OnNextFrame(Action(this, [this] {
        if (clubsBindable->IsCurrentOrNextStateName("Chat_Show"))
            chatCanvas->SetEnabled(true);
    }));
}

// --- Requesting gifts ---

int64_t ClubChatBindable::GetGiftRequestCooldownSeconds() const {
    const Teams *teams = clubsBindable->TeamsState();
    const int64_t askedAt = teams ? teams->GiftRequestTS() : 0;
    // No time on record means that no cooldown is running.
    if (askedAt < 1)
        return 0;
    const int64_t passed = (ClubsBindable::CurrentTsMilliseconds() - askedAt) / 1000;
    // With the default of 240 minutes the cooldown is 14400 seconds. If the player asked 3600500
    // ms ago, 3600 whole seconds have passed and 10800 remain. Once it is over, the result stays
    // at 0 instead of going negative.
    return std::max<int64_t>(0, int64_t(requestCooldownDuration) * 60 - passed);
}

bool ClubChatBindable::IsMyGiftRequestActive() const {
    // A request still being created counts as active, so the button can't offer a second one
    // before the answer. A completed one counts too, as it waits to be redeemed.
    return creatingGiftRequest || std::ranges::any_of(cachedGiftRequests, [this](const Gift &gift) {
               return gift.Meta.CreatedBy == myUserId &&
                      (gift.Attributes.State == "active" || gift.Attributes.State == "completed");
           });
}

void ClubChatBindable::RefreshGiftRequestButtons() {
    const bool isCool = GetGiftRequestCooldownSeconds() < 1;
    const bool canAsk = isCool && !IsMyGiftRequestActive();
    // Exactly one of the two buttons is shown. The cooldown button also stands in when the time is
    // up but a request of the player is still open; its label is then empty.
    giftRequestButton->Host()->SetActive(canAsk);
    giftRequestCooldownButton->Host()->SetActive(!canAsk);
    if (isCool) {
        requestCooldownText->SetText("");
        return;
    }
    // Fills the label at once rather than at the first tick.
    RefreshGiftRequestCooldownTimer();
    SecondTicker::Follow({this, &ClubChatBindable::RefreshGiftRequestCooldownTimer});
}

// Leaves out leading units that are zero, but not those after a larger one: 3725 gives "1hr 2m 5s
// ", 3600 gives "1hr 0m 0s " and 59 gives "59s ". Zero gives an empty text.
static std::string CooldownText(int64_t seconds) {
    const int64_t hours = seconds / 3600;
    const int64_t minutes = seconds / 60 % 60;
    std::string text;
    if (hours > 0)
        text += Format("{0}hr ", hours);
    if (hours > 0 || minutes > 0)
        text += Format("{0}m ", minutes);
    if (seconds > 0)
        text += Format("{0}s ", seconds % 60);
    return text;
}

void ClubChatBindable::RefreshGiftRequestCooldownTimer() {
    // The ticker may still call after the button is gone.
    if (!giftRequestCooldownButton)
        return;
    const int64_t remaining = GetGiftRequestCooldownSeconds();
    requestCooldownText->SetText(CooldownText(remaining));
    // The countdown goes on unless its label is hidden; then the next Setup starts it again.
    if (remaining > 0 && requestCooldownText->IsActiveAndEnabled())
        return;
    SecondTicker::Leave({this, &ClubChatBindable::RefreshGiftRequestCooldownTimer});
    // The time is up, so the request button may return. This doesn't loop, since
    // RefreshGiftRequestButtons returns before calling back here when no cooldown is left.
    if (remaining <= 0)
        RefreshGiftRequestButtons();
}

void ClubChatBindable::OnButtonCooldownRequestGift() {
    // An open request is named before the cooldown, as waiting alone wouldn't let the player ask
    // again.
    const std::string &key =
        IsMyGiftRequestActive() ? alreadyHasActiveRequestTranslateKey : requestCooldownTranslateKey;
    clubsBindable->ShowMessage(Services::Translation()->Translate(key), requestCooldownMessageDuration, false);
}

void ClubChatBindable::OnButtonRequestGift() {
    // Ignores further taps until the creation completes or fails, or CleanUp resets the flag.
    if (std::exchange(creatingGiftRequest, true))
        return;
    CreateGiftRequestsAction &creation = *GetComponent<CreateGiftRequestsAction>();
    // Clears handlers left from an earlier run, so that one answer isn't handled twice.
    DetachFromCreation(creation);
    creation.ActionCompleteCB.Add(Delegate(this, &ClubChatBindable::OnClubCreateGiftRequestActionComplete));
    creation.ActionFailCB.Add(Delegate(this, &ClubChatBindable::OnClubCreateGiftRequestActionFailed));
    creation.SetRequestType(ClubsBindable::Config().giftRequestType);
    creation.SetAmount(ClubsBindable::Config().giftRequestAmount);
    creation.ExecuteAction();
    // Reads creatingGiftRequest, so the cooldown button takes this one's place while the answer is
    // awaited.
    RefreshGiftRequestButtons();
}

void ClubChatBindable::DetachFromCreation(CreateGiftRequestsAction &creation) {
    creation.ActionCompleteCB.Remove(Delegate(this, &ClubChatBindable::OnClubCreateGiftRequestActionComplete));
    creation.ActionFailCB.Remove(Delegate(this, &ClubChatBindable::OnClubCreateGiftRequestActionFailed));
}

void ClubChatBindable::OnClubCreateGiftRequestActionComplete() {
    creatingGiftRequest = false;
    CreateGiftRequestsAction &creation = *GetComponent<CreateGiftRequestsAction>();
    DetachFromCreation(creation);
    // An error in reading the answer or making the row is logged here instead of reaching the
    // action that called back.
    try {
        const Gift created = creation.ClubGiftRequest();
        // Shows the new request without another fetch. It also goes into the cache, so that
        // IsMyGiftRequestActive finds it, and its time starts the cooldown. The buttons are
        // refreshed after both, since they depend on them.
        CreateGiftRequestItem(created);
        cachedGiftRequests.push_back(created);
        clubsBindable->TeamsState()->SetGiftRequestTS(created.Meta.CreatedAt);
        ServiceRef<User>()->ApplyChanges();
        RefreshGiftRequestButtons();
        ScrollRectUtil::SetContentSeen(scrollContainer, false);
        Refresh(1);
    } catch (const std::exception &error) {
        Console::Error(Format("ClubChatBindable OnClubCreateGiftRequestActionComplete caught exception '{0}'",
                              std::string_view(error.what())));
    }
}

void ClubChatBindable::OnClubCreateGiftRequestActionFailed(const std::exception_ptr &ex) {
    creatingGiftRequest = false;
    DetachFromCreation(*GetComponent<CreateGiftRequestsAction>());
    Console::Log(MessageOf(ex));
    // Rebuilds the chat from a new fetch, as a refusal may mean that the list here is out of date,
    // for instance when the player already has a request.
    Setup();
    const auto refusal = ClubsSdk::ClubException::In(ex);
    const bool hasOne = refusal && refusal->Title() == "UserAlreadyHasAnActiveGiftRequestException";
    const std::string &key = hasOne ? alreadyHasActiveRequestTranslateKey : clubsBindable->CheckConnectionKey();
    clubsBindable->ShowMessage(Services::Translation()->Translate(key), requestCooldownMessageDuration, false);
}

// --- The greeting ---

void ClubChatBindable::CheckShowWelcomeMessage() {
    // Clears the flag, so one request for a greeting gives one greeting. RaiseShowChatComplete
    // comes at once without a greeting, otherwise from CreateWelcomeMessage after the effect.
    if (!std::exchange(showWelcomeMessage, false))
        return clubsBindable->RaiseShowChatComplete();
    PlayEffect(Action(this, &ClubChatBindable::CreateWelcomeMessage));
}

void ClubChatBindable::PlayEffect(Action onComplete) {
    // Captures a copy of onComplete, because the effect ends after this method has returned.
    ServiceRef<IUserInterfaceService>()->PlayCanvasEffect(defaultJoinOrCreateClubEffect, [onComplete] {
        ServiceRef<CanvasOverlay>()->HideOverlay(false);
        onComplete();
    });
}

void ClubChatBindable::CreateWelcomeMessage() {
    SceneObject *object = Instantiate(chatMessageItemTemplate.Get(), scrollContainer.Get());
    const auto item = object->GetComponent<ClubChatMessageItem>();
    item->InitializeFromClub(club, Services::Translation()->Translate(welcomeMessageTranslateKey));
    // Registered like the other rows, so the next CleanUp removes the greeting. It isn't made
    // again, since its flag is already cleared.
    activeChatMessages.emplace_back(item);
    destroyOnHide.emplace_back(object);
    clubsBindable->RaiseShowChatComplete();
}

void ClubChatBindable::Describe(TypeDescription<ClubChatBindable> type) {
    using Self = ClubChatBindable;
    // Lists the widgets, templates and settings. What is built while running, such as the cached
    // requests and the routines, isn't listed.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::teamName, &Self::teamIcon, &Self::giftRequestTemplate, &Self::giftRequestMeTemplate,
                &Self::chatMessageItemTemplate, &Self::scrollContainer, &Self::giftRequestButton,
                &Self::giftRequestCooldownButton, &Self::messageButton, &Self::messageText, &Self::_verticalLayoutGroup,
                &Self::scrollRect, &Self::chatCanvas, &Self::welcomeMessageTranslateKey,
                &Self::requestCooldownTranslateKey, &Self::alreadyHasActiveRequestTranslateKey,
                &Self::requestCooldownDuration, &Self::requestCooldownMessageDuration, &Self::requestCooldownText,
                &Self::defaultJoinOrCreateClubEffect>();
}
DESCRIBED_TYPE(ClubChatBindable, "Tarrowby.ClubChatBindable")

}
