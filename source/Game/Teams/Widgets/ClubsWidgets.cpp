/*
 * Connects widgets to the clubs service: they show the player's club, or send a request about
 * membership and put the outcome in their status. A start passes from OnStartButtonClicked through
 * ExecuteAction to the subclass's Run, which returns the request, or null if there is nothing to
 * send. ClubUserSet is the way in for the player's data, and subclasses replace it to suit. The
 * membership actions build on GetClubAction for their typed id, except for leaving, which needs
 * none.
 */
#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Game/Debug/IKeyboardQuickScroller.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// --- Base classes ---

void ClubsActionUIWidget::ClubUserSet(const ClubUserWrapper &) {
    if (inActiveOverlay)
        inActiveOverlay->SetActive(false);
}

void ClubsActionUIWidget::OnStartButtonClicked() {
    ReportStartOf(*this);
    ExecuteAction();
}

void ClubAction::ClubUserSet(const ClubUserWrapper &user) {
    SetStatus(Format("{0}.ClubUserSet user:{1} Club:{2}", Type::OfObject(*this).Name(), user.UserId,
                     user.CurrentClub ? user.CurrentClub->Name : "No Club"));
}

// --- The player's team ---

void ClubUIWidget::ClubUserSet(const ClubUserWrapper &user) {
    // Without a club a default one is shown, so the texts of an earlier club don't stay after the
    // player has left it. The three labels must be set.
    const ClubsSdk::Club club = user.CurrentClub.value_or(ClubsSdk::Club());
    idText->SetText(club.Id);
    nameText->SetText(club.Name);
    descriptionText->SetText(club.Description);
}

void ClubUIWidget::OnEnabled() {
    // The search yields the interface, but enabling is done through Component. The cast gives null
    // both for no scroller and for one that isn't a Component.
    scroller = dynamic_cast<Component *>(GetComponentInParent<IKeyboardQuickScroller>());
    if (!scroller)
        return;
    // Keyboard scrolling is stopped while this widget is enabled. The former state is kept so that
    // OnDisabled doesn't switch on a scroller that was off before.
    keyboardScrollReenable = scroller->IsEnabled();
    scroller->SetEnabled(false);
}

void ClubUIWidget::OnDisabled() {
    if (scroller)
        scroller->SetEnabled(keyboardScrollReenable);
}

// --- Membership ---

void GetClubAction::OnCreated() {
    ClubAction::OnCreated();
    if (input)
        input->Submitted.Add(Delegate(this, &GetClubAction::OnTextFieldSubmit));
}

ServiceAction::Request GetClubAction::Run() {
    // The answer can come after the widget is gone, so the callback holds a Ref and checks it
    // before touching the status.
    return ClubsServiceWrapper().GetClub(InputText())->Then([self = Ref(this)](const ClubsSdk::Club &club) {
        if (self)
            self->SetStatus("Found club " + club.Name);
    });
}

ServiceAction::Request JoinClubAction::Run() {
    // Where there is a field, it decides alone: left empty, the join fails even if clubId is set.
    // clubId serves widgets without a field.
    const std::string id = input ? InputText() : clubId;
    if (id.empty()) {
        SetStatus("Join failed: club id is null or empty");
        return nullptr;
    }
    // On failure the status gets a fixed text; the error itself isn't shown.
    return WithStatus(ClubsServiceWrapper().Join(id, Dictionary()), "Join Successful")
        ->Catch({this, [this](const std::exception_ptr &) { SetStatus("Join Failed"); }});
}

ServiceAction::Request RequestToJoinClubAction::Run() {
    return WithStatus(ClubsServiceWrapper().RequestToJoin(InputText(), Dictionary()), "Request to join successful");
}

ServiceAction::Request AcceptInviteToJoinClubAction::Run() {
    return WithStatus(ClubsServiceWrapper().AcceptInvite(InputText(), Dictionary()),
                      "Accepted invite to join successful");
}

ServiceAction::Request AcceptRequestToJoinClubAction::Run() {
    return WithStatus(ClubsServiceWrapper().AcceptRequest(InputText(), Dictionary()),
                      "Accepted invite to join successful");
}

