#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Utilities/DataId.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

class ICurrency;
class IThemeService;
class PrizeShopPurchaseContext;
class ThemeSetConfig;

// The Village Fair: won levels bring tickets, and tickets buy prizes. Every day the next set of prizes is on sale, with
// a few of each. The fair lasts as long as the game's theme; without a theme, it has its own times.
class PrizeShopQuestModel final : public BaseTBQuestModel, public IPrizeShopQuestModel {
public:
    struct PrizeInfo {
        Norvex::RewardInfo RewardInfo;
        // In tickets.
        int32_t Price = 0;
        int32_t InitialStock = 0;

        // Part of the prize's id in analytics.
        std::string BundleString() const { return RewardInfo.Rewards().size() >= 2 ? "_bundle_" : "_"; }
    };
    static constexpr std::string_view TIMEBOX = "PrizeShopRestock";
    // Null if there is no such event.
    static PrizeShopQuestModel *Find();

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool IsActive() const override;
    int64_t TimeLeft() const override;
    bool HasProgressed() const override { return hasProgressed; }
    void RefreshLastProgress() override;

    // --- Settings ---

    // Whether each run of the theme begins without tickets.
    bool ResetTicketsOnRecurrence() const { return ConfigData<bool>("resetTicketsOnRecurrence", true); }
    // In seconds.
    int32_t PrizeRestockDuration() const { return std::max(1, ConfigData<int32_t>("prizeRestockDuration", 86400)); }
    int32_t InitialFreeTickets() const { return ConfigData<int32_t>("initialFreeTickets", 70); }
    int32_t RecurringFreeTickets() const { return ConfigData<int32_t>("recurringFreeTickets", 50); }
    // The number of levels after which the popup opens by itself again.
    int32_t DisplayProgressInterval() const { return ConfigData<int32_t>("displayProgressInterval", 10); }
    std::string WearableCollectionName() const { return ConfigData<std::string>("wearableCollectionName", ""); }
    std::string PurchaseSku() const { return ConfigData<std::string>("purchaseSku", "prize_shop_purchase"); }
    // Tickets come again after this number of levels. The map marks the next GetLevelButtonTicketCount levels that
    // bring tickets.
    int32_t GetLevelButtonTicketInterval() const { return FromLevelButtons("interval"); }
    int32_t GetLevelButtonTicketCount() const { return FromLevelButtons("numToShow"); }
    int32_t GetNumTicketsForAttempt(int32_t attempt) const override;

    // --- Saved state ---

    int32_t TicketQuantity() const;
    void SetTicketQuantity(int32_t tickets);
    // The start of the event's run that the tickets belong to, in Unix seconds.
    int64_t TicketsStartTime() const { return GetStateData<int64_t>("ticketsStartTime", 0); }
    void SetTicketsStartTime(int64_t time) { SetStateData("ticketsStartTime", time); }
    bool GrantedFreeTickets() const { return GetStateData<bool>("grantedFreeTickets", false); }
    void SetGrantedFreeTickets(bool value) { SetStateData("grantedFreeTickets", value); }
    // The last level that has brought tickets in the world that the player is in; 0 if there is none.
    int32_t LastTicketRewardLevel() const { return LevelOfWorld("lastTicketRewardLevelDictionary"); }
    void SetLastTicketRewardLevel(int32_t level) { SetLevelOfWorld("lastTicketRewardLevelDictionary", level); }
    int32_t LastProgressPopupLevel() const { return LevelOfWorld("lastProgressPopupLevel"); }
    void SetLastProgressPopupLevel(int32_t level) { SetLevelOfWorld("lastProgressPopupLevel", level); }
    // How many of each prize are left.
    List PrizeStock() const { return GetStateData<List>("prizeStock", List(nullptr)); }

    // --- Not saved ---

