/*
 * Shows one team with its members and offers the buttons that suit the player. A search result,
 * the player's own club and the stored team all end up as a TeamInfo in Setup, which writes the
 * labels and rebuilds the rows; Refresh then asks for the current user and sets the buttons. A
 * fetch of a team to show remembers viewNumber, and its answer is dropped if the number has
 * changed since. Setup clears the club and raises that number, so the club must be stored after
 * Setup and before Refresh.
 */
#include "Game/Teams/Info/ClubInfoBindable.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Profile/PlayerNameComponent.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/Teams/Info/ClubLeaveBindable.h"
#include "Game/Teams/Info/ClubsMemberInfoBindable.h"
#include "Game/Teams/RowsInTurn.h"
#include "Game/Teams/Settings/ClubSettingsActions.h"
#include "Game/Teams/Settings/ClubTextActions.h"
#include "Game/Teams/TeamIcons.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using ClubsSdk::Club;
using ClubsSdk::JoinPermissionType;
using ClubsSdk::UserRank;

static const ClubsConfig &Limits() { return *Services::Config()->Get<ClubsConfig>(); }
static std::string Translated(std::string_view key) { return Services::Translation()->Translate(key); }

// A label that isn't assigned is passed over, so callers needn't check. Show does the same for
// buttons.
static void Write(const Ref<Label> &label, std::string_view text) {
    if (label)
        label->SetText(text);
}

static void Show(const Ref<Transform> &button, bool show) {
    if (button)
        button->Host()->SetActive(show);
}

// Ranks are compared by number: SuperAdmin itself and whatever has a lower number may edit.
static bool MayEdit(int32_t rank) { return rank <= int32_t(UserRank::SuperAdmin); }

void ClubInfoBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Hub() dereferences this without a check, so it has to be set before anything else here runs.
    // The actions below are optional, and a missing one just leaves its callback unconnected.
    clubsBindable = GetComponent<ClubsBindable>();
    if (auto *join = GetComponent<JoinClubAction>()) {
        join->ActionCompleteCB.Add(Action(this, &ClubInfoBindable::OnJoined));
        join->ActionFailCB.Add(Delegate(this, &ClubInfoBindable::OnJoinFailed));
    }
    if (auto *leave = GetComponent<LeaveClubAction>())
        leave->ActionFailCB.Add(Delegate(this, &ClubInfoBindable::OnLeaveFailed));
    if (auto *icon = GetComponent<SetClubIconAction>())
        icon->ActionCompleteCB.Add(Action(this, &ClubInfoBindable::OnIconChanged));
    if (auto *name = GetComponent<SetClubNameAction>())
        name->ActionCompleteCB.Add(Action(this, &ClubInfoBindable::OnNameChanged));
    if (auto *text = GetComponent<SetClubDescriptionAction>())
        text->ActionCompleteCB.Add(Action(this, &ClubInfoBindable::OnDescriptionChanged));
    if (auto *message = GetComponent<SetClubDailyMessageAction>())
        message->ActionCompleteCB.Add(Action(this, &ClubInfoBindable::OnDailyMessageChanged));
}

// --- Loading the team ---