ServiceAction::Request InviteToJoinClubAction::Run() {
    return WithStatus(ClubsServiceWrapper().Invite(InputText(), Dictionary()), "Invite to join successful");
}

ServiceAction::Request UnInviteToJoinClubAction::Run() {
    return WithStatus(ClubsServiceWrapper().UnInvite(InputText()), "Remove invite to join successful");
}

// No id is passed, as the call is about the player's own club, so the type builds on ClubAction
// and has no field.
ServiceAction::Request LeaveClubAction::Run() { return WithStatus(ClubsServiceWrapper().Leave(), "Leave Successful"); }

void ClubsUIWidgetBase::Describe(TypeDescription<ClubsUIWidgetBase> type) { type.Base<StatusWidget>(); }
// OnStartButtonClicked is virtual, so a call through this pointer reaches an override such as the
// one in ProfanityCheckAction, which needn't list the method again.
void ClubsActionUIWidget::Describe(TypeDescription<ClubsActionUIWidget> type) {
    type.Base<StartableWidget>().Methods<&ClubsActionUIWidget::OnStartButtonClicked>();
}
void ClubAction::Describe(TypeDescription<ClubAction> type) { type.Base<ClubsActionUIWidget>(); }
void ClubUIWidget::Describe(TypeDescription<ClubUIWidget> type) {
    type.Base<ClubsUIWidgetBase>()
        .Fields<&ClubUIWidget::idText, &ClubUIWidget::nameText, &ClubUIWidget::descriptionText>();
}
void GetClubAction::Describe(TypeDescription<GetClubAction> type) {
    type.Base<ClubAction>().Fields<&GetClubAction::input>();
}
// The field input is described once, in GetClubAction, and reaches this type and the others with
// that base through it.
void JoinClubAction::Describe(TypeDescription<JoinClubAction> type) { type.Base<GetClubAction>(); }
void RequestToJoinClubAction::Describe(TypeDescription<RequestToJoinClubAction> type) { type.Base<GetClubAction>(); }
void AcceptInviteToJoinClubAction::Describe(TypeDescription<AcceptInviteToJoinClubAction> type) {
    type.Base<GetClubAction>();
}
void AcceptRequestToJoinClubAction::Describe(TypeDescription<AcceptRequestToJoinClubAction> type) {
    type.Base<GetClubAction>();
}
void InviteToJoinClubAction::Describe(TypeDescription<InviteToJoinClubAction> type) { type.Base<GetClubAction>(); }
void UnInviteToJoinClubAction::Describe(TypeDescription<UnInviteToJoinClubAction> type) { type.Base<GetClubAction>(); }
void LeaveClubAction::Describe(TypeDescription<LeaveClubAction> type) { type.Base<ClubAction>(); }
DESCRIBED_TYPE(ClubsUIWidgetBase, "Tarrowby.ClubsUIWidgetBase")
DESCRIBED_TYPE(ClubsActionUIWidget, "Tarrowby.ClubsActionUIWidget")
DESCRIBED_TYPE(ClubAction, "Tarrowby.ClubAction")
DESCRIBED_TYPE(ClubUIWidget, "Tarrowby.ClubUIWidget")
DESCRIBED_TYPE(GetClubAction, "Tarrowby.GetClubAction")
DESCRIBED_TYPE(JoinClubAction, "Tarrowby.JoinClubAction")
DESCRIBED_TYPE(RequestToJoinClubAction, "Tarrowby.RequestToJoinClubAction")
DESCRIBED_TYPE(AcceptInviteToJoinClubAction, "Tarrowby.AcceptInviteToJoinClubAction")
DESCRIBED_TYPE(AcceptRequestToJoinClubAction, "Tarrowby.AcceptRequestToJoinClubAction")
DESCRIBED_TYPE(InviteToJoinClubAction, "Tarrowby.InviteToJoinClubAction")
DESCRIBED_TYPE(UnInviteToJoinClubAction, "Tarrowby.UnInviteToJoinClubAction")
DESCRIBED_TYPE(LeaveClubAction, "Tarrowby.LeaveClubAction")

}
