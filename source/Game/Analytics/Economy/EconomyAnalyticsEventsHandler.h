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

    // The player has bought something for money since the store was last closed.
    bool MoreButtonClicked = false;
    // Of the purchase for money in progress; empty without one.
    std::string CurrentPurchaseSource;
    std::string CurrentPlacement;

    // Contexts may be none.
    void DispatchGameBonusAnalytics(const Norvex::RewardModel &reward, const Norvex::IRewardSource *context);
    // For a store item that is granted when nobody waits for it any more.
    void DispatchAdHocGameBonusAnalytics(const Norvex::RewardModel &reward, const Norvex::IPurchasableItem *storeItem);
    // Of something that is sold for coins; any other item is none.
    void DispatchGameItembuyAnalytics(const Norvex::RewardModel &reward, const IPurchaseContextWithItem &context);
    // As one of these two, unless it is coins.
    void DispatchAnalytics(const Norvex::RewardModel &reward, const IPurchaseContextWithItem &context);
    void DispatchGameBalanceAnalytics();

    // By its alternate id, its id or its class. A class that the map doesn't have is none where that is wanted, else it
    // goes by its own name.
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