void ClubInfoBindable::Setup(const ClubsSdk::ClubInfo &info, Action onCompleted, Action onFailed, bool showTabs) {
    // Until the team has arrived it isn't known what the player can do with it, so these buttons
    // stay hidden. Refresh brings back the right ones.
    for (const Ref<Transform> &button : {editButton, joinButton, leaveButton, backButton})
        Show(button, false);
    Hub().ShowPostJoinTabs(showTabs);
    if (auto *join = GetComponent<JoinClubAction>())
        join->SetJoinClubId(info.Id);

    ShowLoadingIcon(true);
    // Raising the number makes earlier requests stale. If the player picks team A and then team B,
    // with numbers 4 and 5, the answer for A finds 5 instead of its 4 and is ignored. Neither
    // onCompleted nor onFailed is called for it.
    const uint32_t number = ++viewNumber;
    const Delegate<void(const Club &)> onFetched(this, [this, number, onCompleted](const Club &fetched) {
        if (number != viewNumber)
            return;
        onCompleted();
        // This also hides the loading icon, since the Setup inside it calls CleanUp. The failure
        // path doesn't get there and hides the icon itself.
        ShowClub(fetched, "");
    });
    const Delegate<void(const std::exception_ptr &)> onRefused(this,
                                                               [this, number, onFailed](const std::exception_ptr &) {
                                                                   if (number != viewNumber)
                                                                       return;
                                                                   ShowLoadingIcon(false);
                                                                   onFailed();
                                                                   Hub().CheckConnectionShowMessage(false);
                                                                   Hub().ReprocessClubUser();
                                                               });
    const auto answer = ServiceRef<ClubsServiceWrapper>()->GetClub(info.Id);
    answer->Then(onFetched);
    answer->Catch(onRefused);
}

// Takes the player's club from the service, and falls back on the stored team if that request
// fails. The number is taken before the request, so that another tab or team chosen meanwhile wins
// over this answer. The panel is brought up even when the user has no club.
void ClubInfoBindable::OnInfoTabClicked() {
    const uint32_t number = ++viewNumber;
    const Delegate<void(const ClubUserWrapper &)> onLoaded(this, [this, number](const ClubUserWrapper &user) {
        if (number != viewNumber)
            return;
        if (user.CurrentClub)
            ShowClub(*user.CurrentClub, user.UserId);
        Hub().SetAnimatorTrigger("Info_Show");
    });
    const Delegate<void(const std::exception_ptr &)> onFailed(this, [this, number](const std::exception_ptr &error) {
        if (number == viewNumber)
            ShowStoredTeam(error);
    });
    const auto user = ServiceRef<ClubsServiceWrapper>()->CurrentClubUser();
    user->Then(onLoaded);
    user->Catch(onFailed);
    Hub().OnInfoTabClicked();
}

// The error is shown only if there is no stored team to put in its place. This way the panel still
// has something to show when the service can't be reached. The club stays empty here, so the
// buttons can't rely on it.
void ClubInfoBindable::ShowStoredTeam(const std::exception_ptr &error) {
    const Teams::TeamInfo stored = Hub().TeamsState()->GetTeamInfo();
    if (!stored.HasClub())
        return Hub().ShowExceptionMessage(error, false);
    Setup(stored);
    Refresh();
    Hub().SetAnimatorTrigger("Info_Show");
}

void ClubInfoBindable::RefreshClubInfo() {
    // Takes the number as it is without raising it: this refresh cancels nothing, but is itself
    // dropped once the panel is asked for something else. If the request fails, the panel keeps
    // what it shows.
    const Delegate<void(const ClubUserWrapper &)> onLoaded(
        this, [this, number = viewNumber](const ClubUserWrapper &user) {
            if (number == viewNumber && user.CurrentClub && !user.CurrentClub->Id.empty())
                ShowClub(*user.CurrentClub, user.UserId);
        });
    ServiceRef<ClubsServiceWrapper>()->CurrentClubUser()->Then(onLoaded);
}

void ClubInfoBindable::ShowClub(const Club &shown, const std::string &viewer) {
    Hub().ClubToTeamInfo(shown, viewer);
    Setup(Hub().GetClubToTeamInfo());
    // Has to follow Setup, which resets the club, and precede Refresh, whose buttons depend on the
    // club's permission and number of users.
    club = shown;
    Refresh();
}

// --- Team details ---

