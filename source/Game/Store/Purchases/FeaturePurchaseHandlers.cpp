/*
 * Handlers that each pick their purchases by the class of the context, the rewards of its item or
 * the currency of its price, and leave the payment to StorePurchaseHandler or
 * InAppPurchaseHandler. IsAvailable decides whether a handler takes a context, and the overrides
 * of Purchase that test the class again ignore a foreign one. Offers add their follow-up when
 * statistics are collected. The wearable handler has the longest path: Purchase notes where the
 * player bought, GrantRewards splits the rewards between two sources, and ProcessDisplay shows
 * them one source after the other before the end is announced.
 */
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/TierChallenge/ITierChallengeModels.h"
#include "Game/Player/Currencies.h"
#include "Game/Store/Purchases/FeaturePurchases.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Foundation/Describe.h"

// The handlers of features that sell something of their own. Each takes only its own contexts, and so stands before the
// general ones in the designers' list; that of team offers before that of offers.
namespace Tarrowby {

using namespace Norvex;

// --- For money ---

// Takes only contexts that are a T as well.
template <typename T>
class FeatureStorePurchaseHandler : public StorePurchaseHandler {
public:
    using StorePurchaseHandler::IsAvailable;

    // The class is tested first, so a foreign context never reaches the base check, which is also
    // handed setItem. The cast goes sideways to T, which may be an interface that has no relation
    // to IPurchaseContextWithItem.
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        return dynamic_cast<T *>(&context) && StorePurchaseHandler::IsAvailable(context, setItem);
    }
};

class OffersPurchaseHandler : public FeatureStorePurchaseHandler<OfferPurchaseContext> {
public:
    // Names ScriptablePurchaseHandler as the base and passes over the handler classes in between,
    // as the other descriptions here do.
    static void Describe(TypeDescription<OffersPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

protected:
    // Adds the follow-up of offers to the general statistics. TeamOfferPurchaseHandler inherits
    // this, and OnGranted tells by the context whether there is a team gift too.
    void CollectPurchaseStats(IPurchaseContextWithItem &context) override {
        StorePurchaseHandler::CollectPurchaseStats(context);
        FeaturePurchases::OnGranted(context);
    }
};
DESCRIBED_TYPE(OffersPurchaseHandler, "Tarrowby.OffersPurchaseHandler")

class TeamOfferPurchaseHandler final : public OffersPurchaseHandler {
public:
    using OffersPurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        // A team context is an OfferPurchaseContext as well, so OffersPurchaseHandler would also
        // accept it. This test only narrows the choice.
        return dynamic_cast<TeamOfferPurchaseContext *>(&context) &&
               OffersPurchaseHandler::IsAvailable(context, setItem);
    }
    static void Describe(TypeDescription<TeamOfferPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }
};
DESCRIBED_TYPE(TeamOfferPurchaseHandler, "Tarrowby.TeamOfferPurchaseHandler")

// A pass is bought in the same frame, and is no supply of coins.
template <typename T>
class PassPurchaseHandler final : public FeatureStorePurchaseHandler<T> {
public:
    bool CanProvide(const RewardModel &) override { return false; }
    void Purchase(IPurchaseContextWithItem &context) override {
        if (!dynamic_cast<T *>(&context))
            return;
        // The start is announced before the store is asked. The calls need this-> because the base
        // class depends on T, and the compiler doesn't look up plain names there.
        this->AnnounceStart(context);
        this->BuyInStore(context);
    }
    static void Describe(TypeDescription<PassPurchaseHandler> type) { type.template Base<ScriptablePurchaseHandler>(); }
};
using BattlePassPurchaseHandler = PassPurchaseHandler<IBattlePassPremiumPurchase>;
using SeasonPassPurchaseHandler = PassPurchaseHandler<ISeasonPassPurchase>;
DESCRIBED_TYPE(BattlePassPurchaseHandler, "Tarrowby.BattlePassPurchaseHandler")
DESCRIBED_TYPE(SeasonPassPurchaseHandler, "Tarrowby.SeasonPassPurchaseHandler")

