#include "Game/Teams/Gifts/GiftActions.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/Teams/Gifts/GiftTestControls.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace ClubsSdk;
using Norvex::ServiceRef;
using Norvex::Services;

// --- Asking ---

void CreateGiftRequestsAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    requestType = Config().giftRequestType;
}

int32_t CreateGiftRequestsAction::Amount() const {
    return amountText ? TryParse<int32_t>(amountText->Text()).value_or(0) : amount;
}

ServiceAction::Request CreateGiftRequestsAction::Run() {
    const auto analytics =
        GiftRequestAnalyticsDataBuilder::Create(GiftResourceClassType::Consumable, GiftResourceUsageType::Immediate);
    const Delegate<void(const ClubsSdk::ClubGiftRequest &)> onCreated(this,
                                                                      [this](const ClubsSdk::ClubGiftRequest &request) {
                                                                          created = request;
                                                                          SetStatus("Create Successful");
                                                                      });
    return ClubsServiceWrapper()
        .CreateGiftRequest(GiftRequestAttributesBuilder::Create(RequestType(), Amount(), analytics.Build()).Build())
        ->Then(onCreated);
}

// --- Fetching ---

ServiceAction::Request GetGiftRequestsAction::Run() {
    return ClubsServiceWrapper()
        .GetGiftRequests(SearchGiftRequestArgsBuilder().State("active").Build(),
                         PaginationArgsBuilder().Limit(ACTIVE_REQUESTS_LIMIT).Build())
        ->Then(Delegate(this, &GetGiftRequestsAction::OnActiveRequests));
}

void GetGiftRequestsAction::OnActiveRequests(const Gifts &active) {
    lastSearch = active;
    ++searches;
    ClubsServiceWrapper()
        .CurrentClubUser()
        ->Then(Delegate(this, &GetGiftRequestsAction::OnClubUser))
        ->Catch({this, [this](const std::exception_ptr &) { Report(); }});
}

void GetGiftRequestsAction::OnClubUser(const ClubUserWrapper &user) {
    if (user.UserId.empty())
        return Report();
    const auto wanted = SearchGiftRequestArgsBuilder().State("completed").CreatedBy(user.UserId).Build();
    const auto completed =
        ClubsServiceWrapper().GetGiftRequests(wanted, PaginationArgsBuilder().Limit(COMPLETED_REQUESTS_LIMIT).Build());
    completed->Finally({this, [this, answer = completed.get(), search = searches] {
                            if (search != searches)
                                return;
                            for (const ClubsSdk::ClubGiftRequest &request : answer->Value())
                                lastSearch->push_back(request);
                            Report();
                        }});
}

static std::string ReportOf(const GetGiftRequestsAction::Gifts &gifts) {
    const auto client = Services::Client();
    std::string report =
        Format("Gift Requests: {0}\nME: {1}\n", gifts.size(), client ? client->ClientId().value_or("") : "");
    for (const ClubsSdk::ClubGiftRequest &gift : gifts)
        report += Format("{0}\nRequest Type: {1}\namt: {2} / {3}\nstate: {4}\nCreatedBy: {5}\nId: {6}\n\t----------\n",
                         gift.Type, gift.Attributes.RequestType, gift.Attributes.GiftedAmount,
                         gift.Attributes.RequestAmount, gift.Attributes.State, gift.Meta.CreatedBy, gift.Id);
    return report;
}

void GetGiftRequestsAction::Report() {
    SetStatus(Format("Search Successful, found: {0} requests(s)", lastSearch->size()));
    if (debugPrint)
        Console::Log(ReportOf(*lastSearch));
    // A subscriber may search again.
    SearchCompleteCB.Raise(Gifts(*lastSearch));
}

// --- One request ---

void ClubGiftRequestAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    selectedGiftRequest = GetComponent<ProcessSearchedGiftRequests>();
}

const ClubsSdk::ClubGiftRequest &ClubGiftRequestAction::Selected() const {
    return selectedGiftRequest ? selectedGiftRequest->Request : Request;
}

void ClubGrantGiftRequestAction::Grant(const ClubsSdk::ClubGiftRequest &request) {
    waiting.push_back(request);
    GrantNext();
}

void ClubGrantGiftRequestAction::GrantNext() {
    if (waiting.empty() || IsRunning())
        return;
    Request = waiting.front();
    waiting.erase(waiting.begin());
    ExecuteAction();
}

void ClubGrantGiftRequestAction::HandleActionComplete() {
    ClubGiftRequestAction::HandleActionComplete();
    GrantNext();
}

ServiceAction::Request ClubGrantGiftRequestAction::Run() {
    const Delegate<void(const ClubsSdk::ClubGiftRequest &)> onGranted(
        this, [this](const ClubsSdk::ClubGiftRequest &answer) {
            Request = answer;
            SetStatus("Grant Successful");
            if (const ServiceRef<CrossPlayManager> platform; platform)
                platform->SendLife();
        });
    return ClubsServiceWrapper()
        .GrantGiftRequest(Selected(), 1)
        ->Then(onGranted)
        ->Catch({this, [this](const std::exception_ptr &error) { SetStatus("Error : " + MessageOf(error)); }});
}