void ClubInfoBindable::Setup(const Teams::TeamInfo &team) {
    club.reset();
    const Dictionary members = team.Users();
    if (nameText && !team.Name().empty())
        nameText->SetText(ClubsNameUtil::GetClubName(nameText.Get(), team.Id(), team.Name()));
    ShowOwner(team, members);
    // A capacity below 1 counts as not set, and the configured maximum is used. With 12 members, a
    // capacity of 0 and a maximum of 50, the label reads 12/50.
    const int32_t capacity = team.MaxCapacity() >= 1 ? team.MaxCapacity() : Limits().maxClubCapacity;
    Write(memberCount, Format("{0}/{1}", members.Count(), capacity));

    switch (const auto permission = JoinPermissionType(team.JoinPermission())) {
    case JoinPermissionType::Public:
        Write(privacy, Translated("clubs_privacy_public"));
        break;
    case JoinPermissionType::Protected:
        Write(privacy, Translated("clubs_privacy_protected"));
        break;
    case JoinPermissionType::Private:
        Write(privacy, Translated("clubs_privacy_private"));
        break;
    // A permission without a text of its own is shown by its untranslated name, so the label
    // doesn't keep the text of the team before.
    default:
        Write(privacy, NameOf(permission));
    }
    Write(activityLevel, Translated(Activity(members)));
    Write(description, team.Description());
    Write(dailyMessage, team.Motto());

    // Removes the old rows before new ones are made, and raises viewNumber. The picture's callback
    // below must take its number after this call, or it would never match and the picture would
    // not appear.
    CleanUp();
    Setup(team, members);
    // Shows the team's picture once it has loaded, unless another team is shown by then.
    TeamIcons::Load(team.Image(), true, {this, [this, number = viewNumber](Sprite *sprite) {
                                             if (teamIcon && number == viewNumber)
                                                 teamIcon->SetSprite(sprite);
                                         }});
}

// Names the creator as long as he is still a member. If he has left, the first member found with
// the rank of Leader is named instead, and if there is none, the name stays empty after the
// prefix.
void ClubInfoBindable::ShowOwner(const Teams::TeamInfo &team, const Dictionary &members) {
    if (!ownerName)
        return;
    std::string owner = team.CreatedBy();
    if (!members.Has(owner)) {
        owner.clear();
        for (const auto &[id, member] : members) {
            if (owner.empty() && team.GetTeamMemberUser(std::string(id)).Rank() == int32_t(UserRank::Leader))
                owner = id;
        }
    }
    ownerName->SetNamePrefix(Translated(ownerTranslateKey) + ": ");
    if (owner.empty())
        ownerName->SetupWithText("");
    else
        ownerName->SetupWithPlayerId(owner);
}

// Rates the team by the share of members who were here lately and returns the key of the text.
// Only members with a readable last login count. With 3 of 8 active the share is 37.5, cut to 37;
// limits of 60 and 30 make that medium. A share equal to a limit falls into the level below it,
// and a team with no known login at all is rated high.
std::string ClubInfoBindable::Activity(const Dictionary &members) const {
    const ClubsConfig &config = Limits();
    const double now = DateTimeUtil::GetUnixTimeSpan().TotalDays();
    int32_t known = 0, active = 0;
    for (const auto &[id, member] : members) {
        const Dictionary data = MemberUser(members, std::string(id)).Data();
        const Value *visit = data.Find(ClubsServiceWrapper::LastLoginKey);
        // The login is stored as text and counted in days since the Unix epoch, like the current
        // time above. Text that isn't a number leaves the member out of both counts.
        const auto day = visit && visit->IsText() ? TryConvert<double>(*visit) : std::nullopt;
        if (!day)
            continue;
        ++known;
        // Adds 1 or 0. With a limit of 7 days, a login on day 20000.5 still counts at 20007.5, but
        // no later.
        active += now - *day <= config.recentActiveLimitInDays;
    }
    const auto share = known > 0 ? int32_t(float(active) / float(known) * 100) : 0;
    if (known == 0 || share > config.clubActivityLimitHighPct)
        return "clubs_activity_high";
    return share > config.clubActivityLimitMediumPct ? "clubs_activity_medium" : "clubs_activity_low";
}

// --- The members ---

