/*
 * Tells the team widgets of an object which team the player is in, and turns failures of the clubs
 * and chat services into status texts. ClubsUserSet asks the service wrapper for the club user,
 * first on Initialize and then whenever CurrentClubUserFutureSet is raised, and hands a user with
 * a team to the ClubsBase components beside it. An unknown user clears the stored team data
 * through ITeamsHub, while other refusals by the service go to ClubExceptionAction. Widgets add
 * the ClubsUserSet on creation, but it stays idle until Initialize is called.
 */
#include "Game/Teams/ClubsActions.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Launch/NetworkOfflineExceptionHandler.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static std::string ClubErrorText(const std::exception_ptr &error) {
    // Prefers the detail that the service gave. A refusal without one falls back to the general
    // message of the error, and a null error gives an empty text.
    const std::optional<ClubsSdk::ClubException> refusal = ClubsSdk::ClubException::In(error);
    return refusal && refusal->Detail() ? *refusal->Detail() : error ? MessageOf(error) : "";
}

static bool IsUnknownClubUser(const std::exception_ptr &error) {
    const std::optional<ClubsSdk::ClubException> refusal = ClubsSdk::ClubException::In(error);
    return refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserNotFoundError;
}

static std::string StatusOfClubUser(const ClubUserWrapper &user) {
    return user.CurrentClub ? "Loaded" : ClubServiceStrings::USER_NOT_IN_CLUB();
}

std::string ClubServiceStrings::USER_NOT_IN_CLUB() {
    return Norvex::Services::Translation()->Translate("clubs_user_is_not_a_club_member");
}

// Only the text for a player without a team is translated. "Offline" and "Error" are the same in
// each language.
std::string ClubServiceStrings::OfMissingUser(const std::exception_ptr &error) {
    if (NetworkOfflineExceptionHandler::IsNetworkOfflineException(error))
        return "Offline";
    return IsUnknownClubUser(error) ? USER_NOT_IN_CLUB() : "Error";
}

void ClubsUserSet::Initialize() {
    // The exchange returns the old value, so only the first call goes on to add the handler and
    // ask for the user.
    if (std::exchange(isInitialized, true))
        return;
    Norvex::ServiceRef<ClubsServiceWrapper>()->CurrentClubUserFutureSet.Add(
        Delegate(this, &ClubsUserSet::ProcessClubUser));
    ProcessClubUser();
}

void ClubsUserSet::ProcessClubUser() {
    Norvex::ServiceRef<ClubsServiceWrapper>()
        ->CurrentClubUser()
        ->Then(Delegate(this, &ClubsUserSet::OnLoaded))
        ->Catch(Delegate(this, &ClubsUserSet::OnFailed));
}

void ClubsUserSet::OnLoaded(const ClubUserWrapper &user) {
    SetStatus(StatusOfClubUser(user));
    if (user.CurrentClub)
        for (ClubsBase *widget : GetComponents<ClubsBase>())
            widget->ClubUserSet(user);
}

// An unknown user counts as an answer, namely that there is no team, so the stored record goes. A
// failure without a ClubException changes just the status.
void ClubsUserSet::OnFailed(const std::exception_ptr &error) {
    SetStatus(ClubServiceStrings::OfMissingUser(error));
    if (IsUnknownClubUser(error)) {
        if (ITeamsHub *hub = GetComponent<ITeamsHub>())
            hub->ClearAllTeamsUserData();
    } else if (ClubsSdk::ClubException::In(error))
        ClubExceptionAction(ClubErrorText(error));
}

void ClubsBase::OnCreated() { GetOrAddComponent<ClubsUserSet>(); }

void ClubsBase::RefreshUser() {
    const Delegate<void(const ClubUserWrapper &)> onLoaded(
        this, [this](const ClubUserWrapper &user) { SetStatus(StatusOfClubUser(user)); });
    ClubsServiceWrapper().GetUser()->Then(onLoaded)->Catch(
        {this, [this](const std::exception_ptr &error) { SetStatus(ClubServiceStrings::OfMissingUser(error)); }});
}

// The return type and the service are qualified because inside ClubsBase the plain name means this
// method, not the class.
ClubsServiceWrapper &ClubsBase::ClubsServiceWrapper() { return *Norvex::ServiceRef<Tarrowby::ClubsServiceWrapper>(); }

const ClubsConfig &ClubsBase::Config() { return *Norvex::Services::Config()->Get<ClubsConfig>(); }

void ClubsAction::LogException(const std::exception_ptr &exception) {
    ClubsBase::LogException(exception);
    SetStatus("Failure: " + ClubErrorText(exception));
}

void ChatAction::HandleActionException(const std::exception_ptr &exception) {
    ChatBase::HandleActionException(exception);
    SetStatus("Failure: " + ClubErrorText(exception));
}

void ClubsUserSet::Describe(TypeDescription<ClubsUserSet> type) { type.Base<ServiceBase>(); }
void ClubsBase::Describe(TypeDescription<ClubsBase> type) {
    type.Base<ServiceAction>().Fields<&ClubsBase::debugPrint>().Methods<&ClubsBase::RefreshUser>();
}
void ClubsAction::Describe(TypeDescription<ClubsAction> type) { type.Base<ClubsBase>(); }
void ChatBase::Describe(TypeDescription<ChatBase> type) { type.Base<ServiceAction>(); }
void ChatAction::Describe(TypeDescription<ChatAction> type) { type.Base<ChatBase>(); }
DESCRIBED_TYPE(ClubsUserSet, "Tarrowby.ClubsUserSet")
DESCRIBED_TYPE(ClubsBase, "Tarrowby.ClubsBase")
DESCRIBED_TYPE(ClubsAction, "Tarrowby.ClubsAction")
DESCRIBED_TYPE(ChatBase, "Tarrowby.ChatBase")
DESCRIBED_TYPE(ChatAction, "Tarrowby.ChatAction")

}
