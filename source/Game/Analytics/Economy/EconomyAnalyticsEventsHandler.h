#pragma once

#include "Game/Analytics/AnalyticsEventsHandler.h"
#include "Game/Player/Wallet/AnalyticsMapping.h"

#include "Engine/Analytics/EventFields.h"

namespace Norvex {
class IPurchasableItem;
class IRewardSource;
struct RewardGrantedEvent;
struct RewardModel;
}

namespace Tarrowby {

class IPurchaseContextWithItem;
struct AbstractPurchaseSuccess;
struct HardPurchaseStarted;
struct TBRewardReceivedEvent;
struct UnawaitedItemGranted;

// Tells analytics of everything that the player gets, for coins or without, and of the balance after it.
class EconomyAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    void Initialize() override;

    // Reported as "more_clicked", but tells whether the player has begun a purchase for money since the store was last
    // closed.
    bool MoreButtonClicked = false;
    // The source and the placement of the purchase for money in progress; empty without one.
    std::string CurrentPurchaseSource;
    std::string CurrentPlacement;

    // The context may be null.
    void DispatchGameBonusAnalytics(const Norvex::RewardModel &reward, const Norvex::IRewardSource *context);
    // Reports a reward from a store item that was granted after the game had stopped waiting for it.
    void DispatchAdHocGameBonusAnalytics(const Norvex::RewardModel &reward, const Norvex::IPurchasableItem *storeItem);
    // Reports something that was sold for coins, and does nothing for other items.
    void DispatchGameItembuyAnalytics(const Norvex::RewardModel &reward, const IPurchaseContextWithItem &context);
    // Reports the reward as bought or as a bonus, unless it is coins.
    void DispatchAnalytics(const Norvex::RewardModel &reward, const IPurchaseContextWithItem &context);
    void DispatchGameBalanceAnalytics();

    // Returns the context's alternate id, or else its id, or else the name that the map has for its class. If the map
    // lacks the class: null with defaultNull, otherwise the name of the class.
    static std::optional<std::string> GetSourceFromContext(const AnalyticsMapping::Table &map,
                                                           const Norvex::IRewardSource *context, bool defaultNull);
    static std::string GetPlacementFromContext(const Norvex::IRewardSource *context);
    static Norvex::AnalyticsData GetDataFromContext(const std::string &itemId, const Norvex::IRewardSource *context);

    static void Describe(TypeDescription<EconomyAnalyticsEventsHandler> type);

private:
    void OnHardPurchaseStarted(HardPurchaseStarted &event);
    void OnPurchaseSuccess(AbstractPurchaseSuccess &event);
    void OnRewardGranted(Norvex::RewardGrantedEvent &event);
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    void OnStoreClosed() { MoreButtonClicked = false; }

    void DispatchBonus(TBRewardReceivedEvent &event, Norvex::AnalyticsData data);
    static void AddGameBonusEventData(Norvex::AnalyticsData &data);
};

}
