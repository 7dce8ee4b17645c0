/*
 * Runs the teams page: picks the view that the animator shows, from the config, the player's
 * level, the age gate and the club user that the service wrapper loads. Bind starts the page
 * through BindSetup, and Unbind ends the retries and removes the handlers that Bind added. The
 * club user may arrive after a view is already open, so late answers are checked before they
 * change it. While loading fails, the stored team record stands in for the answer and RetryGetUser
 * keeps asking. Recommendations and searches run as separate actions whose callbacks open the list
 * of teams.
 */
#include "Game/Teams/ClubsBindable.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Leagues/ILeaguesModel.h"
#include "Game/Leagues/ILeaguesTab.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Teams/Chat/ClubChatBindable.h"
#include "Game/Teams/Guides/TeamsFTUEUiController.h"
#include "Game/Teams/Guides/TeamsLeaguesFTUEUiController.h"
#include "Game/Teams/HubPanels.h"
#include "Game/Teams/Search/SearchClubsAction.h"
#include "Game/UI/Scrolling/ScrollRectUtil.h"
#include "Game/UI/Utilities/LayoutGroupUtil.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;
using ClubsSdk::Club;

// The animator's state for the leagues.
static constexpr std::string_view leagueState = "League_Show";
static constexpr float tabRowHeight = 86;

static Tarrowby::ClubsServiceWrapper &Clubs() { return *ServiceRef<ClubsServiceWrapper>(); }

// The callers treat this refusal as news that the player has no team and clear the stored record.
// After other failures they keep the record.
static bool IsUnknownUser(const std::exception_ptr &error) {
    const auto refusal = ClubsSdk::ClubException::In(error);
    return refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserNotFoundError;
}

// --- Lifecycle ---

// The name of the object that holds the teams screen, for reports of clicks.
static constinit ProcessWide<std::string> teamsRootTemplateName;

void ClubsBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const Transform *parent = GetTransform()->Parent();
    // Without a parent the object's own name serves. The value is shared by the whole process, so
    // the page created last sets it.
    teamsRootTemplateName.Get() = parent ? parent->Name() : Name();
    // The text's parent is the strip behind it, which rises together with the text.
    if (messageText)
        messageToast.SetUp(messageText, messageText->GetTransform()->Parent());
    if (overlayMessageText)
        overlayMessageToast.SetUp(overlayMessageText, overlayMessageText->GetTransform()->Parent());

    // Added on creation and not in Bind, since dragging toward the page and entering the map have
    // to be heard while the page isn't bound. Unbind leaves these handlers in place.
    EventService &events = *Services::Event();
    events.AddEventHandler<MapHudNavDragTowardContext>(this, &ClubsBindable::OnDragTowardPage);
    events.AddEventHandler<EnterGameControllerState>(this, &ClubsBindable::OnEnterState);
    events.AddEventHandler<NetworkOnline>(this, &ClubsBindable::RetryFailed);
    // Connected before this class calls Initialize, so that a refusal of the very first load can
    // already be shown.
    if (ClubsUserSet *users = GetComponent<ClubsUserSet>())
        users->ClubExceptionAction = Delegate(this, &ClubsBindable::ClubsExceptionShowMessage);
}

// Calls OnMapEntered if the map has already been entered, since that may have been before this object was made. Does
// nothing if Bind was called first, as that has set up the page.
void ClubsBindable::OnStart() {
    if (!binded && !Clubs().ErrorGetUserTooEarly)
        OnMapEntered();
}

void ClubsBindable::Bind() {
    // Set before BindSetup, because a failure that is already known can start RetryGetUser from
    // there, and that routine returns at once while the page isn't bound.
    binded = true;
    handlers.Add<OnButtonPressedEvent>(this, &ClubsBindable::OnActionButton);
    // Has an effect only if the page was made after the map was entered. Otherwise OnMapEntered has done this.
    if (ClubsUserSet *users = GetComponent<ClubsUserSet>())
        users->Initialize();
    BindSetup();
    if (!Config().Enabled())
        return;
    CheckLanguage();
    StampVisit();
}

