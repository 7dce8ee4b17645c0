/*
 * Supplies the item, currency, bundle and extra data fields of game events, translating ids to the
 * names that analytics use. The constructor registers the fields by event type, while BundleID and
 * Currency override how the base class obtains those two values. Item ids pass through
 * LegacyItemID and, for rewards and coin purchases, PrefixedItemID. The "data" of purchases is
 * copied to a new dictionary, to which AddEventTracking adds what a running live event has to say.
 */
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/EventKit/BaseEventTracking.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Avatars/AvatarDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Analytics/StandardDataSources.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

// Provides analytics with values from the game's events, such as item ids. Currencies get their legacy names.
class GameContextualDataSource final : public ContextualDataSource {
public:
    GameContextualDataSource() {
        ProvideItems();
        ProvidePurchase();
        Provide({"duration"}, &IDurationEvent::Duration);
        Provide({"data"}, &IDataEvent::Data);
        Provide<TBGameItemBuyEvent>({"data"}, [](const TBGameItemBuyEvent &event) {
            // A new dictionary is filled so that the additions of AddEventTracking do not end up
            // in the event's own data.
            const Dictionary data;
            for (const auto &[key, value] : event.Data)
                data.Set(key, value);
            return AddEventTracking(data);
        });
    }
    static void Describe(TypeDescription<GameContextualDataSource> type) { type.Base<ContextualDataSource>(); }

protected:
    // In the id "pet_recharge", replaces "pet" by the name of the selected pet.
    std::string BundleID(const IBundleIDEvent &event) const override {
        // With a selected pet called "Rex", "pet_recharge" becomes "Rex_recharge". Only the first
        // selected pet counts. If the manager, its selection module or a selection is lacking, the
        // id stays as it is.
        std::string bundle = event.BundleID();
        if (bundle != "pet_recharge")
            return bundle;
        const ServiceRef<IPetAvatarManager> pets;
        const auto *const selection = pets ? pets->GetModule<SelectionModule>() : nullptr;
        return selection && !selection->Selected().empty() ? selection->Selected().front()->Name() + "_recharge"
                                                           : bundle;
    }
    std::string Currency(const ICurrencyEvent &event) const override {
        using Names = Store::Currencies;
        const std::string currency = event.Currency();
        // A currency outside these three keeps its name. The last branch is a view of the local
        // string, so the result has to be copied into a string before returning.
        return std::string(currency == Names::COINS                ? Names::COINS_LEGACY
                           : currency == Names::PRIZE_SHOP_TICKETS ? Names::TICKETS_LEGACY
                           : currency == Names::HEARTS             ? Names::HEARTS_LEGACY
                                                                   : std::string_view(currency));
    }

private:
    void ProvideItems() {
        Provide<TBRewardReceivedEvent>({"item_id"},
                                       [](const TBRewardReceivedEvent &event) { return PrefixedItemID(event); });
        Provide<TBGameItemBuyEvent>({"item_id"}, [](const TBGameItemBuyEvent &event) { return PrefixedItemID(event); });
        // The unlocked island, or the next level if the event names none.
        Provide<UnlockEvent>({"item_id"}, [](const UnlockEvent &event) {
            return event.ItemID.empty()
                       ? LevelUtil::GetRoomIdFromLevel(ServiceRef<ILevelProgressionManager>()->CurrentLevel() + 1)
                       : event.ItemID;
        });
        // Power-ups use the legacy id without a prefix, unlike the two events above.
        Provide<PowerUpEvent>({"item_id"}, [](const PowerUpEvent &event) { return LegacyItemID(event); });
        Provide<AppItemClickedEvent>({"item_id"}, [](const AppItemClickedEvent &event) {
            return event.Identifier.empty() ? event.itemID : event.Identifier;
        });
        // The category is given only if the identifier contains "CRM", in capitals, at any
        // position. Otherwise the field is an empty string.
        Provide<AppItemClickedEvent>({"item_asset"}, [](const AppItemClickedEvent &event) {
            return event.Identifier.find("CRM") != std::string::npos ? event.categoryID : "";
        });
    }
    template <typename Event>
    static std::string LegacyItemID(const Event &event) {
        // A legacy id that is absent and one that is present but empty are treated alike: both
        // fall back to ItemID.
        const std::string legacy = event.LegacyItemID.value_or("");
        return legacy.empty() ? event.ItemID : legacy;
    }
    template <typename Event>
    static std::string PrefixedItemID(const Event &event) {
        // Prefix "gift" and id "bomb" give "gift_bomb". Without a prefix there is no underscore
        // either.
        return event.Prefix.empty() ? LegacyItemID(event) : event.Prefix + "_" + LegacyItemID(event);
    }

    void ProvidePurchase() {
        Provide<PurchaseSuccessEvent>({"bundle_id"}, [](const PurchaseSuccessEvent &event) {
            const StoreItem *const item = event.storeItem.get();
            // Falls back to the Sku when the item has no bundle id, and to an empty string when
            // the purchase has no item.
            return !item ? "" : item->BundleID.empty() ? item->Sku : item->BundleID;
        });
        // This field and "amount" both rely on FindCoins, so they agree: a purchase without coins
        // reports an empty currency and 0.
        Provide<PurchaseSuccessEvent>({"currency_cd"}, [](const PurchaseSuccessEvent &event) {
            return Value(FindCoins(event) ? Store::Currencies::COINS_LEGACY : "");
        });
        Provide<PurchaseSuccessEvent>({"amount"}, [](const PurchaseSuccessEvent &event) {
            const RewardModel *const coins = FindCoins(event);
            return coins ? coins->Quantity : 0;
        });
        // Where both have the same key, the purchase's own data wins over that of the live event.
        Provide<PurchaseSuccessEvent>({"data"}, [](const PurchaseSuccessEvent &event) {
            const Dictionary data;
            // The purchase may come without data; the dictionary then starts empty and can still
            // receive the tracking data.
            if (event.data) {
                for (const auto &[key, value] : event.data)
                    data.Set(key, value);
            }
            return AddEventTracking(data);
        });
    }
    // Returns the first coin reward only, so rewards of 100 and 50 coins count as 100. The pointer
    // refers to an element of the store item's rewards and is valid only as long as they are. Null
    // means that there is no item or no coins in it.
    static const RewardModel *FindCoins(const PurchaseSuccessEvent &event) {
        if (!event.storeItem)
            return nullptr;
        const RewardModels &rewards = event.storeItem->Rewards;
        const auto coins = std::ranges::find(rewards, Store::Currencies::COINS, &RewardModel::Key);
        return coins == rewards.end() ? nullptr : &*coins;
    }

    // Adds the tracking data of the battle of leaderboards, while that event runs. Returns null if there is no data at
    // all.
    static Value AddEventTracking(const Dictionary &data) {
        auto *const battle = FindFirstActiveEvent<IBattleLeaderboardGemModel>();
        const auto *const tracking = battle ? battle->GetComponent<IEventTrackingDataSummaryProvider>() : nullptr;
        if (const Dictionary summary = tracking ? tracking->GetTrackingDataSummary(battle) : nullptr) {
            for (const auto &[key, value] : summary) {
                // Keys that are already present are kept, which gives the event's own data
                // precedence. Null values are dropped, and a value that can't be converted to a
                // string is stored as its JSON text.
                if (!value.IsNull() && !data.Has(key))
                    data.Set(key, TryConvert<std::string>(value).value_or(Json::Stringify(value)));
            }
        }
        return data.IsEmpty() ? Value() : Value(data);
    }
};
DESCRIBED_TYPE(GameContextualDataSource, "Tarrowby.GameContextualDataSource")

}
