#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

// The widgets of gift requests: a member asks the team for something, others give, and the asker takes it.
namespace Tarrowby {

class ProcessSearchedGiftRequests;

class CreateGiftRequestsAction final : public ClubsActionUIWidget {
public:
    // What is typed in the field, or without a field what code has set.
    std::string RequestType() const { return requestTypeText ? requestTypeText->Text() : requestType; }
    void SetRequestType(std::string type) { requestType = std::move(type); }
    int32_t Amount() const;
    void SetAmount(int32_t value) { amount = value; }
    // The request that was created last.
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

// Fetches the team's active requests, then the player's own completed ones. The action counts as done after the first
// answer. The second is ignored if the active requests have been fetched again by then.
class GetGiftRequestsAction final : public ClubsActionUIWidget {
public:
    using Gifts = std::vector<ClubsSdk::ClubGiftRequest>;
    static constexpr int32_t ACTIVE_REQUESTS_LIMIT = 50;
    static constexpr int32_t COMPLETED_REQUESTS_LIMIT = 10;

    // Raised with the active requests and the player's own completed ones, or with the active ones alone if fetching
    // the others fails.
    Signal<GetGiftRequestsAction, const Gifts &> SearchCompleteCB;
    // Nullopt before the first search.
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

// Base class of widgets for one request: the one that the picker on the same object has chosen, or Request if there is
// no picker.
class ClubGiftRequestAction : public ClubsActionUIWidget {
public:
    // The request. The service's answer replaces it.
    ClubsSdk::ClubGiftRequest Request;
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<ClubGiftRequestAction> type);

protected:
    void OnCreated() override;
    const ClubsSdk::ClubGiftRequest &Selected() const;

private:
    Ref<ProcessSearchedGiftRequests> selectedGiftRequest;
};

// Lets the player give one item to a teammate's request.
class ClubGrantGiftRequestAction final : public ClubGiftRequestAction {
public:
    // Gives the item once all earlier calls of Grant are done.
    void Grant(const ClubsSdk::ClubGiftRequest &request);

    static void Describe(TypeDescription<ClubGrantGiftRequestAction> type);

protected:
    ServiceAction::Request Run() override;
    void HandleActionComplete() override;

private:
    void GrantNext();

    std::vector<ClubsSdk::ClubGiftRequest> waiting;
};

// Pays out what teammates have given to a request.
class ClubRedeemGiftRequestAction final : public ClubGiftRequestAction {
public:
    // Pays the gifts that the player has taken but not received, because the service's answer was lost or there was no
    // room for them.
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