// Wearables are shown apart from the rest, and then tried on.
class AvatarWearablePurchaseHandler final : public FeatureStorePurchaseHandler<AvatarWearablePurchaseContext> {
public:
    using Source = AvatarWearablePurchaseContext::Source;

    // A second giver beside the context. Rewards granted under it can be shown or removed without
    // touching those granted under the context.
    class WearablePurchaseSource final : public IRewardSource {
    public:
        std::optional<std::string> Id() const override { return "WearablePurchaseSource"; }
        std::optional<std::string> DisplayName() const override { return "WearablePurchaseSource"; }
        std::string Context() const override { return std::string(RewardConstants::Context::PURCHASE); }
    };

    using FeatureStorePurchaseHandler::IsAvailable;
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        const std::shared_ptr<HardStoreItem> item = FindItem<HardStoreItem>(context);
        // One wearable among the rewards is enough, so an item with coins and a hat qualifies. An
        // item without rewards doesn't, nor does a context without a HardStoreItem.
        return item && std::ranges::any_of(item->Rewards, IsWearable) &&
               FeatureStorePurchaseHandler::IsAvailable(context, setItem);
    }
    void Purchase(IPurchaseContextWithItem &context) override {
        const auto *wearable = dynamic_cast<const AvatarWearablePurchaseContext *>(&context);
        if (!wearable)
            return;
        // Kept in the handler because AfterRewards, which runs only after the other rewards were
        // shown, needs it and gets just the general context.
        source = wearable->source;
        StorePurchaseHandler::Purchase(context);
    }
    // Grants the rewards one by one, since the giver depends on each: of coins and a wearable, the
    // coins go under the context and the wearable under wearablePurchaseSource. Without an item
    // nothing is granted, but statistics and display still follow.
    void GrantRewards(IPurchaseContextWithItem &context) override {
        const ServiceRef<IPetShop> pets;
        // The conditional yields a copy of the list, because its other branch is a temporary. The
        // copy lives until the loop ends.
        for (const RewardModel &reward : context.Item() ? context.Item()->Rewards : RewardModels()) {
            IRewardSource &giver = IsWearable(reward) ? static_cast<IRewardSource &>(wearablePurchaseSource) : context;
            PurchaseRewardFulfiller::ApplyRewards(*ServiceRef<IRewardService>(), {reward}, giver);
            // Other rewards give null here, so the branches below leave the collection alone for
            // them.
            const Value *id = IsWearable(reward) ? reward.FindData("id") : nullptr;
            // A collection's id is used as it is, while a single wearable's collection has to be
            // asked of the pet shop. If several rewards name one, the last wins.
            if (id && reward.Key == "AvatarWearableCollection")
                collection = Convert<std::string>(*id);
            else if (id && pets)
                collection = pets->CollectionOf(Convert<std::string>(*id));
        }
        CollectPurchaseStats(context);
        PurchaseDisplay::AfterMessages(context, Delegate(this, &AvatarWearablePurchaseHandler::ProcessDisplay));
    }

    static void Describe(TypeDescription<AvatarWearablePurchaseHandler> type) {
        type.Base<ScriptablePurchaseHandler>();
    }

protected:
    // Shows the rewards granted under the context first, and the wearables after them through
    // AfterRewards. With HideRewardFlow set, rewards waiting under the context are removed
    // instead, and the purchase ends at once.
    void ProcessDisplay(IPurchaseContextWithItem &context) override {
        const ServiceRef<IRewardFlowManager> flow;
        if (context.HideRewardFlow && flow->HasRewards({&context})) {
            flow->RemoveRewards(context);
            return AnnounceEnd(context);
        }
        // Runs perhaps long after this method has returned, when the popup completes, so it holds
        // on to the kept context instead of the reference.
        const auto next = [this, kept = KeptContext(&context)] {
            if (kept)
                AfterRewards(*kept);
        };
        // If nothing waits under the context, as can be when the item holds only wearables, there
        // is no popup whose completion could call next, so it is called directly.
        if (flow->HasRewards({&context}))
            flow->ShowPopup({&context}, {.onComplete = {this, next}});
        else
            next();
    }