bool ClubInfoBindable::MemberUserUnlockedLevelComparer::operator()(const MemberUser &left,
                                                                   const MemberUser &right) const {
    // The level is negated so that the highest comes first, and false sorts before true. A leader
    // on level 40 gives (-40, false) and comes before a member with (-40, true), but a member on
    // level 41 comes before both.
    const auto keyOf = [](const MemberUser &member) {
        return std::pair(-MemberNumber(member, ClubsServiceWrapper::UnlockedLevelKey),
                         member.Rank() != int32_t(UserRank::Leader));
    };
    return keyOf(left) < keyOf(right);
}

void ClubInfoBindable::Setup(const Teams::TeamInfo &team, const Dictionary &members) {
    std::vector<std::pair<std::string, MemberUser>> sorted;
    for (const auto &[id, member] : members)
        sorted.emplace_back(id, team.GetTeamMemberUser(std::string(id)));
    std::ranges::stable_sort(sorted, MemberUserUnlockedLevelComparer(), &std::pair<std::string, MemberUser>::second);
    // Read before the call below, because the list is moved into the lambda there and the order in
    // which arguments are evaluated isn't fixed.
    const size_t count = sorted.size();
    // The routine is kept so that CleanUp can stop it before all rows are made. The lambda owns
    // the sorted list, which therefore lives as long as the routine needs it.
    makingRows = StartRoutine(RowsInTurn::Make(
        count, [this, sorted = std::move(sorted)](size_t i) { Setup(sorted[i].second, sorted[i].first, int32_t(i)); }));
    // The answer may come before or after a row is made. MarkLocalPlayer marks a row that is
    // already there and stores the id, by which the Setup for a single member recognises a row
    // made later.
    ServiceRef<ClubsServiceWrapper>()->CurrentClubUser()->Then(Delegate(this, &ClubInfoBindable::MarkLocalPlayer));
}

void ClubInfoBindable::Setup(const MemberUser &member, const std::string &id, int32_t position) {
    SceneObject *row = Instantiate(memberTemplate.Get(), scrollContainer.Get());
    row->SetActive(true);
    auto *shown = row->GetComponent<ClubMember>();
    shown->Initialize(member, *this, id, position);
    // The position handed to the row must be its index in this list, since OnClubMemberClicked
    // finds the member by it. That holds because the list starts empty and the rows are added in
    // order.
    clubMembers.emplace_back(shown);
    if (!myUserId.empty() && id == myUserId)
        shown->LocalPlayerSetup();
}

void ClubInfoBindable::MarkLocalPlayer(const ClubUserWrapper &user) {
    // An answer without an id doesn't erase the one already known.
    if (!user.UserId.empty())
        myUserId = user.UserId;
    const auto own = std::ranges::find_if(clubMembers, [this](const Ref<ClubMember> &member) {
        return member && !myUserId.empty() && member->UserID() == myUserId;
    });
    if (own != clubMembers.end())
        (*own)->LocalPlayerSetup();
}

void ClubInfoBindable::OnClubMemberClicked(int32_t position) {
    // A negative position becomes a huge number in the cast, so this one comparison covers both
    // ends of the range.
    if (!memberInfoPopup || size_t(position) >= clubMembers.size())
        return;
    memberInfoPopup->Setup(*clubMembers[size_t(position)]);
    Hub().SetAnimatorTrigger("MemberInfo_Show");
}

// Changes only the row that is shown. The rows aren't sorted again, even though the leader goes
// first among members on the same level.
void ClubInfoBindable::UpdateMemberRank(const std::string &id, UserRank rank) {
    const auto row = std::ranges::find_if(
        clubMembers, [&](const Ref<ClubMember> &member) { return member && member->UserID() == id; });
    if (row != clubMembers.end())
        (*row)->UpdateRole(rank);
}

