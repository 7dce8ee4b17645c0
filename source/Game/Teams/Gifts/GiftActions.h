#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

// The widgets of gift requests: a member asks the team for something, others give, and the asker takes it.
namespace Tarrowby {

class ProcessSearchedGiftRequests;

class CreateGiftRequestsAction final : public ClubsActionUIWidget {
public:
    // Fields, where there are any, come before what code has set.
    std::string RequestType() const { return requestTypeText ? requestTypeText->Text() : requestType; }
    void SetRequestType(std::string type) { requestType = std::move(type); }
    int32_t Amount() const;
    void SetAmount(int32_t value) { amount = value; }
    // What was created last.
    const ClubsSdk::ClubGiftRequest &ClubGiftRequest() const { return created; }
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<CreateGiftRequestsAction> type);

protected:
    void OnCreated() override;
    Request Run() override;

private:
    Ref<TextField> requestTypeText;
    Ref<TextField> amountText;

    std::string requestType;
    int32_t amount = 0;
    ClubsSdk::ClubGiftRequest created;
};

// Fetches what the team asks for, and then the player's own requests that are complete. A run only waits for the first,
// and its second answer is dropped once a new run has got its own.
class GetGiftRequestsAction final : public ClubsActionUIWidget {
public:
    using Gifts = std::vector<ClubsSdk::ClubGiftRequest>;
    static constexpr int32_t ACTIVE_REQUESTS_LIMIT = 50;
    static constexpr int32_t COMPLETED_REQUESTS_LIMIT = 10;

    // With both. What the second question did not bring is left out.
    Signal<GetGiftRequestsAction, const Gifts &> SearchCompleteCB;
    // None before the first search.
    const std::optional<Gifts> &LastSearch() const { return lastSearch; }
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<GetGiftRequestsAction> type);

protected:
    Request Run() override;

private:
    void OnActiveRequests(const Gifts &active);
    void OnClubUser(const ClubUserWrapper &user);
    void Report();

    Ref<TextField> createByText;
    Ref<TextField> requestTypeText;

    std::optional<Gifts> lastSearch;
    int searches = 0;
};

// Does something with one request: that of the picker beside it, or else the one it is given.
class ClubGiftRequestAction : public ClubsActionUIWidget {
public:
    // Afterwards what the service has answered.
    ClubsSdk::ClubGiftRequest Request;
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<ClubGiftRequestAction> type);

protected:
    void OnCreated() override;
    const ClubsSdk::ClubGiftRequest &Selected() const;

private:
    Ref<ProcessSearchedGiftRequests> selectedGiftRequest;
};

// Gives one piece.
class ClubGrantGiftRequestAction final : public ClubGiftRequestAction {
public:
    // As soon as the earlier ones are done.
    void Grant(const ClubsSdk::ClubGiftRequest &request);

    static void Describe(TypeDescription<ClubGrantGiftRequestAction> type);

protected:
    ServiceAction::Request Run() override;
    void HandleActionComplete() override;

private:
    void GrantNext();

    std::vector<ClubsSdk::ClubGiftRequest> waiting;
};

// Pays out what the others have given.
class ClubRedeemGiftRequestAction final : public ClubGiftRequestAction {
public:
    // The service hands gifts out only once. Where its answer was lost, this asks again and pays.
    static void PayLostGifts(const std::string &userId);

    static void Describe(TypeDescription<ClubRedeemGiftRequestAction> type);

protected:
    ServiceAction::Request Run() override;
};

class ClubDeleteGiftRequestAction final : public ClubGiftRequestAction {
public:
    static void Describe(TypeDescription<ClubDeleteGiftRequestAction> type);

protected:
    ServiceAction::Request Run() override;
};

}
