/*
 * Carries out what follows a granted purchase of an offer: it raises the offer's purchase count
 * and gives the buyer's teammates their gift. Purchases that end normally arrive through the
 * handlers at the end, late ones through OnGrantedLate, and both are reduced to a PurchaseNote
 * that OnGranted works through. Gifts first go into a dictionary in the player's OfferData.
 * SendWaitingTeamGifts empties it once the club user is known, so a gift that can't be sent yet
 * stays there for a later call.
 */
#include "Game/Store/Offers/OfferPurchases.h"

#include "Game/Events/PurchaseEvents.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IStoreFeatures.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// --- Gifts for teammates ---

bool OfferPurchases::DebugSendTeamGiftToSelf = false;

static void ReportTeamGift(std::string_view message) { Services::GetLogger<OfferPurchases>().Error(message); }

static void SendTeamGift(const ClubUserWrapper &user, const TeamsOfferMessageContent &gift) {
    std::vector<std::string> members;
    if (user.CurrentClub) {
        for (const auto &[id, member] : user.CurrentClub->Users)
            members.push_back(id);
    }
    const bool toSelf = OfferPurchases::DebugSendTeamGiftToSelf;
    // A list of one is taken to be the buyer alone, so it counts as no teammates unless the debug
    // flag makes the buyer a recipient. The list is also empty for a player without a club.
    if (members.empty() || (members.size() == 1 && !toSelf))
        return ReportTeamGift("Attempting to send team gift with no teammates");
    if (!toSelf)
        std::erase(members, user.UserId);
    if (const ServiceRef<InboxV3Manager> inbox; inbox)
        inbox->SendGifts(gift, members);
}

// Can be called often, since it leaves before the club service is asked if nothing waits. It has
// no result: gifts that can't be sent now simply stay in the record.
void OfferPurchases::SendWaitingTeamGifts() {
    const ServiceRef<User> player;
    if (player->GetComponent<OfferData>()->WaitingTeamGifts().IsEmpty())
        return;
    ClubsServiceWrapper *clubs = Services::Container().ResolveOpt<ClubsServiceWrapper>();
    const auto user = clubs && !clubs->ErrorGetUserTooEarly ? clubs->RetryCurrentClubUser() : nullptr;
    if (!user)
        return;
    // The callback looks up the player and the gifts again instead of capturing them, so it sends
    // what waits when it runs, not what waited when the request was made.
    user->Then([](const ClubUserWrapper &known) {
        const ServiceRef<User> buyer;
        const Dictionary waiting = buyer->GetComponent<OfferData>()->WaitingTeamGifts();
        // The dictionary refers to the player's record, so without this copy Clear() would also
        // empty what the loop reads. Since the record is cleared before sending, a second callback
        // finds nothing left and sends no gift twice.
        const Dictionary gifts = Value(waiting).Clone().AsDictionary();
        waiting.Clear();
        for (const auto &[key, quantity] : gifts)
            SendTeamGift(known, {std::string(key), TryConvert<int32_t>(quantity).value_or(0)});
        buyer->ApplyChanges();
    });
    // The record is untouched on this path, because clearing happens in the Then callback, so the
    // next call tries again with the same gifts.
    user->Catch([](const std::exception_ptr &) {
        Services::GetLogger<OfferPurchases>().Info("The gift for the team waits until its members are known");
    });
}

static void GiveToTeam(const RewardModel &gift) {
    const ServiceRef<User> player;
    const Dictionary waiting = player->GetComponent<OfferData>()->WaitingTeamGifts();
    // Adds to what already waits under the same key: with 2 waiting and a gift of 3, 5 is stored
    // and later sent as one gift. A missing entry counts as 0.
    waiting.Set(gift.Key, Lenient<int32_t>(waiting, gift.Key).value_or(0) + gift.Quantity);
    player->ApplyChanges();
    OfferPurchases::SendWaitingTeamGifts();
}

// Each class adds its own fields to the note of its base, so a team offer's note carries the offer
// id as well as the gift.
PurchaseNote OfferPurchaseContext::Note() const {
    PurchaseNote whole = StoredPurchaseContext::Note();
    whole.offer = OfferId;
    return whole;
}

PurchaseNote TeamOfferPurchaseContext::Note() const {
    PurchaseNote whole = OfferPurchaseContext::Note();
    // The reward is copied into the note, which then no longer depends on this context. Without a
    // reward, teamGift stays empty and OnGranted skips the gift.
    if (TeamReward)
        whole.teamGift = *TeamReward;
    return whole;
}

void OfferPurchases::OnGranted(IPurchaseContextWithItem &context) {
    if (!dynamic_cast<const OfferPurchaseContext *>(&context))
        return;
    const auto *team = dynamic_cast<const TeamOfferPurchaseContext *>(&context);
    if (team && !team->TeamReward)
        ReportTeamGift(Format("Attempting to send team gift, but missing team offer missing reward data "
                              "(product layout ID {0})",
                              context.ProductId()));
    // Note() is virtual, so the gift of a team offer comes along without a separate case here. A
    // team offer without reward data still gets its purchase counted.
    OnGranted(context.Note());
}

void OfferPurchases::OnGranted(const PurchaseNote &note) {
    IOffersManager *offers = Services::Container().ResolveOpt<IOffersManager>();
    if (offers && !note.offer.empty())
        offers->TrackOfferPurchaseStats(note.offer);
    if (note.teamGift)
        GiveToTeam(*note.teamGift);
}

// Handles a purchase that was granted late, such as after a restart. If the live event that sold the item isn't loaded
// yet, marks the event as paid.
void OfferPurchases::OnGrantedLate(UnawaitedItemGranted &event) {
    const PurchaseNote note = PurchaseNote::Of(event.Item.get());
    OnGranted(note);
    // A missing event service is treated like an event that isn't loaded, so the event is marked
    // as paid then, too.
    const ServiceRef<IEventModelManager> events;
    if (note.event.empty() || (events && events->GetEventById(note.event)))
        return;
    const ServiceRef<User> player;
    player->GetComponent<OfferData>()->PaidEvents().Set(note.event, true);
    player->ApplyChanges();
}

// --- Purchase handlers. In the designers' list, the one for team offers comes before the one for offers. ---

class OffersPurchaseHandler : public FeatureStorePurchaseHandler<OfferPurchaseContext> {
public:
    static void Describe(TypeDescription<OffersPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

protected:
    // TeamOfferPurchaseHandler inherits this, so both kinds of offers reach OnGranted by the same
    // way.
    void CollectPurchaseStats(IPurchaseContextWithItem &context) override {
        StorePurchaseHandler::CollectPurchaseStats(context);
        OfferPurchases::OnGranted(context);
    }
};
DESCRIBED_TYPE(OffersPurchaseHandler, "Tarrowby.OffersPurchaseHandler")

class TeamOfferPurchaseHandler final : public OffersPurchaseHandler {
public:
    using OffersPurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        // The type is checked first, so for other contexts the base isn't called and setItem has
        // no effect. A team context is also an OfferPurchaseContext, so a check for that type
        // alone couldn't tell the two apart.
        return dynamic_cast<TeamOfferPurchaseContext *>(&context) &&
               OffersPurchaseHandler::IsAvailable(context, setItem);
    }
    static void Describe(TypeDescription<TeamOfferPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }
};
DESCRIBED_TYPE(TeamOfferPurchaseHandler, "Tarrowby.TeamOfferPurchaseHandler")

}