// Ends the current view, both before another team is shown and when the panel is left. The routine
// is stopped before the rows are destroyed, or it could go on adding rows of the old team. Raising
// viewNumber makes answers still under way stale.
void ClubInfoBindable::CleanUp() {
    ShowLoadingIcon(false);
    makingRows.Stop();
    for (const Ref<ClubMember> &row : std::exchange(clubMembers, {}))
        if (row)
            Destroy(row->Host());
    onLeaveButtonPressed = false;
    ++viewNumber;
}

// --- Buttons for the player ---

void ClubInfoBindable::ProcessClubUser(const ClubUserWrapper &user) {
    // A user without a club leaves the shown one in place, since ShowButtons needs it to decide
    // whether he can join.
    if (user.CurrentClub)
        club = user.CurrentClub;
    const auto isOwn = [&](const auto &member) { return !myUserId.empty() && member.first == myUserId; };
    // Editing takes more than being in a club: the player's own entry must be among its users and
    // have a sufficient rank. While myUserId is unknown, nobody matches and the edit button stays
    // hidden.
    ShowButtons(bool(user.CurrentClub), user.CurrentClub && std::ranges::any_of(user.CurrentClub->Users, [&](auto &it) {
                                            return isOwn(it) && MayEdit(int32_t(it.second.Rank));
                                        }));
}

// Used when the service couldn't give the user, and decides by the stored team instead.
void ClubInfoBindable::ProcessClubUser(const Teams::TeamInfo &team) {
    const bool isListed = team.HasClub() && !myUserId.empty() && team.Users().Has(myUserId);
    ShowButtons(team.HasClub(), isListed && MayEdit(team.GetTeamMemberUser(myUserId).Rank()));
}

// A member gets the leave button, and the edit button if his rank allows it. Others get the back
// button with either join or can't-join. A public club with 50 users and a maximum of 50 isn't
// open, as 50 < 50 is false, so the reason given is the limit. Without a loaded club, the reason
// is the private one.
void ClubInfoBindable::ShowButtons(bool isMember, bool mayEdit) {
    const bool isPublic = club && club->JoinPermission == JoinPermissionType::Public;
    const bool isOpen = isPublic && int32_t(club->Users.size()) < Limits().maxClubCapacity;
    if (!isMember && !isOpen)
        cantJoinTranslateKey = isPublic ? cantJoinMaxCapTranslateKey : cantJoinPrivateTranslateKey;
    Show(editButton, isMember && mayEdit);
    Show(joinButton, !isMember && isOpen);
    Show(cantJoinButton, !isMember && !isOpen);
    Show(leaveButton, isMember);
    Show(backButton, !isMember);
}

void ClubInfoBindable::Refresh() {
    const Delegate<void(const ClubUserWrapper &)> onLoaded(this, [this](const ClubUserWrapper &user) {
        // The id must be stored first, because ProcessClubUser looks for the player's own entry by
        // it.
        if (!user.UserId.empty())
            myUserId = user.UserId;
        ProcessClubUser(user);
    });
    const Delegate<void(const std::exception_ptr &)> onFailed(this, [this](const std::exception_ptr &error) {
        const auto refusal = ClubsSdk::ClubException::In(error);
        // A user the service doesn't know is in no club, so an empty user is processed. Other
        // errors say nothing about membership, and the stored team decides.
        if (refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserNotFoundError)
            ProcessClubUser(ClubUserWrapper());
        else
            ProcessClubUser(Hub().TeamsState()->GetTeamInfo());
    });
    const auto user = ServiceRef<ClubsServiceWrapper>()->CurrentClubUser();
    user->Then(onLoaded);
    user->Catch(onFailed);
    Hub().RefreshScrollContainer();
}

void ClubInfoBindable::OnButtonClicked_CantJoin() {
    Hub().ShowMessage(Translated(cantJoinTranslateKey), banJoinMessageDuration, false);
}