void ClubsBindable::Unbind() {
    for (const Ref<Transform> &tab : postJoinTabs)
        tab->Host()->SetActive(true);
    for (ClubsAction *action : GetComponents<ClubsAction>())
        action->ClearAction();
    handlers.Remove();
    // A stopped routine no longer reaches the line that clears its flag, so the flag is cleared
    // here. Left set, it would block the retries after the next Bind.
    retryGetUser.Stop();
    retryingGetUser = false;
    binded = false;
}

// Hiding the map just stops the routines, so their state is reset here.
void ClubsBindable::OnDisabled() {
    // A toast that still counted as seen would make ShowMessage drop later messages.
    CancelMessage();
    retryingGetUser = false;
}

void ClubsBindable::OnEnterState(EnterGameControllerState &event) {
    if (event.StateName != mapEntryStateName)
        return;
    // OnStart reads this flag to learn whether the map has been entered, so it is cleared for
    // pages that are made later, too.
    Clubs().ErrorGetUserTooEarly = false;
    OnMapEntered();
}

// Can run more than once, from OnStart and on each entry of the map. Initialize ignores the
// repeats, but MapEntrySetup is called every time, even if the page isn't bound.
void ClubsBindable::OnMapEntered() {
    if (ClubsUserSet *users = GetComponent<ClubsUserSet>())
        users->Initialize();
    if (const auto chat = GetComponent<ClubChatBindable>())
        chat->MapEntrySetup();
}

void ClubsBindable::OnDragTowardPage(MapHudNavDragTowardContext &event) {
    // Setup picks the view while the page is still being dragged in.
    if (event.Context == teamsContextIndex)
        Setup();
}

void ClubsBindable::OnActionButton(OnButtonPressedEvent &event) {
    if (event.Context != "LeaveClubAction")
        return;
    Clubs().SetChatNotifications(0);
    Clubs().UpdateNotificationPip();
}

// --- The choice of the view ---

void ClubsBindable::BindSetup() {
    const ClubsConfig &config = Config();
    // The minimum itself is enough: with a minLevel of 20, level 19 gets the unavailable view and
    // level 20 goes on.
    if (!config.Enabled() || config.comingSoon || ServiceRef<User>()->UnlockedLevel() < config.minLevel)
        return ShowUnavailable();
    const auto user = Clubs().CurrentClubUser();
    // Read before the callbacks are attached. Inside them the future is done in any case, so an
    // answer that was there at once couldn't be told from a late one.
    const bool isLate = !user->IsDone();
    // A form or a team's page that was left open is replaced at once by the chat or the join page. Until the service
    // answers, the stored record tells whether the player has a team.
    std::optional<bool> shown;
    if (isLate && !IsAtEntrance())
        ShowChatOrJoin(*(shown = TeamsState()->GetTeamInfo().HasClub()), false);
    // Skips the answer if it agrees with what the stored record has already shown. With shown =
    // true, a user with a team changes nothing, but a user without one leads to
    // ShowChatOrJoin(false, true). An empty shown differs from both true and false, so then the
    // answer is always handled.
    const auto show = [this, isLate, shown](bool hasClub) {
        if (shown != hasClub)
            ShowChatOrJoin(hasClub, isLate);
    };
    const Delegate<void(const ClubUserWrapper &)> onUser(
        this, [show](const ClubUserWrapper &known) { show(known.CurrentClub.has_value()); });
    user->Then(onUser)->Catch({this, [this, show](const std::exception_ptr &error) {
                                   const bool isUnknown = IsUnknownUser(error);
                                   // Has to come before the record is read below, which would
                                   // otherwise still name the old team.
                                   if (isUnknown)
                                       ClearAllTeamsUserData();
                                   // After any other failure the record decides, so a member who
                                   // is offline still gets to the chat. The retry starts once this
                                   // view has been chosen.
                                   show(TeamsState()->GetTeamInfo().HasClub());
                                   if (!isUnknown)
                                       OnExceptionRetryGetUser();
                               }});
}

