/*
 * Runs the prize shop: the times of the fair, the set on sale and its stock, the tickets, and what
 * a won level brings. The set follows from the time since eventStartTime, so the order is
 * UpdateTimeStamps, SetInitialIndex, then UpdatePrizeSet or Restock. Restock lets the timebox
 * TIMEBOX end at the next restock, and its end leads to another Restock. Tickets come in through
 * Reward and are spent by PurchasePrize, whose success leads to OnPrizeBought. The stock lies in
 * the state data, while prizes and prizeInventoryIndex are worked out anew from the configuration
 * and the time.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"

#include "Game/Configuration/ThemeSetConfig.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPurchaseContext.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/ICurrency.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Themes/ThemeService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Numbers.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// The name of the saved time of the next restock, in Unix seconds.
static constexpr std::string_view STOCKED_UNTIL = "stockedUntil";

static TypedLogger &ShopLogger() { return Services::GetLogger<PrizeShopQuestModel>(); }

// Callers must test the result, which is null without a quest manager.
PrizeShopQuestModel *PrizeShopQuestModel::Find() {
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetFirstQuest<PrizeShopQuestModel>() : nullptr;
}

// --- Lifecycle ---

void PrizeShopQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                     QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    canShowProgressPopup = false;
    UpdateTimeStamps();
    SetInitialIndex();
    // Keeps the stored stock; one is created only if none exists yet.
    UpdatePrizeSet(false);
    // Tickets that the player already holds at the start don't count as new, so the popup doesn't
    // count them up.
    lastSeenTickets = TicketQuantity();
    // A 0 means that no run is recorded yet. Without this, BeginRun would take the present run for
    // a new one and could clear its tickets.
    if (TicketsStartTime() == 0)
        SetTicketsStartTime(eventStartTime);
    // RestockIfDue does nothing until the servers' time is known, so OnTimeKnown repeats the steps
    // above then.
    if (!ServersTime::IsKnown())
        ServersTime::BecameKnown().Add(Delegate(this, &PrizeShopQuestModel::OnTimeKnown));
    RestockIfDue();
}

void PrizeShopQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    // Begins a new run if the theme has changed while the player was away.
    BeginRun();
    lastSeenTickets = TicketQuantity();
    SetInitialIndex();
    // Unlike Initialize, which keeps stock that is still valid, an activation refills the shelf in
    // any case.
    Restock();
}

bool PrizeShopQuestModel::IsActive() const {
    return BaseTBQuestModel::IsActive() && !levelProgressionManager->IsSideContentActive();
}
// Gives milliseconds. A fair without an end gives millisecondsWithoutEnd, by which the popup knows
// that there is no closing date to show.
int64_t PrizeShopQuestModel::TimeLeft() const {
    return eventEndTime == ThemeService::NoEnd ? millisecondsWithoutEnd : SecondsLeft(eventEndTime) * 1000;
}
DateTime PrizeShopQuestModel::GetEndDate() const { return DateTime::FromUnixSeconds(eventEndTime).ToLocal(); }

void PrizeShopQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    hasProgressed = false;
}

void PrizeShopQuestModel::AddEventListeners() {
    using Self = PrizeShopQuestModel;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<TimeboxEventFinishedEvent>(this, &Self::OnTimeboxFinished);
    handlers.Add<FinishUserStateChangeEvent>(this, &Self::OnStateArrived);
    handlers.Add<LevelLoadedPreAttemptIncrement>(this, &Self::OnLevelLoaded);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelLost);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLevelLost);
    // A change of the configuration only updates the times here. The prizes and the stock stay
    // until the next restock.
    handlers.Add<ConfigChangeEvent>(this, &Self::UpdateTimeStamps);
    // This subscription doesn't go through handlers, so RemoveEventListeners has to remove it
    // itself.
    if (const ServiceRef<IThemeService> themes; themes)
        themes->OnThemeDataChanged.Add(Delegate(this, &Self::OnThemeDataChanged));
}
void PrizeShopQuestModel::RemoveEventListeners() {
    BaseTBQuestModel::RemoveEventListeners();
    if (const ServiceRef<IThemeService> themes; themes)
        themes->OnThemeDataChanged.Remove(Delegate(this, &PrizeShopQuestModel::OnThemeDataChanged));
}

// --- Time ---

void PrizeShopQuestModel::OnTimeKnown(TimeSpan) {
    // Does nothing if the fair no longer exists: it may have been removed just before this call.
    if (!Inventory())
        return;
    // Until now the index came from the last time heard, which may lie several restocks back. The
    // old index is kept to see whether the shelf has changed.
    const int32_t soldBefore = prizeInventoryIndex;
    UpdateTimeStamps();
    SetInitialIndex();
    UpdatePrizeSet(false);
    RestockIfDue();
    // Updates an open shop, where the player would otherwise pay for a prize that he doesn't see.
    if (prizeInventoryIndex != soldBefore)
        OnPrizeRestock.Raise();
}

// Without a theme, or until the configuration has told the theme's times, the fair uses its own times.
void PrizeShopQuestModel::UpdateTimeStamps() {
    // Until the servers have told the time, an old theme may count as active. Its times are used only if it ends after
    // the fair begins.
    if (const ServiceRef<IThemeService> themes; themes && themes->IsThemeActive()) {
        // Writes both times even if the test below then rejects them; in that case the lines at
        // the end overwrite them.
        TakeTimesOf(*themes);
        if (eventEndTime > StartTime() / 1000)
            return;
    }
    // StartTime and EndTime are in milliseconds, the fields in seconds. An EndTime of 0 means that
    // the fair has no end.
    eventStartTime = StartTime() / 1000;
    eventEndTime = EndTime() > 0 ? EndTime() / 1000 : ThemeService::NoEnd;
}

// Takes over the start and the end of the theme. Several runs of a theme that follow each other count as one.
void PrizeShopQuestModel::TakeTimesOf(const IThemeService &themes) {
    eventStartTime = themes.ThemeStartTime();
    eventEndTime = themes.ThemeEndTime();
    const std::string name = themes.ThemeName();
    // Runs of the default theme aren't joined; its own start and end stay.
    if (name == ThemeService::DEFAULT_THEME_NAME)
        return;
    const auto *config = Services::Config()->Get<ThemeSetConfig>();
    if (!config || config->Themes.empty())
        return ShopLogger().Error("Theme set config or themes are null: using current theme start/end time instead of "
                                  "taking into count others with same name.");
    const std::vector<ThemeConfig> &runs = config->Themes;
    // Finds the present run by its name and start, since the same name can occur several times. If
    // it isn't listed, the theme's own times stay.
    const auto present = std::ranges::find_if(
        runs, [&](const ThemeConfig &run) { return run.ThemeName == name && run.StartTime == eventStartTime; });
    if (present == runs.end())
        return;
    // Relies on the runs being listed in order of time. Each further run of the same name moves
    // the end to its own, and the first run of another name stops the search. If that one is still
    // to come and starts before the end, it cuts the end short: with an end of 200 and another
    // theme starting at 150, the fair ends at 150.
    for (auto run = present + 1; run != runs.end(); ++run) {
        if (run->ThemeName != name) {
            if (run->StartTime > DateTimeUtil::GetUnixTime() && run->StartTime < eventEndTime)
                eventEndTime = run->StartTime;
            break;
        }
        eventEndTime = run->EndTime == 0 ? ThemeService::NoEnd : run->EndTime;
    }
    // Walks back to the first of the joined runs. If runs from 100 to 200 and from 200 to 300
    // share the name and the second is present, the start becomes 100. The test against begin
    // keeps run - 1 inside the list.
    for (auto run = present; run != runs.begin() && (run - 1)->ThemeName == name; --run)
        eventStartTime = (run - 1)->StartTime;
}

// Goes through the sets in a circle, one for each restock period. With three sets, a period of
// 86400 seconds and 400000 seconds passed, four periods are over, and 4 % 3 gives index 1. A time
// before the start counts as 0 and gives the first set, and so does an empty inventory.
void PrizeShopQuestModel::SetInitialIndex() {
    const List sets = Inventory();
    const int64_t count = sets ? int64_t(sets.Count()) : 0;
    const int64_t passed = std::max<int64_t>(0, LastHeardTime::Now() / 1000 - eventStartTime);
    prizeInventoryIndex = count > 0 ? int32_t(passed / PrizeRestockDuration() % count) : 0;
}
// Counts the periods from eventStartTime, as SetInitialIndex does, so a restock falls where the
// index changes. With a start of 1000, a period of 100 and now at 1250, two periods are over and
// the result is 1300. At exactly 1300 it is 1400, so the result lies after now.
int64_t PrizeShopQuestModel::NextRestockTime(int64_t now) const {
    const int64_t period = PrizeRestockDuration();
    return eventStartTime + period + period * ((now - eventStartTime) / period);
}

void PrizeShopQuestModel::OnThemeDataChanged(bool isSeenFirstTime) {
    // A theme that was seen before must not refill the stock again.
    if (!isSeenFirstTime)
        return;
    BeginRun();
    SetInitialIndex();
    Restock();
}
void PrizeShopQuestModel::BeginRun() {
    UpdateTimeStamps();
    // A start other than the recorded one means a new run. If the settings don't ask for a reset,
    // the tickets carry over and only the start is recorded.
    if (ResetTicketsOnRecurrence() && TicketsStartTime() != eventStartTime) {
        lastSeenTickets = 0;
        // The start time in the id ties this reset to one run, so the next run gets a reset of its
        // own.
        PaidOnce::PayQuest(Id(), Format("{0}/begin", eventStartTime), [this] { SetTicketQuantity(0); });
        // Lets GrantFreeTickets pay once more in the new run.
        SetGrantedFreeTickets(false);
        SetStateData("lastTicketRewardLevelDictionary", Dictionary());
    }
    // Must follow the comparison above, which needs the start of the former run.
    SetTicketsStartTime(eventStartTime);
}

// --- Prizes ---

void PrizeShopQuestModel::UpdatePrizeSet(bool updateStock) {
    // Ends all references that GetPrizeInfo has given out, so work that finishes later must keep
    // an index instead.
    prizes.clear();
    // Stock is written anew on request, or if none is stored yet. Otherwise only the list of
    // prizes is rebuilt and the stored numbers stay.
    const bool refills = updateStock || !PrizeStock();
    const List stock = refills ? List() : PrizeStock();
    const List sets = Inventory();
    // An index past the last set gives an empty value, and so no prizes.
    const Value set = sets && prizeInventoryIndex < int32_t(sets.Count()) ? sets[size_t(prizeInventoryIndex)] : Value();
    if (set.IsList()) {
        for (const Value &entry : set.AsList()) {
            const Dictionary prize = entry.IsDictionary() ? entry.AsDictionary() : Dictionary();
            // An entry that can't be read still takes a place, with price and stock 0. Otherwise
            // the prizes after it would no longer match their places in the stock.
            PrizeInfo &info = prizes.emplace_back();
            info.RewardInfo.FromObject(prize);
            info.Price = Lenient<int32_t>(prize, "price").value_or(0);
            info.InitialStock = Lenient<int32_t>(prize, "stock").value_or(0);
            if (refills)
                stock.Add(info.InitialStock);
        }
    }
    if (refills)
        SetStateData("prizeStock", stock);
    if (prizes.empty())
        ShopLogger().Error("Failed to parse prize data!");
}

// Needs prizeInventoryIndex to be set already, since it fills the stock of that set.
void PrizeShopQuestModel::Restock() {
    UpdatePrizeSet(true);
    const int64_t now = TimeFormat::NowCached(), next = NextRestockTime(now);
    // Saved with the state, so that RestockIfDue can tell old stock even where the timebox is
    // still running.
    SetStateData(STOCKED_UNTIL, next);
    const ServiceRef<ITimeboxService> timeboxes;
    // An active timebox is moved to the new end. Otherwise a new one is added that lasts for the
    // rest of the period: 50 seconds if now is 1250 and next is 1300.
    if (const ITimeboxService::Timebox timebox = timeboxes->GetEvent(TIMEBOX); timebox->IsActive())
        timebox->SetEndTime(next);
    else
        timeboxes->AddEvent({.Id = std::string(TIMEBOX), .Duration = next - now});
    // Raised last, because the listeners read the new prizes and the end of the timebox.
    OnPrizeRestock.Raise();
}

// Restocks if needed, since the state of another device may contain the stock of an earlier day.
void PrizeShopQuestModel::OnStateArrived() {
    if (!IsActive())
        return;
    SetInitialIndex();
    RestockIfDue();
}

void PrizeShopQuestModel::RestockIfDue() {
    // A saved time of 0 means that none was stored, which doesn't count as old. With 1300 saved
    // and now at 1350, the stock is old.
    const auto isOld = [this] {
        const auto until = GetStateData<int64_t>(STOCKED_UNTIL, 0);
        return until > 0 && until <= TimeFormat::NowCached();
    };
    // Waits for the servers' time, since the stock must not be refilled by a clock that may be
    // wrong.
    if (ServersTime::IsKnown() && (!ServiceRef<ITimeboxService>()->GetEvent(TIMEBOX)->IsActive() || isOld()))
        Restock();
}

// Determines the prizes from the time, since the game may have slept through more than one restock.
void PrizeShopQuestModel::OnTimeboxFinished(TimeboxEventFinishedEvent &event) {
    // Inventory() is null once the fair has been removed from the configuration.
    if (!event.Model || event.Model->Id() != TIMEBOX || !Inventory())
        return;
    SetInitialIndex();
    Restock();
}

// Missing stock, an index outside it and an entry that isn't a number all give 0, so in doubt a
// prize counts as sold out.
int32_t PrizeShopQuestModel::StockOf(int32_t index) const {
    const List stock = PrizeStock();
    return stock && index >= 0 && index < int32_t(stock.Count()) ? TryConvert<int32_t>(stock[size_t(index)]).value_or(0)
                                                                 : 0;
}
// Without stored stock, or with an empty list, all counts as sold out, whereas IsAnySoldOut is
// false in both cases.
bool PrizeShopQuestModel::AreAllSoldOut() const {
    const List stock = PrizeStock();
    return !stock || std::all_of(stock.begin(), stock.end(),
                                 [](const Value &left) { return TryConvert<int32_t>(left).value_or(0) < 1; });
}
bool PrizeShopQuestModel::IsAnySoldOut() const {
    const List stock = PrizeStock();
    return stock && std::any_of(stock.begin(), stock.end(),
                                [](const Value &left) { return TryConvert<int32_t>(left).value_or(0) < 1; });
}
// The price of the whole shelf when full, whatever has been sold since. Two pieces at 10 tickets
// and four at 5 make 40.
int32_t PrizeShopQuestModel::TotalStoreCost() const {
    int32_t cost = 0;
    for (const PrizeInfo &prize : prizes)
        cost += prize.Price * prize.InitialStock;
    return cost;
}
bool PrizeShopQuestModel::CanBuyPrize() const {
    return std::ranges::any_of(prizes, [this](const PrizeInfo &prize) { return prize.Price <= TicketQuantity(); });
}

// True if the given collection is the one that this fair offers and the player doesn't own all of
// it yet.
bool PrizeShopQuestModel::HasWearableCollection(const DataId *collectionDefinition) const {
    if (!collectionDefinition || collectionDefinition->Name().empty() ||
        collectionDefinition->Name() != WearableCollectionName())
        return false;
    const ServiceRef<IPetAvatarManager> pets;
    const auto *wardrobe = pets ? pets->GetModule<IWardrobeModule>() : nullptr;
    return wardrobe && !wardrobe->HasWholeCollection(collectionDefinition->Name());
}

void PrizeShopQuestModel::PurchasePrize(int32_t index, const std::string &rewardPopupTitle) {
    // A wrong index throws, while a prize that is sold out or too dear is only logged and not
    // bought.
    if (index < 0 || index >= GetPrizeCount())
        throw ArgumentError("Invalid Prize Index!");
    const PrizeInfo &prize = GetPrizeInfo(index);
    if (!IsPrizeInStock(index))
        return ShopLogger().Error("Attempting to purchase prize that is Out of Stock!");
    if (TicketQuantity() < prize.Price)
        return ShopLogger().Error("Attempting to purchase prize without enough tickets!");
    // Held in a member, so that the context outlives this call if the purchase finishes later.
    purchase = std::make_shared<PrizeShopPurchaseContext>();
    // All prizes share one product. The context's cost, rewards and slot tell them apart.
    purchase->productId = PurchaseSku();
    purchase->Cost = prize.Price;
    purchase->Rewards.assign(prize.RewardInfo.Rewards().begin(), prize.RewardInfo.Rewards().end());
    purchase->Slot = ToText(index);
    purchase->displayName = rewardPopupTitle;
    // Takes the index and not the prize, since a restock before the end of the purchase would
    // replace the list that the reference points into.
    purchase->onComplete = {this, [this, index](bool success) {
                                if (success)
                                    OnPrizeBought(index);
                            }};
    ServiceRef<Tarrowby::IPurchaseService>()->Purchase(*purchase);
}

void PrizeShopQuestModel::OnPrizeBought(int32_t index) {
    // Changes a copy, so that the stored list is replaced as a whole by SetStateData and not
    // altered in place.
    const List stock = Value(PrizeStock()).Clone().AsList();
    const int32_t left = StockOf(index) - 1;
    stock[size_t(index)] = left;
    // Stored before the events go out, so that their listeners already see the lower stock.
    SetStateData("prizeStock", stock);
    PrizeShopPrizePurchased bought;
    bought.Slot = index;
    Services::Event()->Dispatch(bought);

    const PrizeInfo &prize = GetPrizeInfo(index);
    QuestUpdateEvent told;
    told.EventId = Id();
    // The last piece of slot 2 in set 1 gives an id that starts with pps_slot2_1 and ends with
    // st0.
    told.SubEventId = Format("pps_slot{0}_{1}{2}st{3}", index, prizeInventoryIndex, prize.BundleString(), left);
    // The share sold, in percent: with 4 pieces at first and 3 left it is 25. One of 8 is 12.5,
    // which rounds to the even 12. The max avoids a division by zero for a prize without initial
    // stock.
    told.CompletionRate = int32_t(RoundHalfEven(100.0 * (prize.InitialStock - left) / std::max(1, prize.InitialStock)));
    told.TaskRequiredQuantity = TotalCost(index);
    Services::Event()->Dispatch(told);
    // Only the sale that empties the shelf sends the second report.
    if (!AreAllSoldOut())
        return;
    QuestUpdateEvent soldOut;
    soldOut.EventId = Id();
    soldOut.SubEventId = "pps_storebuyout";
    soldOut.CompletionRate = 100;
    soldOut.TaskRequiredQuantity = TotalStoreCost();
    Services::Event()->Dispatch(soldOut);
}

// --- Tickets ---

static ICurrency &Tickets(const Inventory &inventory) {
    return *inventory.GetCurrency(Store::Currencies::PRIZE_SHOP_TICKETS);
}
int32_t PrizeShopQuestModel::TicketQuantity() const { return Tickets(*inventory).Quantity(); }
void PrizeShopQuestModel::SetTicketQuantity(int32_t tickets) { Tickets(*inventory).SetQuantity(tickets); }

void PrizeShopQuestModel::Reward(const std::string &name, int32_t tickets) {
    // The start time in the name keeps the rewards of different runs apart, even for the same
    // level.
    Pay(Format("{0}/{1}", eventStartTime, name), {{std::string(Store::Currencies::PRIZE_SHOP_TICKETS), tickets}});
    // Takes the tickets out of the reward flow; the shop's popup counts them up from
    // LastSeenTickets.
    if (const ServiceRef<IRewardFlowManager> shown; shown)
        shown->RemoveRewards(*RewardSource());
}
void PrizeShopQuestModel::GrantFreeTickets(bool firstTime) {
    if (GrantedFreeTickets())
        return;
    // Set before paying, so that a second call during the payment grants nothing.
    SetGrantedFreeTickets(true);
    Reward("free", firstTime ? InitialFreeTickets() : RecurringFreeTickets());
}

// Attempts count from 1, and those past the end of the list get its last entry. With the rewards
// 5, 3 and 1, the first attempt brings 5, the third 1 and the seventh 1 as well. An attempt below
// 1 or an empty list brings none.
int32_t PrizeShopQuestModel::GetNumTicketsForAttempt(int32_t attempt) const {
    const List tickets = ConfigData<List>("ticketRewards", List(nullptr));
    if (attempt < 1 || !tickets || tickets.Count() == 0)
        return 0;
    return TryConvert<int32_t>(tickets[std::min(size_t(attempt), tickets.Count()) - 1]).value_or(0);
}
int32_t PrizeShopQuestModel::FromLevelButtons(std::string_view name) const {
    return Lenient<int32_t>(ConfigData<Dictionary>("levelButtonTicketConfig", nullptr), name).value_or(0);
}
// Each type of level progression has its own record, and 0 means that there is none yet.
int32_t PrizeShopQuestModel::LevelOfWorld(std::string_view record) const {
    return GetStateDataAtPath<int32_t>(ToText(levelProgressionManager->Type()), 0, {record});
}
void PrizeShopQuestModel::SetLevelOfWorld(std::string_view record, int32_t level) {
    SetStateDataAtPath(ToText(levelProgressionManager->Type()), level, {record});
}

// --- Levels ---

void PrizeShopQuestModel::OnLevelLoaded() {
    // The event comes before the failed attempts are raised for this try. After two failures the
    // attempt is the third.
    currentAttempt =
        levelProgressionManager->Levels()[levelProgressionManager->CurrentLevel()].FailedAttemptsToWin() + 1;
}
bool PrizeShopQuestModel::CanLoseProgress() const {
    // True once the failures have risen since the level was loaded. After a load with one failure
    // currentAttempt is 2; when the failures reach 2, the test is 2 < 3.
    return currentAttempt <
           levelProgressionManager->Levels()[levelProgressionManager->CurrentLevel()].FailedAttemptsToWin() + 1;
}

void PrizeShopQuestModel::OnLevelLost() { canShowProgressPopup = hasProgressed = false; }

// Without a rewarded level so far, the next win brings tickets. After that the interval must have
// passed: with an interval of 5 and level 20 rewarded last, level 24 brings none and level 25
// does. An interval of 0 allows only the first.
bool PrizeShopQuestModel::WillBringTickets() const {
    const int32_t interval = GetLevelButtonTicketInterval(), last = LastTicketRewardLevel();
    return CanMakeProgressOnLevelWin() &&
           (last < 1 || (interval > 0 && levelDataPayload->CurrentLevel() - last >= interval));
}

void PrizeShopQuestModel::OnLevelPreWin(MatchGame::LevelPreWinEvent &event) {
    const int32_t level = event.levelNumber;
    // Clears the flags of the former level, so that a win without tickets leaves no progress or
    // popup behind.
    OnLevelLost();
    if (!WillBringTickets())
        return;
    // Must come after WillBringTickets, which measures the interval from the level stored before.
    SetLastTicketRewardLevel(level);
    Reward(Format("level {0}/{1}", levelProgressionManager->Type(), level), GetNumTicketsForAttempt(currentAttempt));
    hasProgressed = true;
    const int32_t lastPopup = LastProgressPopupLevel();
    const bool isDue = lastPopup < 1 || level - lastPopup >= DisplayProgressInterval();
    // While the free tickets are waiting, the popup may show after any win that brings tickets.
    // Later it needs both the interval and a prize that the tickets can pay for: with an interval
    // of 10 and the last popup at level 30, it is due from level 40.
    canShowProgressPopup = !GrantedFreeTickets() || (isDue && CanBuyPrize());
    // Recorded only if the popup may show, so that the interval isn't counted from a win that
    // showed nothing.
    if (canShowProgressPopup)
        SetLastProgressPopupLevel(level);
}

void PrizeShopQuestModel::Describe(TypeDescription<PrizeShopQuestModel> type) {
    // The names and types must match what the code reads from the configuration, such as price and
    // stock in UpdatePrizeSet.
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<List>("ticketRewards")
            .Has<List>("prizeInventory", EventSettings().Has<int32_t>("price", "stock").Has<Value>("rewards"))
            .Has<Dictionary>("levelButtonTicketConfig", EventSettings().Has<int32_t>("interval", "numToShow"))
            .Has<bool>("resetTicketsOnRecurrence")
            .Has<int32_t>("prizeRestockDuration", "initialFreeTickets", "recurringFreeTickets",
                          "displayProgressInterval")
            .Has<std::string>("wearableCollectionName", "purchaseSku"));
}
DESCRIBED_TYPE(PrizeShopQuestModel, "Tarrowby.PrizeShopQuestModel")

// --- Analytics ---

class PrizeShopQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "OndrellasPrizeShop"; }
    // The number of prizes in the present set, or 0 for a model of another kind.
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *shop = dynamic_cast<const PrizeShopQuestModel *>(&model);
        return shop ? shop->GetPrizeCount() : 0;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        // An active fair reports the full quantity, so five prizes give five of five; an inactive
        // one reports 0.
        return model.IsActive() ? GetRequiredQuantity(model) : 0;
    }
    static void Describe(TypeDescription<PrizeShopQuestTracking> type) { type.Base<BaseQuestTracking>(); }

protected:
    // Does nothing, since the shop itself reports each prize to analytics.
    void TrackProgress(IEventModel &) override {}
};
DESCRIBED_TYPE(PrizeShopQuestTracking, "Tarrowby.PrizeShopQuestTracking")

}