    // The start and the end of the theme's current run, in Unix seconds. Without a theme, those of the fair itself.
    int64_t EventStartTime() const { return eventStartTime; }
    void SetEventStartTime(int64_t value) { eventStartTime = value; }
    int64_t EventEndTime() const { return eventEndTime; }
    void SetEventEndTime(int64_t value) { eventEndTime = value; }
    DateTime GetEndDate() const override;
    int32_t PrizeInventoryIndex() const { return prizeInventoryIndex; }
    void SetPrizeInventoryIndex(int32_t value) { prizeInventoryIndex = value; }
    // The tickets that the popup has shown last.
    int32_t LastSeenTickets() const { return lastSeenTickets; }
    void SetLastSeenTickets(int32_t value) { lastSeenTickets = value; }
    int32_t CurrentAttempt() const override { return currentAttempt; }
    void SetCurrentAttempt(int32_t value) { currentAttempt = value; }
    bool CanShowProgressPopup() const override { return canShowProgressPopup; }
    void SetCanShowProgressPopup(bool value) { canShowProgressPopup = value; }
    bool CanLoseProgress() const override;
    // Whether the player gets tickets if he wins the level that he plays or is about to play.
    bool WillBringTickets() const override;

    // --- Prizes ---

    int32_t GetPrizeCount() const { return int32_t(prizes.size()); }
    const PrizeInfo &GetPrizeInfo(int32_t index) const { return prizes.at(size_t(index)); }
    bool IsPrizeInStock(int32_t index) const { return StockOf(index) > 0; }
    bool AreAllSoldOut() const;
    bool IsAnySoldOut() const;
    int32_t TotalCost(int32_t index) const { return GetPrizeInfo(index).Price * GetPrizeInfo(index).InitialStock; }
    int32_t TotalStoreCost() const;
    // Whether the player has enough tickets for at least one prize, even if that is sold out.
    bool CanBuyPrize() const;
    // True if the shop sells this collection and the player lacks a part of it.
    bool HasWearableCollection(const Norvex::DataId *collectionDefinition) const;
    // In Unix seconds.
    int64_t NextRestockTime(int64_t now) const;
    Signal<PrizeShopQuestModel> OnPrizeRestock;

    void PurchasePrize(int32_t index, const std::string &rewardPopupTitle);
    void GrantFreeTickets(bool firstTime);
    void QAActivate() { Activate(); }

    static void Describe(TypeDescription<PrizeShopQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    int32_t FromLevelButtons(std::string_view name) const;
    int32_t LevelOfWorld(std::string_view record) const;
    void SetLevelOfWorld(std::string_view record, int32_t level);
    int32_t StockOf(int32_t index) const;
    List Inventory() const { return ConfigData<List>("prizeInventory", List(nullptr)); }

    void OnTimeKnown(TimeSpan);
    void OnStateArrived();
    void UpdateTimeStamps();
    void TakeTimesOf(const IThemeService &themes);
    void SetInitialIndex();
    void UpdatePrizeSet(bool updateStock);
    void Restock();
    // Replaces the prizes if their time is over. Does nothing while the clock may be wrong.
    void RestockIfDue();
    void Reward(const std::string &name, int32_t tickets);
    void OnPrizeBought(int32_t index);

    void OnThemeDataChanged(bool isSeenFirstTime);
    // If a new run of the theme has begun, removes the tickets and counts of the earlier run.
    void BeginRun();
    void OnTimeboxFinished(Norvex::TimeboxEventFinishedEvent &event);
    void OnLevelLoaded();
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnLevelLost();

    std::vector<PrizeInfo> prizes;
    int32_t prizeInventoryIndex = 0;
    int64_t eventStartTime = 1541401200;
    int64_t eventEndTime = std::numeric_limits<int32_t>::max();
    int32_t lastSeenTickets = 0;
    int32_t currentAttempt = 1;
    bool canShowProgressPopup = false;
    bool hasProgressed = false;
    std::shared_ptr<PrizeShopPurchaseContext> purchase;
};

}