void ClubsBindable::Setup() {
    // Does less than BindSetup: it sets the tabs and the animator's state, but neither sets up the
    // chat nor asks for recommendations. It also doesn't fall back on the stored record while the
    // user is loading.
    const ClubsConfig &config = Config();
    if (!config.Enabled() || config.comingSoon)
        return ShowUnavailable();
    const auto user = Clubs().CurrentClubUser();
    const bool isLate = !user->IsDone();
    const Delegate<void(const ClubUserWrapper &)> onUser(this, [this, isLate](const ClubUserWrapper &known) {
        if (!MayChangeView(isLate))
            return;
        if (known.CurrentClub)
            ShowPostJoinTabs(true);
        EnterView(known.CurrentClub ? "Chat_Show" : "Join_Show");
    });
    user->Then(onUser)->Catch({this, [this, isLate](const std::exception_ptr &error) {
                                   if (!IsUnknownUser(error))
                                       return OnExceptionRetryGetUser();
                                   // Done even if the view may not change, since the record is
                                   // outdated whatever is on the screen.
                                   ClearAllTeamsUserData();
                                   if (MayChangeView(isLate) && !IsCurrentOrNextStateName("Join_Show"))
                                       SetAnimatorTrigger("Join_Show");
                               }});
}

void ClubsBindable::ProcessClubUser(const ClubUserWrapper &user) {
    // The answer is passed on as not late, however long ReprocessClubUser had to wait for it.
    ShowChatOrJoin(user.CurrentClub.has_value(), false);
}

void ClubsBindable::ShowChatOrJoin(bool hasClub, bool isLate) {
    // If the view has to stay, a player without a team still gets recommendations loaded. Their
    // callback opens the list only at the entrance, so an open form isn't disturbed.
    if (MayChangeView(isLate))
        hasClub ? ShowChat(false) : ShowJoin();
    else if (!hasClub)
        RecommendTeams();
}

void ClubsBindable::ReprocessClubUser() {
    // A failure is just logged here. It neither starts a retry nor changes the view.
    Clubs()
        .CurrentClubUser()
        ->Then(Delegate(this, &ClubsBindable::ProcessClubUser))
        ->Catch([](const std::exception_ptr &error) { Console::Log(MessageOf(error)); });
}

// Players who are old enough hear that there will be teams.
void ClubsBindable::ShowUnavailable() {
    const ServiceRef<IAgeGateService> gate;
    // Without an age gate service the player counts as old enough, so only a gate that refuses
    // leads to the underage view.
    if (!gate || gate->UnderAgePermission(AgePermission::ClubsTeams))
        ShowComingSoon();
    else
        ShowUnderage();
}

void ClubsBindable::EnterView(std::string_view state) {
    // Repeated requests for the same view, as from Setup and then BindSetup, neither set the
    // trigger again nor clean up the leagues again.
    if (IsCurrentOrNextStateName(state))
        return;
    LeaveLeagues();
    SetAnimatorTrigger(state);
}

void ClubsBindable::LeaveLeagues() {
    // A trigger for the leagues that is set but not yet used could otherwise bring them up after
    // the view that is about to be shown.
    ResetAnimatorTrigger(leagueState);
    LeaguesLeaderboardCleanUp();
}

void ClubsBindable::LeaguesLeaderboardCleanUp() {
    if (const auto standings = leaguesComponents ? leaguesComponents->GetComponent<ILeaguesStandings>() : nullptr)
        standings->CleanUp();
}

void ClubsBindable::RecommendTeams() {
    // The panel is registered before the action runs, as the answer may come at once.
    // OnRecommendClubActionComplete and OnRecommendClubActionFail unregister it again.
    if (const auto search = GetComponent<IClubSearchPanel>())
        search->RegisterActionSearchComplete();
    ExecuteRecommendClubAction(nullptr);
}

void ClubsBindable::ShowJoin() {
    EnterView("Join_Show");
    RecommendTeams();
    OnShowJoin.Raise();
}

void ClubsBindable::ShowChat(bool showWelcomeMsg) {
    ShowPostJoinTabs(true);
    EnterView("Chat_Show");
    SetUpChat(showWelcomeMsg);
}

void ClubsBindable::SetUpChat(bool showWelcomeMsg) {
    if (const auto chat = GetComponent<ClubChatBindable>()) {
        // Set first, so that the choice is in place when Setup runs.
        chat->SetShowWelcomeMessage(showWelcomeMsg);
        chat->Setup();
    }
}

void ClubsBindable::CloseChat() {
    if (const auto chat = GetComponent<ClubChatBindable>())
        chat->Close();
}

