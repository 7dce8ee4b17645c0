/*
 * Asks the club service to create, fetch, grant, redeem and delete gift requests, and pays out
 * what was redeemed. Each action builds its request in Run, and Selected supplies the gift for the
 * last three. A fetch joins two searches in lastSearch before it reports. Redeeming keeps an entry
 * in the player's stored data from before the request until the payment, so PayTakenGifts can pay
 * later if there is no room, and PayLostGifts can find gifts whose answer never came.
 */
#include "Game/Teams/Gifts/GiftActions.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Gifts/GiftTestControls.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace ClubsSdk;
using Norvex::ServiceRef;
using Norvex::Services;

// --- Requesting gifts ---

void CreateGiftRequestsAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    requestType = Config().giftRequestType;
}

int32_t CreateGiftRequestsAction::Amount() const {
    // The text field wins over amount if there is one. "5" gives 5, and text that isn't a number
    // gives 0.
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

// --- Fetching requests ---

ServiceAction::Request GetGiftRequestsAction::Run() {
    // This first search names no creator; OnClubUser then adds the player's own completed
    // requests. SearchCompleteCB is raised only after that second step.
    return ClubsServiceWrapper()
        .GetGiftRequests(SearchGiftRequestArgsBuilder().State("active").Build(),
                         PaginationArgsBuilder().Limit(ACTIVE_REQUESTS_LIMIT).Build())
        ->Then(Delegate(this, &GetGiftRequestsAction::OnActiveRequests));
}

void GetGiftRequestsAction::OnActiveRequests(const Gifts &active) {
    lastSearch = active;
    ++searches;
    // If the user can't be fetched, the active requests are still reported.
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
                            // A newer search has replaced lastSearch, so these requests would go
                            // into the wrong list. If searches was 1 when they were asked for and
                            // is 2 now, they are dropped, and the report is left to the newer
                            // search.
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
    // A copy, since a subscriber may search again.
    SearchCompleteCB.Raise(Gifts(*lastSearch));
}

// --- Granting, redeeming and deleting ---

void ClubGiftRequestAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    selectedGiftRequest = GetComponent<ProcessSearchedGiftRequests>();
}

// A ProcessSearchedGiftRequests on the same object comes first, and Request counts only without
// one. Answers are written to Request, so they don't change what Selected returns from that
// component.
const ClubsSdk::ClubGiftRequest &ClubGiftRequestAction::Selected() const {
    return selectedGiftRequest ? selectedGiftRequest->Request : Request;
}

// Requests queue up because the action handles one at a time. If B arrives while A runs, GrantNext
// returns at once, and HandleActionComplete takes B from the queue when A is done.
void ClubGrantGiftRequestAction::Grant(const ClubsSdk::ClubGiftRequest &request) {
    waiting.push_back(request);
    GrantNext();
}

void ClubGrantGiftRequestAction::GrantNext() {
    if (waiting.empty() || IsRunning())
        return;
    Request = waiting.front();
    // Removed before ExecuteAction, or a completion that came at once would grant the same request
    // again.
    waiting.erase(waiting.begin());
    ExecuteAction();
}

void ClubGrantGiftRequestAction::HandleActionComplete() {
    // The base comes first, since GrantNext does nothing while the action still counts as running.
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

namespace {

// Stored when the player takes the gifts of a request. The service hands them out only once, so they stay stored until
// there is room for all of them.
struct TakenGift final : Norvex::IStateWrapper {
    explicit TakenGift(const std::string &id) : IStateWrapper(StoredTeams().TakenGifts(), id) {}
    // Holds the creation time of the request, not the moment of redeeming, because PayLostGifts
    // searches by creation time.
    STORED_KEY(AskedAt, "askedAt", int64_t, 0, LeaveMissing);
    // Empty until the service has answered.
    STORED_KEY(RequestType, "type", std::string, "", LeaveMissing);
    STORED_KEY(Amount, "amount", int32_t, 0, LeaveMissing);
};

}

static void PayTakenGifts() {
    for (const std::string &id : StoredKeysOf(StoredTeams().TakenGifts())) {
        // Another device of the player has paid these gifts.
        if (Norvex::PaidOnce::HasPaid(Norvex::PaidOnce::PRESENT, id)) {
            StoredTeams().TakenGifts().Remove(id);
            ServiceRef<User>()->ApplyChanges();
            continue;
        }
        const TakenGift taken(id);
        RewardReceivedEvent event;
        event.ItemID = taken.RequestType();
        event.Amount = taken.Amount();
        // An empty type means that the service's answer isn't stored yet; otherwise there is no
        // room. Either way the entry stays for a later call.
        if (event.ItemID.empty() || !ClubsBindable::CanRedeemCurrency(event.ItemID, event.Amount))
            continue;
        // Pay gets the same id that HasPaid tests above, which is how a repeated payment is
        // recognised. ApplyChanges follows both the removal and the payment, so it doesn't store
        // one without the other.
        StoredTeams().TakenGifts().Remove(id);
        Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRESENT, id, [&] {
            ServiceRef<Norvex::IRewardService>()->Apply(event.ItemID, event.Amount, &RewardSources::Get().Clubs);
        });
        Services::Event()->Dispatch(event);
        ServiceRef<User>()->ApplyChanges();
    }
}

