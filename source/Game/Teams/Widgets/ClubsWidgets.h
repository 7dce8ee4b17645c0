#pragma once

#include "Game/Teams/ClubsActions.h"
#include "Game/UI/Utilities/ServiceWidgets.h"

#include "Hostside/Canvas/TextField.h"

// The widgets that talk to the clubs service. They lie on the object of the teams screen, whose panels find and start
// them. Some have a start button of their own.
namespace Tarrowby {

class ClubsUIWidgetBase : public StatusWidget<ClubsAction> {
public:
    static void Describe(TypeDescription<ClubsUIWidgetBase> type);
};

class ClubsActionUIWidget : public StartableWidget<ClubsUIWidgetBase> {
public:
    void ClubUserSet(const ClubUserWrapper &user) override;
    virtual void OnStartButtonClicked();

    static void Describe(TypeDescription<ClubsActionUIWidget> type);

protected:
    void OnStartButtonPressed() override { OnStartButtonClicked(); }
    // Returns the request, which sets the status to `success` once it has succeeded.
    template <typename T>
    Request WithStatus(const ClubsServiceWrapper::Future<T> &future, std::string_view success) {
        return future->Then(Action(this, [this, success] { SetStatus(std::string(success)); }));
    }
};

// A widget with a status text, into which ClubUserSet writes the player's id and team.
class ClubAction : public ClubsActionUIWidget {
public:
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubAction> type);
};

// Shows the player's team, and does nothing else.
class ClubUIWidget final : public ClubsUIWidgetBase {
public:
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubUIWidget> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    Request Run() override { return nullptr; }

private:
    Ref<Label> idText;
    Ref<Label> nameText;
    Ref<Label> descriptionText;

    // Disabled while the widget is shown, since the scroller would react to typed keys.
    Ref<Component> scroller;
    bool keyboardScrollReenable = false;
};

// --- Membership. The id of the club or player is typed into `input` ---

class GetClubAction : public ClubAction {
public:
    virtual void OnTextFieldSubmit(const std::string &) { ExecuteAction(); }
    void ClubUserSet(const ClubUserWrapper &) override { SetStatus(""); }

    static void Describe(TypeDescription<GetClubAction> type);

protected:
    void OnCreated() override;
    Request Run() override;
    std::string InputText() const { return input ? input->Text() : ""; }

    Ref<TextField> input;
};

class JoinClubAction final : public GetClubAction {
public:
    // Sets the id of the team to join. Only used if the widget has no `input`.
    void SetJoinClubId(const std::string &id) { clubId = id; }

    static void Describe(TypeDescription<JoinClubAction> type);

protected:
    Request Run() override;

private:
    std::string clubId;
};

class RequestToJoinClubAction final : public GetClubAction {
public:
    static void Describe(TypeDescription<RequestToJoinClubAction> type);

protected:
    Request Run() override;
};

class AcceptInviteToJoinClubAction final : public GetClubAction {
public:
    static void Describe(TypeDescription<AcceptInviteToJoinClubAction> type);

protected:
    Request Run() override;
};

class AcceptRequestToJoinClubAction final : public GetClubAction {
public:
    static void Describe(TypeDescription<AcceptRequestToJoinClubAction> type);

protected:
    Request Run() override;
};

class InviteToJoinClubAction final : public GetClubAction {
public:
    static void Describe(TypeDescription<InviteToJoinClubAction> type);

protected:
    Request Run() override;
};

class UnInviteToJoinClubAction final : public GetClubAction {
public:
    static void Describe(TypeDescription<UnInviteToJoinClubAction> type);

protected:
    Request Run() override;
};

class LeaveClubAction final : public ClubAction {
public:
    static void Describe(TypeDescription<LeaveClubAction> type);

protected:
    Request Run() override;
};

}