void ClubsBindable::ShowUnderage() {
    LeaveLeagues();
    if (!IsCurrentOrNextStateName("Underage_Show"))
        SetAnimatorTrigger("Underage_Show");
}

void ClubsBindable::ShowComingSoon() {
    const int32_t minLevel = Config().minLevel;
    // With a minLevel of 20, a player at level 12 gets the text that names level 20. A player at
    // level 25 can be here because the teams are switched off or marked as coming soon, and gets
    // the general text.
    comingSoonText->SetText(ServiceRef<User>()->UnlockedLevel() < minLevel
                                ? Services::Translation()->Translate(comingSoonKey, minLevel)
                                : Services::Translation()->Translate("clubs_none_now"));
    LeaveLeagues();
    if (!IsCurrentOrNextStateName("ComingSoon_Show"))
        SetAnimatorTrigger("ComingSoon_Show");
}

// --- Tabs ---

void ClubsBindable::ShowPostJoinTabs(bool showTabs) {
    // Lowers the upper edge of the team info to make room for the tabs: the offset is (0, -86)
    // with them and (0, 0) without.
    if (teamInfoTransform)
        teamInfoTransform->SetOffsetMax({0, showTabs ? -tabRowHeight : 0});
    for (const Ref<Transform> &tab : postJoinTabs)
        tab->Host()->SetActive(showTabs);
    // CanShowTeamsFtue is called in any case, since it also ends the guide for players who need none.
    const bool isGuided = CanShowTeamsFtue();
    const ILeaguesModel *leagues = LeaguesModel();
    const bool hasLeagues = leaguesComponents && leaguesComponents->GetComponent<ILeaguesTab>();
    // The leagues tab needs an active league and must wait for the guide. Even with showTabs and
    // an active league it stays hidden while isGuided is true.
    ShowPostJoinLeaguesTab(hasLeagues && leagues && leagues->IsActive() && showTabs && !isGuided);
}

void ClubsBindable::ShowPostJoinLeaguesTab(bool show) {
    if (postJoinLeaguesTabs)
        postJoinLeaguesTabs->Host()->SetActive(show);
}

// Unlike ShowChat, this uses a trigger of its own and sets it whatever the current state is. Like
// the handlers of the other two tabs, it cleans up the tabs that are left.
void ClubsBindable::OnShowChatTabClicked(bool showWelcomeMsg) {
    ShowPostJoinTabs(true);
    SetAnimatorTrigger("Chat_Show_Tab");
    SetUpChat(showWelcomeMsg);
    if (const auto info = GetComponent<IClubInfoPanel>())
        info->CleanUp();
    LeaguesLeaderboardCleanUp();
}

void ClubsBindable::OnInfoTabClicked() {
    CloseChat();
    LeaguesLeaderboardCleanUp();
}

void ClubsBindable::OnShowLeaguesTabClicked() {
    CloseChat();
    if (const auto info = GetComponent<IClubInfoPanel>())
        info->CleanUp();
    OnShowLeagues.Raise();
}

void ClubsBindable::OnForceLeaguesRefresh() {
    LeaguesLeaderboardCleanUp();
    if (const auto tab = leaguesComponents ? leaguesComponents->GetComponent<ILeaguesTab>() : nullptr)
        tab->OnShowLeaguesTabClicked(true);
}

void ClubsBindable::OnSearchTabPress() {
    SetAnimatorTrigger("Search_Show");
    if (const auto search = GetComponent<IClubSearchPanel>())
        search->RegisterActionSearchComplete();
    // Withdraws a trigger that an answer or a button may have set just before, so that the list
    // doesn't replace the search view right after it opens.
    ResetAnimatorTrigger("SearchList_Show");
}

void ClubsBindable::OnSearchTab_SearchButtonPress() {
    // Hidden until RefreshScrollContainer has laid out the content and scrolled to its start,
    // which makes it visible again.
    ScrollRectUtil::SetContentSeen(preJoinScrollContainer, false);
    if (!IsCurrentOrNextStateName("SearchList_Show"))
        SetAnimatorTrigger("SearchList_Show");
}

void ClubsBindable::OnSearchTab_ShowButtonPress() { OnSearchTab_SearchButtonPress(); }