static void TakeHandedOut(const ClubsSdk::ClubGiftRequest &gift) {
    // The same gift can come twice, from Run and from PayLostGifts. Once it is paid, its entry is
    // gone and the second answer ends here.
    if (!StoredTeams().TakenGifts().Has(gift.Id))
        return;
    const TakenGift taken(gift.Id);
    taken.SetRequestType(gift.Attributes.RequestType);
    // Counts what was given, not what was asked for: a request for 10 that received 7 pays 7.
    taken.SetAmount(gift.Attributes.GiftedAmount);
    // Stored before paying, so that type and amount are kept if there is no room yet.
    ServiceRef<User>()->ApplyChanges();
    PayTakenGifts();
}

// Completes redemptions whose answer was lost, for example because the game ended. Gifts with a
// stored answer are paid first; the rest are looked up among the player's redeemed requests.
void ClubRedeemGiftRequestAction::PayLostGifts(const std::string &userId) {
    PayTakenGifts();
    int64_t since = INT64_MAX;
    // Finds the oldest unanswered entry; if since is still INT64_MAX afterwards, there is none.
    // With entries at 5000 and 3000 it becomes 3000, and the search starts after 2999 so that the
    // oldest request itself is included.
    for (const std::string &id : StoredKeysOf(StoredTeams().TakenGifts()))
        if (const TakenGift taken(id); taken.RequestType().empty())
            since = std::min(since, taken.AskedAt());
    if (since == INT64_MAX)
        return;
    const auto search = SearchGiftRequestArgsBuilder().State("redeemed").CreatedBy(userId).CreatedAfterMs(since - 1);
    // The search may return gifts that aren't waiting, and TakeHandedOut skips them. The handler
    // uses nothing of this object, so it doesn't depend on the action still existing.
    ClubsServiceWrapper()
        .GetGiftRequests(search.Build(),
                         PaginationArgsBuilder().Limit(GetGiftRequestsAction::ACTIVE_REQUESTS_LIMIT).Build())
        ->Then([](const GetGiftRequestsAction::Gifts &gifts) { std::ranges::for_each(gifts, TakeHandedOut); });
}

ServiceAction::Request ClubRedeemGiftRequestAction::Run() {
    // The entry has to be stored before the request is sent. If no answer comes, its empty type is
    // what lets PayLostGifts find it.
    TakenGift(Selected().Id).SetAskedAt(Selected().Meta.CreatedAt);
    ServiceRef<User>()->ApplyChanges();
    // The service pays only once, so the answer must count even if the screen is gone.
    return ClubsServiceWrapper()
        .RedeemGiftRequest(Selected())
        ->Then([self = Ref(this)](const ClubsSdk::ClubGiftRequest &answer) {
            // Comes before the test of self, since paying needs only the stored data, while the
            // lines after it touch the widget.
            TakeHandedOut(answer);
            if (!self)
                return;
            self->Request = answer;
            self->SetStatus("Redeem Successful");
        });
}

ServiceAction::Request ClubDeleteGiftRequestAction::Run() {
    // A deletion can fail by the answer false or by an error. Both end as a status text, the
    // second with the error's message.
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
// No field is registered, since OnCreated looks up selectedGiftRequest itself.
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
