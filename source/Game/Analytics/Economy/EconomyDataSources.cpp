/*
 * Binds the names of analytics fields to functions that work out their values. The classes
 * register their fields in their constructors, and the functions take either nothing or the event
 * that is being reported. Balances and totals are not kept here: they are read from the user's
 * inventory and statistics when a function runs, so they show the state of that moment. The source
 * and placement of a purchase come from the event or else from EconomyAnalyticsEventsHandler,
 * which holds them between events.
 */
#include "Game/Analytics/AdvertisementDataSource.h"
#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Analytics/Economy/EconomyAnalyticsEventsHandler.h"
#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/OfferEvents.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Avatars/AvatarDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Store/OutOfCoins/OutOfCoinsPopup.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

#include <algorithm>
#include <cmath>

// What analytics are told of the player's money, stocks and purchases, and of adverts.
namespace Tarrowby {

using namespace Norvex;

// The component is dereferenced without a check, so the user must have an Inventory before a value
// that depends on it is asked for.
static Inventory &StockOfPlayer() { return *ServiceRef<User>()->GetComponent<Inventory>(); }

static int32_t QuantityOf(std::string_view currency) {
    return Require(StockOfPlayer().GetCurrency(currency), currency).Quantity();
}

class CurrencyDataSource final : public AnalyticsDataSource {
public:
    CurrencyDataSource() {
        Provide({"hc_bal"}, [] { return QuantityOf(Store::Currencies::COINS); });
        // One value under two names, so both fields always carry the same number of tickets.
        Provide({"sc_bal", "xc_bal"}, [] { return QuantityOf(Store::Currencies::PRIZE_SHOP_TICKETS); });
        // The coins are given only when the event's popup also implements IPopUpDataSource. A null
        // event or another kind of popup yields no value, which differs from a balance of 0.
        Provide({"wallet_balance"}, [](const BasePopupEvent *event) {
            return event && dynamic_cast<const IPopUpDataSource *>(event->Popup)
                       ? std::optional(QuantityOf(Store::Currencies::COINS))
                       : std::nullopt;
        });
    }
    static void Describe(TypeDescription<CurrencyDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(CurrencyDataSource, "Tarrowby.CurrencyDataSource")

class PurchasablesDataSource final : public AnalyticsDataSource {
public:
    PurchasablesDataSource() {
        Provide({"item_bal"}, [](const IItemBalanceEvent &event) { return ItemBalance(event); });
        Provide({"jitem_bal"}, [] { return AllItemBalances(); });
        // Counts the entries of the same map that "jitem_bal" reports, so boosters that share an
        // analytics name count once. The map is built anew for each of the two fields.
        Provide({"jsize"}, [] { return int32_t(AllItemBalances().size()); });
        Provide({"extra_spin_storeable"}, [] { return QuantityOf(Store::Currencies::DAILY_SPINS); });
        Provide({"curr_spent_per_rnd"}, [] { return PerRound(float(Purchases().TotalCoinsSpentInLevel())); });
        Provide({"vc_spent_per_rnd"}, [] { return PerRound(Purchases().TotalDollarsSpentInLevel()); });
        // Unlike the neighbouring totals, which go through PlayerStats and require the statistics,
        // this one gives 0 when the user has no Stats component.
        Provide({"lifetime_dollars_spent"}, [] {
            const auto *const stats = ServiceRef<User>()->GetComponent<Stats>();
            return stats ? stats->Purchase().DollarsSpentTrackable() : 0.0;
        });
        Provide({"last_txn_value"}, [] { return Purchases().LastPurchaseDollarSpent(); });
        // The pointer is null when the event has no source of its own. The source of the purchase
        // in progress then stands in, and it is empty if there is none. "placement" below works
        // the same way.
        Provide({"source"}, [](const ISourceEvent *event) {
            return event ? event->Source() : EconomyHandler().CurrentPurchaseSource;
        });
        Provide({"placement"}, [](const IPlacementID *event) {
            return event ? event->PlacementID() : EconomyHandler().CurrentPlacement;
        });
        Provide({"more_clicked"}, [] { return EconomyHandler().MoreButtonClicked ? 1 : 0; });
    }
    static void Describe(TypeDescription<PurchasablesDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // Looks the handler up at each call instead of keeping a reference, so the fields see what it
    // holds at the time of the report.
    static EconomyAnalyticsEventsHandler &EconomyHandler() {
        return Require(ServiceRef<IAnalyticsEventHandler>()->GetAdapter<EconomyAnalyticsEventsHandler>(),
                       "economy handler");
    }
    static const Stats &PlayerStats() { return Require(ServiceRef<User>()->GetComponent<Stats>(), "statistics"); }
    static PurchaseStats Purchases() { return PlayerStats().Purchase(); }

    // 0 for a player who has not played.
    static double PerRound(float spent) {
        const int32_t rounds = PlayerStats().TotalRoundsPlayed();
        // Rounds to two decimals by scaling: 10 spent in 3 rounds is 3.333, then 333 after scaling
        // and rounding, then 3.33. In the default rounding mode nearbyint takes ties to the even
        // number, so 1 spent in 8 rounds gives 0.12, not 0.13.
        return rounds > 0 ? std::nearbyint(double(spent / float(rounds)) * 100) / 100 : 0;
    }

    // How much the player has of the event's item. For things that are bought with coins and can't be stored, the coins
    // that are left.
    static std::optional<int32_t> ItemBalance(const IItemBalanceEvent &event) {
        const auto *const use = dynamic_cast<const IImmediateEvent *>(&event);
        // This test comes first because an immediate event must report no balance even if its item
        // is a booster or was paid for with coins.
        if (use && use->IsImmediate())
            return std::nullopt;
        const std::string item = event.ItemID();
        // The order matters from here on. A booster bought with coins reports how many of that
        // booster are left; the coin balance is the answer only when the item is neither a booster
        // nor hearts.
        if (const IBooster *const booster = StockOfPlayer().Boosters()[item])
            return booster->Quantity();
        if (item == Store::Currencies::HEARTS)
            return QuantityOf(Store::Currencies::HEARTS);
        if (event.Currency() == Store::Currencies::COINS)
            return QuantityOf(Store::Currencies::COINS);
        // An item that is not stocked and was paid for in another currency has no balance to
        // report.
        return std::nullopt;
    }

    // Collects boosters, pets and one event flag in a single map. All of them share one set of
    // keys, so a later entry replaces an earlier one of the same name.
    static std::map<std::string, int64_t> AllItemBalances() {
        std::map<std::string, int64_t> balances;
        for (const auto &[key, booster] : StockOfPlayer().Boosters()) {
            // Such boosters are left out altogether, not listed with 0.
            if (booster->IsTimedOnly())
                continue;
            // The prefix serves only to find the analytics name of this booster. If the table has
            // no entry for the prefixed name, the balance is stored under the plain key, without
            // "pregame".
            const std::string name = key == WendalPreGameBoosters::PLUS_FIVE_MOVES ? "pregame" + key : key;
            balances[AnalyticsUtil::GetMapping(AnalyticsMapping::Boosters, name).value_or(key)] = booster->Quantity();
        }
        const ServiceRef<IPetAvatarManager> pets;
        const auto *const unlocks = pets->GetModule<UnlockModule>();
        // Every defined pet gets an entry: 1 if unlocked, 0 if not. Without an unlock module they
        // are all 0.
        for (const Ref<AvatarDefinition> &pet : pets->AvatarDefinitions())
            balances[pet->Name()] = unlocks && unlocks->HasAvatar(pet.Get()) ? 1 : 0;
        // 0 covers both a player who has not opted in and the absence of a running challenge.
        const auto *const baking = FindFirstActiveEvent<ITierChallengeOptInQuestModel>();
        balances["baking_challenge_opt_in"] = baking && baking->OptedIn() ? 1 : 0;
        return balances;
    }
};
DESCRIBED_TYPE(PurchasablesDataSource, "Tarrowby.PurchasablesDataSource")

class OffersDataSource final : public AnalyticsDataSource {
public:
    OffersDataSource() {
        ProvideOffer<OfferShownEvent>();
        ProvideOffer<OfferClickedEvent>();
    }
    static void Describe(TypeDescription<OffersDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // Event must be OfferEvent or derive from it, since the fields are read through pointers to
    // its members. The balance here is the one that the event carries, whereas CurrencyDataSource
    // reads "hc_bal" from the inventory.
    template <typename Event>
    void ProvideOffer() {
        Provide<Event>({"item_id"}, &OfferEvent::ItemID);
        Provide<Event>({"item_type"}, &OfferEvent::ItemType);
        Provide<Event>({"hc_bal"}, &OfferEvent::HcBalance);
    }
};
DESCRIBED_TYPE(OffersDataSource, "Tarrowby.OffersDataSource")

class OutOfCoinsDataSource final : public AnalyticsDataSource {
public:
    OutOfCoinsDataSource() {
        Provide<OutOfCoinsClickedEvent>({"item_id"}, &OutOfCoinsClickedEvent::ItemID);
        Provide<OutOfCoinsClickedEvent>({"coins"}, &OutOfCoinsClickedEvent::Coins);
        Provide<OutOfCoinsClickedEvent>({"price"}, &OutOfCoinsClickedEvent::Price);
        Provide<OutOfCoinsClickedEvent>({"forced"}, &OutOfCoinsClickedEvent::ForcedPopup);
        Provide<PopupDisplayedEvent>({"forced"}, [](const PopupDisplayedEvent &event) {
            // For a null popup or one of another class the cast gives null, and the field then has
            // no value instead of false.
            const auto *const popup = dynamic_cast<const OutOfCoinsPopup *>(event.Popup);
            return popup ? std::optional(popup->ForcedPopup()) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<OutOfCoinsDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(OutOfCoinsDataSource, "Tarrowby.OutOfCoinsDataSource")

class GameAdsDataSource final : public AnalyticsDataSource {
public:
    GameAdsDataSource() {
        Provide({"ad_provider_cd"}, &GameAdsEvent::AdProvider);
        Provide({"ad_event_cd"}, &GameAdsEvent::AdEvent);
        Provide({"ad_type_cd"}, &GameAdsEvent::AdType);
        Provide({"ad_placement_cd"}, &GameAdsEvent::AdPlacement);
        // Reading the field advances the counter, so it must be evaluated once per event to keep
        // the numbers without gaps. The first event gets 0. The function captures this object and
        // must not outlive it.
        Provide({"ad_events_order_num"}, [this](const GameAdsEvent &) { return adEventsOrderNum++; });
        Provide({"ad_value"}, &GameAdsEvent::AdValue);
        Provide({"ad_id"}, &GameAdsEvent::AdId);
        Provide({"ad_dsp_name"}, &GameAdsEvent::DspName);
    }
    static void Describe(TypeDescription<GameAdsDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // Counts the adverts' events in this run of the app.
    int32_t adEventsOrderNum = 0;
};
DESCRIBED_TYPE(GameAdsDataSource, "Tarrowby.GameAdsDataSource")

// Adds "ad_network" to the record of a received reward: the network whose advert has paid it, or empty.
class GameAdvertisementDataSource final : public AdvertisementDataSource {
public:
    GameAdvertisementDataSource() {
        Provide<TBRewardReceivedEvent>({"ad_network"}, [](const TBRewardReceivedEvent &event) {
            // The source must equal one of these names exactly. An advert placement that is not
            // listed is reported with an empty network.
            static constexpr std::string_view PLACEMENTS[] = {"OOL", "OOM", "DAILY_SPINNER", "PREGAME_BOOSTER"};
            return std::ranges::count(PLACEMENTS, event.Source) > 0 ? AdNetwork() : "";
        });
    }
    static void Describe(TypeDescription<GameAdvertisementDataSource> type) { type.Base<AdvertisementDataSource>(); }
};
DESCRIBED_TYPE(GameAdvertisementDataSource, "Tarrowby.GameAdvertisementDataSource")

class SequentialAdsDataSource final : public AnalyticsDataSource {
public:
    SequentialAdsDataSource() {
        // The index starts at 0 and the reported number at 1, so index 2 is reported as 3. Outside
        // a sequence none of the three fields has a value.
        Provide({"sequential_ad_number"}, [](const ISequentialAdEvent &event) {
            return event.IsInSequence() ? std::optional(event.SequenceStepIndex + 1) : std::nullopt;
        });
        Provide({"sequential_ad_limit"}, [](const ISequentialAdEvent &event) {
            return event.IsInSequence() ? std::optional(event.SequenceStepLimit) : std::nullopt;
        });
        Provide({"sequential_ad_reward"}, [](const ISequentialAdEvent &event) {
            // The function's return type is deduced, so this return has to name the same optional
            // type as the one at the end.
            if (!event.IsInSequence())
                return std::optional<Quantities>();
            // Rewards with the same key are added up: 5 and 3 of one key become a single entry of
            // 8. Rewards without a key are skipped, and a step that has no others gives an empty
            // map, not a missing value.
            Quantities rewards;
            for (const RewardModel &reward : event.CurrentSequenceStepRewards) {
                if (!reward.Key.empty())
                    rewards[reward.Key] += reward.Quantity;
            }
            return std::optional(rewards);
        });
    }
    static void Describe(TypeDescription<SequentialAdsDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    using Quantities = std::map<std::string, int32_t>;
};
DESCRIBED_TYPE(SequentialAdsDataSource, "Tarrowby.SequentialAdsDataSource")

class PowerUpDataSource final : public AnalyticsDataSource {
public:
    PowerUpDataSource() { Provide({"type_cd"}, &PowerUpEvent::TypeCD); }
    static void Describe(TypeDescription<PowerUpDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(PowerUpDataSource, "Tarrowby.PowerUpDataSource")

}