void ClubsBindable::CreateTabShow() {
    if (const auto form = GetComponent<IClubCreatePanel>())
        form->Setup();
    SetAnimatorTrigger("Create_Show");
}

void ClubsBindable::EditTeamShow() {
    if (const auto form = GetComponent<IClubsEditPanel>()) {
        form->Setup();
        form->Refresh();
    }
    SetAnimatorTrigger("EditTeam_Show");
}

void ClubsBindable::ShowEnterTeamName() {
    if (const auto form = GetComponent<IClubEnterTeamNamePanel>())
        form->Setup();
    SetAnimatorTrigger("TeamName_Show");
}

// --- The animator ---

void ClubsBindable::SetAnimatorTrigger(std::string_view trigger) { animator->SetTrigger(trigger); }
void ClubsBindable::ResetAnimatorTrigger(std::string_view trigger) { animator->ResetTrigger(trigger); }
bool ClubsBindable::IsCurrentOrNextStateName(std::string_view stateName) const {
    return animator->CurrentState().name == stateName;
}
void ClubsBindable::AnimatorReset() {
    if (animator)
        animator->Rebind();
}

// --- The player's club user ---

void ClubsBindable::OnExceptionRetryGetUser() {
    // Allows one retry at a time and none during the cool-down. If a retry began at 100000 ms and
    // the cool-down were 5000 ms, calls up to and including 105000 would be ignored.
    if (retryingGetUser || getUserSeasonsCoolDown >= CurrentTsMilliseconds())
        return;
    retryGetUser = StartRoutine(RetryGetUser(0));
}

// Returns false while a form, a team's page or the leagues are open.
bool ClubsBindable::IsAtEntrance() const {
    // "" stands for an animator without a state, as before the page is first shown.
    constexpr std::string_view views[] = {"",          "Nothing",     "Underage_Show",   "ComingSoon_Show",
                                          "Join_Show", "Search_Show", "SearchList_Show", "Chat_Show"};
    return std::ranges::any_of(views, [this](std::string_view view) { return IsCurrentOrNextStateName(view); });
}

void ClubsBindable::RetryFailed() {
    if (!binded)
        return;
    // The running retry may be in a long pause between two attempts. As the network is back, it is
    // replaced by one that waits only briefly.
    if (retryingGetUser) {
        // Waits, since the player may still be signing in.
        constexpr float login = 2;
        retryGetUser.Stop();
        // RetryGetUser returns at once if this flag is set, so it must be cleared before the new
        // routine starts.
        retryingGetUser = false;
        retryGetUser = StartRoutine(RetryGetUser(login));
    } else if (const auto chat = GetComponent<ClubChatBindable>(); chat && chat->HasFailed()) {
        chat->Setup();
    }
}

Routine ClubsBindable::RetryGetUser(float wait) {
    if (retryingGetUser || !binded)
        co_return;
    // Counted from the start of the routine, so the wait below is part of the cool-down.
    getUserSeasonsCoolDown = CurrentTsMilliseconds() + MinGetUserSeasonsCoolDown;
    retryingGetUser = true;
    co_await WaitForSeconds(wait);

    const auto user = Clubs().RetryCurrentClubUser();
    co_await user;
    // Cleared before the result is handled, because the next RetryGetUser below tests it, and so
    // does a failure reported by BindSetup.
    retryingGetUser = false;
    if (!user->Exception()) {
        // An open form or team page is left alone. The loaded user is then used the next time a
        // view is chosen.
        if (IsAtEntrance())
            BindSetup();
        co_return;
    }
    if (IsUnknownUser(user->Exception()))
        ClearAllTeamsUserData();
    // Follows every failure, including an unknown user, and starts the routine directly, so the
    // cool-down isn't tested. The chain ends with a successful load, with Unbind or when the page
    // is hidden.
    retryGetUser = StartRoutine(RetryGetUser(timedOutGetUserRetryDuration));
}

void ClubsBindable::StampVisit() {
    const Delegate<void(const ClubUserWrapper &)> onUser(this, [this](const ClubUserWrapper &user) {
        if (!user.CurrentClub)
            return;
        SetClubsLoginTimestamp();
        Clubs().RefreshUserData();
    });
    // Has no handler for failures, since BindSetup waits for the same user and deals with them.
    Clubs().CurrentClubUser()->Then(onUser);
}