private:
    static bool IsWearable(const RewardModel &reward) {
        return reward.Key == "AvatarWearable" || reward.Key == "AvatarWearableCollection";
    }
    // Who bought it in the pet shop is there already. Either way the purchase ends here.
    void AfterRewards(IPurchaseContextWithItem &context) {
        const ServiceRef<IPetShop> pets;
        // With no pet shop bound, or when the player bought there, the wearables are taken out of
        // the reward flow. From the store, the welcome screen or a popup they are handed to the
        // pet shop, which gets the source to show them from.
        if (source == Source::PET_SHOP || !pets)
            ServiceRef<IRewardFlowManager>()->RemoveRewards(wearablePurchaseSource);
        else
            pets->ShowNewWearables(wearablePurchaseSource, collection);
        AnnounceEnd(context);
    }

    Source source = Source::STORE;
    std::string collection;
    // A member, so it exists for as long as the handler, and the same object serves for granting,
    // showing and removing.
    WearablePurchaseSource wearablePurchaseSource;
};
DESCRIBED_TYPE(AvatarWearablePurchaseHandler, "Tarrowby.AvatarWearablePurchaseHandler")

// --- For coins ---

template <typename T>
class FeatureCoinPurchaseHandler final : public InAppPurchaseHandler {
public:
    using InAppPurchaseHandler::IsAvailable;

    // T is whatever marks the feature's contexts: a context class for the airship vault, a quest
    // model interface for the two challenges.
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        return dynamic_cast<T *>(&context) && InAppPurchaseHandler::IsAvailable(context, setItem);
    }
    // A context that isn't a T is dropped without an announcement.
    void Purchase(IPurchaseContextWithItem &context) override {
        if (dynamic_cast<T *>(&context))
            InAppPurchaseHandler::Purchase(context);
    }
    static void Describe(TypeDescription<FeatureCoinPurchaseHandler> type) {
        type.template Base<ScriptablePurchaseHandler>();
    }
};
using AirshipVaultPurchaseHandler = FeatureCoinPurchaseHandler<AirshipVaultPurchaseContext>;
using BakingChallengePurchaseHandler = FeatureCoinPurchaseHandler<ITierChallengeOptInQuestModel>;
using BingoChallengePurchaseHandler = FeatureCoinPurchaseHandler<IBingoChallengeQuestModel>;
DESCRIBED_TYPE(AirshipVaultPurchaseHandler, "Tarrowby.AirshipVaultPurchaseHandler")
DESCRIBED_TYPE(BakingChallengePurchaseHandler, "Tarrowby.BakingChallengePurchaseHandler")
DESCRIBED_TYPE(BingoChallengePurchaseHandler, "Tarrowby.BingoChallengePurchaseHandler")

// A player who is short of tickets is taken to the prize shop.
class PrizeShopTicketPurchaseHandler final : public InAppPurchaseHandler {
public:
    using InAppPurchaseHandler::IsAvailable;

    // Claims tickets alone, so a shortage of another currency is not for this handler.
    bool CanProvide(const RewardModel &reward) override { return reward.Key == Store::Currencies::PRIZE_SHOP_TICKETS; }
    void DisplayStore(const RewardModel &, const Action &onPurchaseSuccess) override {
        if (const ServiceRef<IPrizeShop> shop; shop)
            shop->Open(onPurchaseSuccess);
        onPurchaseSuccess();
    }
    // Goes by the currency of the price and not by the class of the context, so an item priced in
    // tickets is accepted from any feature. Without a SoftStoreItem the answer is false.
    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        const std::shared_ptr<SoftStoreItem> item = FindItem<SoftStoreItem>(context);
        return item && item->Currency == Store::Currencies::PRIZE_SHOP_TICKETS &&
               InAppPurchaseHandler::IsAvailable(context, setItem);
    }
    static void Describe(TypeDescription<PrizeShopTicketPurchaseHandler> type) {
        type.Base<ScriptablePurchaseHandler>();
    }
};
DESCRIBED_TYPE(PrizeShopTicketPurchaseHandler, "Tarrowby.PrizeShopTicketPurchaseHandler")

}