static const Teams &StoredTeams() { return *ServiceRef<User>()->GetComponent<Teams>(); }

// Only what is still noted: it is struck out in the same change.
static void PayOut(const std::string &requestId, const ClubGiftRequestAttributes &gift) {
    if (StoredTeams().RedeemedRequest() != requestId)
        return;
    StoredTeams().SetRedeemedRequest("");
    ServiceRef<Norvex::IRewardService>()->Apply(gift.RequestType, gift.GiftedAmount, &RewardSources::Get().Clubs);
    RewardReceivedEvent event;
    event.ItemID = gift.RequestType;
    event.Amount = gift.GiftedAmount;
    Services::Event()->Dispatch(event);
    ServiceRef<User>()->ApplyChanges();
}

void ClubRedeemGiftRequestAction::PayLostGifts(const std::string &userId) {
    const std::string noted = StoredTeams().RedeemedRequest();
    if (noted.empty())
        return;
    const auto search = SearchGiftRequestArgsBuilder()
                            .State("redeemed")
                            .CreatedBy(userId)
                            .CreatedAfterMs(StoredTeams().GiftRequestTS() - 1);
    ClubsServiceWrapper()
        .GetGiftRequests(search.Build(),
                         PaginationArgsBuilder().Limit(GetGiftRequestsAction::ACTIVE_REQUESTS_LIMIT).Build())
        ->Then([noted](const GetGiftRequestsAction::Gifts &gifts) {
            for (const ClubsSdk::ClubGiftRequest &gift : gifts)
                if (gift.Id == noted)
                    PayOut(gift.Id, gift.Attributes);
        });
}

ServiceAction::Request ClubRedeemGiftRequestAction::Run() {
    StoredTeams().SetRedeemedRequest(Selected().Id);
    ServiceRef<User>()->ApplyChanges();
    // The service pays only once, so this must not hang on the screen.
    return ClubsServiceWrapper()
        .RedeemGiftRequest(Selected())
        ->Then([self = Ref(this)](const ClubsSdk::ClubGiftRequest &answer) {
            PayOut(answer.Id, answer.Attributes);
            if (!self)
                return;
            self->Request = answer;
            self->SetStatus("Redeem Successful");
        });
}

ServiceAction::Request ClubDeleteGiftRequestAction::Run() {
    const Delegate<void(bool)> onAnswer(
        this, [this](bool isDeleted) { SetStatus(isDeleted ? "Delete Successful" : "Delete Failed"); });
    return ClubsServiceWrapper()
        .DeleteGiftRequest(Selected())
        ->Then(onAnswer)
        ->Catch(
            {this, [this](const std::exception_ptr &error) { SetStatus("Delete Failed ex: " + MessageOf(error)); }});
}

void CreateGiftRequestsAction::Describe(TypeDescription<CreateGiftRequestsAction> type) {
    type.Base<ClubsActionUIWidget>()
        .Fields<&CreateGiftRequestsAction::requestTypeText, &CreateGiftRequestsAction::amountText>();
}
void GetGiftRequestsAction::Describe(TypeDescription<GetGiftRequestsAction> type) {
    type.Base<ClubsActionUIWidget>()
        .Fields<&GetGiftRequestsAction::createByText, &GetGiftRequestsAction::requestTypeText>();
}
void ClubGiftRequestAction::Describe(TypeDescription<ClubGiftRequestAction> type) { type.Base<ClubsActionUIWidget>(); }
void ClubGrantGiftRequestAction::Describe(TypeDescription<ClubGrantGiftRequestAction> type) {
    type.Base<ClubGiftRequestAction>();
}
void ClubRedeemGiftRequestAction::Describe(TypeDescription<ClubRedeemGiftRequestAction> type) {
    type.Base<ClubGiftRequestAction>();
}
void ClubDeleteGiftRequestAction::Describe(TypeDescription<ClubDeleteGiftRequestAction> type) {
    type.Base<ClubGiftRequestAction>();
}
DESCRIBED_TYPE(CreateGiftRequestsAction, "Tarrowby.CreateGiftRequestsAction")
DESCRIBED_TYPE(GetGiftRequestsAction, "Tarrowby.GetGiftRequestsAction")
DESCRIBED_TYPE(ClubGiftRequestAction, "Tarrowby.ClubGiftRequestAction")
DESCRIBED_TYPE(ClubGrantGiftRequestAction, "Tarrowby.ClubGrantGiftRequestAction")
DESCRIBED_TYPE(ClubRedeemGiftRequestAction, "Tarrowby.ClubRedeemGiftRequestAction")
DESCRIBED_TYPE(ClubDeleteGiftRequestAction, "Tarrowby.ClubDeleteGiftRequestAction")

}