void ClubsBindable::SetClubsLoginTimestamp() {
    // The unit is days, unlike the milliseconds of the cool-down.
    Clubs().ChangeUserLastLogin(ToText(DateTimeUtil::GetUnixTimeSpan().TotalDays()));
}

void ClubsBindable::CheckLanguage() {
    const std::string language = GetDeviceLanguage();
    // The team takes over the language of its leader's device. If the team has "en" and the
    // leader's device "de", it becomes "de", while another member with "de" changes nothing.
    // Without the test of the rank, members with different languages would keep switching it back
    // and forth.
    Clubs().CurrentClubUser()->Then([language](const ClubUserWrapper &user) {
        if (!user.CurrentClub || user.CurrentClub->Language == language)
            return;
        const auto member = user.CurrentClub->Users.find(user.UserId);
        if (member != user.CurrentClub->Users.end() && member->second.Rank == ClubsSdk::UserRank::Leader)
            Clubs().ChangeLanguage(language);
    });
}

// --- Team data ---

void ClubsBindable::UpdateTeamInfo(const std::optional<Club> &club, const std::string &userId) {
    // Changes the stored record in place, and ApplyChanges must follow the writing to cover it.
    Clubs().WriteTeam(TeamsState()->GetTeamInfo(), club, userId);
    ServiceRef<User>()->ApplyChanges();
}

void ClubsBindable::ClearAllTeamsUserData() {
    // The id and the size are set apart from the team info. They come first, so that the
    // ApplyChanges in UpdateTeamInfo covers them as well.
    TeamsState()->SetClubId("");
    TeamsState()->SetClubSize(0);
    UpdateTeamInfo(std::nullopt, "");
    if (ILeaguesModel *leagues = LeaguesModel())
        leagues->ClearStates();
}

void ClubsBindable::ClubToTeamInfo(const Club &club, const std::string &userId) {
    // Fills the record from GetClubToTeamInfo instead of the player's stored one, so no
    // ApplyChanges follows.
    Clubs().WriteTeam(GetClubToTeamInfo(), club, userId);
}

// --- Messages ---

void ClubsBindable::ShowMessage(std::string_view message, float duration, bool overlay) {
    // Both toasts share one turn. A message that comes while either is seen is dropped and not
    // queued, so of two quick failures only the first is shown.
    if (!messageToast.IsSeen() && !overlayMessageToast.IsSeen())
        (overlay ? overlayMessageToast : messageToast).Show(message, messageTweenY, duration);
}

void ClubsBindable::CancelMessage() {
    messageToast.Cancel();
    overlayMessageToast.Cancel();
}

void ClubsBindable::ShowMessageOperationFailed(float duration, bool overlay) {
    ShowMessage(Services::Translation()->Translate(opFailedKey), duration, overlay);
}
void ClubsBindable::CheckConnectionShowMessage(bool overlay) {
    ShowMessage(Services::Translation()->Translate(checkConnectionKey), SHOW_MSG_3S, overlay);
}
void ClubsBindable::ShowExceptionMessage(const std::exception_ptr &ex, bool overlay) {
    if (IsTimeoutOnlyException(ex))
        ShowMessageOperationFailed(1, overlay);
    else
        CheckConnectionShowMessage(overlay);
}
void ClubsBindable::ShowServerConnectMessage() {
    // Borrows the text of the coming-soon view without switching to that view. The next
    // ShowComingSoon overwrites it.
    comingSoonText->SetText(Services::Translation()->Translate(serverConnectKey));
}

// --- Finding a team ---

void ClubsBindable::ExecuteRecommendClubAction(RecommendClubsAction *action) {
    // Kept in a field, because the callbacks and ExecuteSearchClubAction need the same action
    // later to remove the handlers from it. Null stands for the action on this object.
    recommendClubsAction = action ? action : GetComponent<RecommendClubsAction>();
    if (!recommendClubsAction)
        return;
    // Recommendations can be requested again before the last answer has come. AddOnce keeps that
    // from adding a second handler, which would treat one answer twice.
    AddOnce(recommendClubsAction->SearchCompleteCB, {this, &ClubsBindable::OnRecommendClubActionComplete});
    AddOnce(recommendClubsAction->ActionFailCB, {this, &ClubsBindable::OnRecommendClubActionFail});
    recommendClubsAction->ExecuteAction();
}