void ClubInfoBindable::OnLeaveButton() {
    // Ignores further presses until one of the two callbacks has run. The leave panel is brought
    // up only after its content has been prepared.
    if (std::exchange(onLeaveButtonPressed, true))
        return;
    const Action onReady(this, [this] {
        onLeaveButtonPressed = false;
        Hub().SetAnimatorTrigger("Leave_Show");
    });
    const Delegate<void(const std::exception_ptr &)> onFailed(this, [this](const std::exception_ptr &error) {
        onLeaveButtonPressed = false;
        Hub().ShowExceptionMessage(error, false);
    });
    GetComponent<ClubLeaveBindable>()->Setup(onReady, onFailed);
}

void ClubInfoBindable::OnBackButton() {
    Show(preJoinScrollContainer, false);
    Hub().BindSetup();
}

void ClubInfoBindable::ShowLoadingIcon(bool show) { Hub().ShowLoadingIcon(loadingIcon.Get(), show, nullptr); }

// --- Results of actions ---

void ClubInfoBindable::OnJoined() {
    ServiceRef<ClubsServiceWrapper>()->RefreshUserData();
    Hub().ShowChat(true);
}

void ClubInfoBindable::OnJoinFailed(const std::exception_ptr &error) {
    Console::Error(MessageOf(error));
    const auto refusal = ClubsSdk::ClubException::In(error);
    // A ban is recognised by the title of the exception and not by its subtype, so this text has
    // to match exactly.
    if (refusal && refusal->Title() == "BannedUserJoinClubAttemptException")
        Hub().ShowMessage(Translated(banJoinMessageTranslateKey), banJoinMessageDuration, false);
    else
        Hub().ShowMessageOperationFailed(1, false);
    // An earlier try may have succeeded, and its answer was lost.
    using enum ClubsSdk::SubtypeEnum;
    if (refusal && (refusal->Subtype() == UserInAnotherClubError || refusal->Subtype() == UserAlreadyConnectedError))
        Hub().ReprocessClubUser();
}

void ClubInfoBindable::OnLeaveFailed(const std::exception_ptr &error) { Console::Error(MessageOf(error)); }

// This and the next three handlers show what the finished action holds, without fetching the team
// again. They leave the club and the stored team as they are.
void ClubInfoBindable::OnIconChanged() {
    Sprite *sprite = GetComponent<SetClubIconAction>()->TeamIconSprite();
    if (teamIcon && sprite)
        teamIcon->SetSprite(sprite);
}
void ClubInfoBindable::OnNameChanged() { Write(nameText, GetComponent<SetClubNameAction>()->cachedName); }
void ClubInfoBindable::OnDescriptionChanged() {
    Write(description, GetComponent<SetClubDescriptionAction>()->cachedDescription);
}
void ClubInfoBindable::OnDailyMessageChanged() {
    Write(dailyMessage, GetComponent<SetClubDailyMessageAction>()->cachedMessage);
}

void ClubInfoBindable::Describe(TypeDescription<ClubInfoBindable> type) {
    using Self = ClubInfoBindable;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::nameText, &Self::ownerName, &Self::memberCount, &Self::privacy, &Self::description,
                &Self::activityLevel, &Self::dailyMessage, &Self::teamIcon, &Self::memberTemplate,
                &Self::scrollContainer, &Self::preJoinScrollContainer, &Self::ownerTranslateKey, &Self::editButton,
                &Self::cantJoinButton, &Self::joinButton, &Self::leaveButton, &Self::backButton, &Self::memberInfoPopup,
                &Self::banJoinMessageDuration, &Self::banJoinMessageTranslateKey, &Self::cantJoinMaxCapTranslateKey,
                &Self::cantJoinPrivateTranslateKey, &Self::loadingIcon>()
        .Methods<&Self::OnInfoTabClicked, &Self::RefreshClubInfo, &Self::Refresh, &Self::OnBackButton,
                 &Self::OnLeaveButton, &Self::OnButtonClicked_CantJoin, &Self::OnChatOrLeagueTabClicked,
                 &Self::ShowLoadingIcon>();
}
DESCRIBED_TYPE(ClubInfoBindable, "Tarrowby.ClubInfoBindable")

}
