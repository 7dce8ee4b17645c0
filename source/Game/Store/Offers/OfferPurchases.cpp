#include "Game/Store/Offers/OfferPurchases.h"

#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Store/IStoreFeatures.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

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
    if (members.empty() || (members.size() == 1 && !toSelf))
        return ReportTeamGift("Attempting to send team gift with no teammates");
    if (!toSelf)
        std::erase(members, user.UserId);
    if (const ServiceRef<InboxV3Manager> inbox; inbox)
        inbox->SendGifts(gift, members);
}

static void GiveToTeam(const TeamOfferPurchaseContext &context) {
    if (!context.TeamReward)
        return ReportTeamGift(Format("Attempting to send team gift, but missing team offer missing reward data "
                                     "(product layout ID {0})",
                                     context.ProductId()));
    ClubsServiceWrapper *clubs = Services::Container().ResolveOpt<ClubsServiceWrapper>();
    constexpr std::string_view NO_USER = "Failed to retrieve current club user while attempting to send team reward";
    const auto user = clubs ? clubs->RetryCurrentClubUser() : nullptr;
    if (!user)
        return ReportTeamGift(NO_USER);
    user->Then([gift = TeamsOfferMessageContent(context.TeamReward->Key, context.TeamReward->Quantity)](
                   const ClubUserWrapper &known) { SendTeamGift(known, gift); });
    user->Catch([](const std::exception_ptr &) { ReportTeamGift(NO_USER); });
}

void OfferPurchases::OnGranted(IPurchaseContextWithItem &context) {
    const auto *offer = dynamic_cast<const OfferPurchaseContext *>(&context);
    if (!offer)
        return;
    if (IOffersManager *offers = Services::Container().ResolveOpt<IOffersManager>())
        offers->TrackOfferPurchaseStats(offer->OfferId);
    if (const auto *team = dynamic_cast<const TeamOfferPurchaseContext *>(offer))
        GiveToTeam(*team);
}

// --- Their handlers. That of team offers stands before that of offers in the designers' list. ---

class OffersPurchaseHandler : public FeatureStorePurchaseHandler<OfferPurchaseContext> {
public:
    static void Describe(TypeDescription<OffersPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

protected:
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
        return dynamic_cast<TeamOfferPurchaseContext *>(&context) &&
               OffersPurchaseHandler::IsAvailable(context, setItem);
    }
    static void Describe(TypeDescription<TeamOfferPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }
};
DESCRIBED_TYPE(TeamOfferPurchaseHandler, "Tarrowby.TeamOfferPurchaseHandler")

}