void ClubsBindable::ExecuteSearchClubAction(SearchClubsAction *action) {
    searchClubsAction = action;
    if (!action)
        return Console::Log("searchClubsAction is null");
    // Ignores a recommendation that is still on its way.
    if (recommendClubsAction) {
        recommendClubsAction->SearchCompleteCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionComplete));
        recommendClubsAction->ActionFailCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionFail));
    }
    AddOnce(action->SearchCompleteCB, {this, &ClubsBindable::OnSearchClubActionComplete});
    AddOnce(action->ActionFailCB, {this, &ClubsBindable::OnSearchClubActionFail});
    action->ExecuteAction();
}

void ClubsBindable::OnRecommendClubActionComplete(const std::vector<ClubsSdk::ClubInfo> &) {
    // Success and failure exclude each other, so both handlers are removed whichever comes. The
    // teams themselves aren't used here, only the fact that they have arrived.
    recommendClubsAction->SearchCompleteCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionComplete));
    recommendClubsAction->ActionFailCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionFail));
    if (const auto search = GetComponent<IClubSearchPanel>())
        search->UnregisterActionSearchComplete();
    // The player may have opened a form or a team's page in the meantime, which the list must not
    // replace.
    if (IsAtEntrance())
        OnSearchTab_SearchButtonPress();
}

void ClubsBindable::OnRecommendClubActionFail(const std::exception_ptr &ex) {
    recommendClubsAction->SearchCompleteCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionComplete));
    recommendClubsAction->ActionFailCB.Remove(Delegate(this, &ClubsBindable::OnRecommendClubActionFail));
    if (const auto search = GetComponent<IClubSearchPanel>())
        search->UnregisterActionSearchComplete();
    ShowExceptionMessage(ex, false);
}

void ClubsBindable::OnSearchClubActionComplete(const std::vector<ClubsSdk::ClubInfo> &) {
    searchClubsAction->SearchCompleteCB.Remove(Delegate(this, &ClubsBindable::OnSearchClubActionComplete));
    searchClubsAction->ActionFailCB.Remove(Delegate(this, &ClubsBindable::OnSearchClubActionFail));
    // Same rule as for recommendations: a result that comes after the player has moved on doesn't
    // pull him back to the list.
    if (IsAtEntrance())
        OnSearchTab_SearchButtonPress();
}

void ClubsBindable::OnSearchClubActionFail(const std::exception_ptr &ex) {
    searchClubsAction->SearchCompleteCB.Remove(Delegate(this, &ClubsBindable::OnSearchClubActionComplete));
    searchClubsAction->ActionFailCB.Remove(Delegate(this, &ClubsBindable::OnSearchClubActionFail));
    Console::Log(MessageOf(ex));
    ShowExceptionMessage(ex, false);
}

// --- Helpers ---

void ClubsBindable::RefreshScrollContainer(LayoutGroup *group, ScrollView *scroll) {
    if (!group || !scroll)
        return;
    // The size must be right before the scroll position is set. The content stays hidden until the
    // callback, so the player doesn't see it jump. The container hidden is preJoinScrollContainer,
    // whichever scroll view is passed in.
    LayoutGroupUtil::RefreshLayoutGroupSize(*group, true);
    ScrollRectUtil::SetContentSeen(preJoinScrollContainer, false);
    ScrollRectUtil::SetScrollPosition(0, scroll->Viewport(), group, true, Action(this, [this] {
                                          ScrollRectUtil::SetContentSeen(preJoinScrollContainer, true);
                                      }));
}

void ClubsBindable::ShowLoadingIcon(Transform *icon, bool show, Transform *parent) {
    if (!icon)
        return;
    if (parent)
        icon->SetParent(parent, false);
    icon->Host()->SetActive(show);
}

std::string ClubsBindable::StripSpacesForValidation(std::string_view input) const {
    std::string stripped(input);
    // Removes plain spaces only, also those inside the name: "My Team" becomes "MyTeam". Other
    // white space stays.
    if (Config().stripSpacesForNameValidation)
        std::erase(stripped, ' ');
    return stripped;
}

bool ClubsBindable::CanRedeemCurrency(std::string_view currencyType, int32_t amount) {
    const auto hearts =
        dynamic_cast<Hearts *>(ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(currencyType));
    // Currencies other than hearts have no limit here.
    if (!hearts)
        return true;
    // With at most 5 hearts, a player who has 4 can take 1 but not 2. A player with no hearts
    // passes this test whatever the amount is.
    if (hearts->Quantity() > 0 && hearts->Quantity() + amount > hearts->MaxHearts())
        return false;
    const ITimeboxService::Timebox unlimited = ServiceRef<ITimeboxService>()->GetEvent("UnlimitedLives");
    // While unlimited lives are running, hearts are refused until less than 1 is left of the time,
    // in the unit of GetUnixTime.
    return !unlimited->IsActive() || unlimited->EndTime() - DateTimeUtil::GetUnixTime() < 1;
}

bool ClubsBindable::CanShowTeamsFtue() const {
    const Teams &teams = *TeamsState();
    // The order matters: TrySkipFTUE can end the guide, and if it does, no request is checked any
    // more.
    return !TeamsFTUEUiController::TrySkipFTUE(teams, Config()) &&
           TeamsFTUEUiController::IsFTUERequestValid(teams, Config(), TeamsFTUEUiController::PROCESS_IN_TEAM);
}

void ClubsBindable::OnAdHocButtonClickedForTracking(const Button &button) {
    AppItemClickedEvent event;
    event.itemID = teamsRootTemplateName.Get();
    event.Identifier = ClickIdentifierOf(button);
    Services::Event()->Dispatch(event);
}

std::string ClubsBindable::GetDeviceLanguage() {
    const ServiceRef<TranslationService> translation;
    // Takes the first two letters of the locale, so "pt-BR" gives "pt". A missing service or a
    // shorter locale leads to the default language.
    const std::string language = translation ? translation->CurrentLocale().substr(0, 2) : "";
    return language.size() == 2 ? language : std::string(DEFAULT_LANGUAGE);
}

bool ClubsBindable::IsTimeoutOnlyException(const std::exception_ptr &ex) {
    using namespace Kelvane::CommonSdk;
    // An error that matches both types counts as offline, so the player is told to check the
    // connection and not that the operation failed.
    return IsFailureOf<HttpServiceTimeoutException>(ex) && !IsFailureOf<HttpServiceOfflineException>(ex);
}

// Can be null if there are no leagues, so callers have to test the result.
ILeaguesModel *ClubsBindable::LeaguesModel() { return FindFirstAchievement<ILeaguesModel>(); }

Teams *ClubsBindable::TeamsState() const { return ServiceRef<User>()->GetComponent<Teams>(); }
const ClubsConfig &ClubsBindable::Config() { return *Services::Config()->Get<ClubsConfig>(); }
int64_t ClubsBindable::CurrentTsMilliseconds() { return DateTimeUtil::GetUnixTimeInMilliseconds(); }

void ClubsBindable::Describe(TypeDescription<ClubsBindable> type) {
    using Self = ClubsBindable;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::animator, &Self::_verticalLayoutGroup, &Self::scrollRect, &Self::preJoinScrollContainer,
                &Self::postJoinTabs, &Self::teamInfoTransform, &Self::leaguesComponents, &Self::postJoinLeaguesTabs,
                &Self::leaguesFtueController, &Self::messageText, &Self::overlayMessageText, &Self::comingSoonText,
                &Self::dummyText, &Self::messageTweenY, &Self::checkConnectionKey, &Self::serverConnectKey,
                &Self::comingSoonKey, &Self::opFailedKey, &Self::teamsContextIndex, &Self::mapEntryStateName,
                &Self::timedOutGetUserRetryDuration>()
        .Methods<&Self::BindSetup, &Self::RetryFailed, &Self::OnShowChatTabClicked, &Self::OnSearchTabPress,
                 &Self::OnSearchTab_ShowButtonPress, &Self::CreateTabShow, &Self::EditTeamShow,
                 &Self::ShowEnterTeamName, &Self::ShowServerConnectMessage, &Self::SetAnimatorTrigger>();
}
DESCRIBED_TYPE(ClubsBindable, "Tarrowby.ClubsBindable")

}
