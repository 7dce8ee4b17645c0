/*
 * Runs the Chocolate Box: wins bring tickets, each ticket opens a box, and the rail decides what
 * it holds. Tickets, used tickets and the drawn board live in the saved quest state, while the
 * rail is read from the event's settings in Initialize. ResetBoard draws a board and works out how
 * many used tickets complete each chest and the next bonus. OnLevelPreWin adds tickets up to the
 * cap; UseTicket spends one and has the quest states checked. A completed bonus comes back through
 * ChocolateBoxSubQuestCompleteEvent, and the next bonus step is sought.
 */
#include "Game/LiveEvents/ChocolateBox/ChocolateBoxQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Player/User.h"
#include "Game/Rewards/ShownRewards.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GameServices/quest/QuestManager.h"

#include <map>
#include <numeric>

namespace Tarrowby {

using namespace Norvex;

// --- Starting ---

void ChocolateBoxQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                        QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    CanShowProgress = true;
    ClearGrantedTicketsOnLastWin();
    rail = {};
    if (const Dictionary definition = ConfigData<Dictionary>("chocolateBoxRail", nullptr))
        rail.FromObject(definition);
    // A time below 1 requests no reset. ResetBoard stores the requested time, so each request
    // works once: with 100 stored and 200 requested the board is renewed, and the next Initialize
    // finds 200 on both sides.
    if (RequestForceBoardResetAt() < 1 || ForceBoardResetAt() >= RequestForceBoardResetAt())
        return;
    // Read before ResetBoard, which sets the tickets to 0.
    const int32_t tickets = Tickets();
    ResetBoard(false);
    SetTickets(std::max(0, tickets));
}
void ChocolateBoxQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    // With optIn at 0 the player counts as joined at once; otherwise StartOptedIn has to set the
    // flag before wins bring tickets.
    SetStateData("optedIn", OptIn() == 0);
    ResetBoard(false);
    user->ApplyChanges();
}
void ChocolateBoxQuestModel::AddEventListeners() {
    using Self = ChocolateBoxQuestModel;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::ClearGrantedTicketsOnLastWin);
    handlers.Add<ChocolateBoxSubQuestCompleteEvent>(this, &Self::OnSubQuestComplete);
}
void ChocolateBoxQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    CanShowProgress = false;
    PreLevelTicketCount = Tickets();
}
void ChocolateBoxQuestModel::Complete() { questManager().ForceComplete(Id()); }

std::string ChocolateBoxQuestModel::BonusSubquestEventID() const {
    const std::vector<std::string> ids = SubQuestIds();
    return ids.empty() ? "" : ids.back();
}

// --- A new board ---

void ChocolateBoxQuestModel::ResetBoard(bool newPurchase) {
    SetStateData("forceBoardReset", RequestForceBoardResetAt());
    SetStateData("spendTicketReminderAt", 0);
    SetTickets(0);
    // Must be 0 before the two Setup calls below, which search the rail from TicketsUsed on.
    SetStateData("ticketsUsed", 0);
    SetStateData("ticketsToCompleteBonusQuest", -1);
    if (newPurchase)
        SetStateData("purchasedBoxes", PurchasedBoxes() + 1);
    DrawBoard();
    DrawRewards();
    SetTicketsCap();
    SetupSubquestCompletionConditions();
    SetupSubquestBonusCompetionCondition();
}

static std::vector<int32_t> ShuffledNumbers(size_t count) {
    std::vector<int32_t> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    Randomizer(Randomizer::RandomSeed()).ShuffleList(numbers);
    return numbers;
}
void ChocolateBoxQuestModel::DrawBoard() {
    List board;
    for (const int32_t cell : ShuffledNumbers(MAX_BOARD_CELLS))
        board.Add(cell);
    SetStateData("board", board);
}
// Writes one reward for each rail step, in the same order. Steps with "PrizePool" take the
// shuffled pool in turn and start over when it is used up: with three rewards in the order 2, 0,
// 1, a fourth such step gets reward 2 again.
void ChocolateBoxQuestModel::DrawRewards() {
    const auto &pool = Services::Config()->Get<ChocolateBoxBonusRewardsConfig>()->rewardItems;
    const std::vector<int32_t> order = ShuffledNumbers(pool.size());
    size_t drawn = 0;
    List rewards;
    for (const auto &step : rail.railItems) {
        // The test for an empty pool also keeps the modulo below from dividing by 0.
        const bool isDrawn = step.reward == "PrizePool" && !pool.empty();
        const auto *prize = isDrawn ? &pool[size_t(order[drawn++ % order.size()])] : nullptr;
        rewards.Add(Dictionary{{"r1", Dictionary{{"type", prize ? prize->reward : step.reward},
                                                 {"amount", prize ? prize->amount : step.amount}}}});
    }
    SetStateData("taskRewards", rewards);
}
// Walks back from the end of the rail to the last step that is not the bonus's. If only steps 24
// and 25 belong to the bonus, the cap becomes 23. Without ticketsCapAtLastChest, or if no such
// step is found, it stays 25.
void ChocolateBoxQuestModel::SetTicketsCap() {
    int32_t cap = MAX_BOARD_CELLS;
    const std::string bonus = BonusSubquestEventID();
    for (size_t step = rail.railItems.size(); TicketsCapAtLastChest() && step > 0; --step)
        if (rail.railItems[step - 1].eventId != bonus) {
            cap = int32_t(step);
            break;
        }
    SetStateData("ticketsCap", cap);
}

// Later steps overwrite earlier ones, so each id ends with its last step, counted from 1: the ids
// A, A, B, A give A 4 and B 3. Steps already opened are left out, so a chest with none left keeps
// its old target.
void ChocolateBoxQuestModel::SetupSubquestCompletionConditions() {
    std::map<std::string, int32_t> lastSteps;
    for (int32_t step = TicketsUsed(); step < int32_t(rail.railItems.size()); ++step)
        lastSteps[rail.railItems[size_t(step)].eventId] = step + 1;
    for (const auto &[id, step] : lastSteps) {
        auto *chest = dynamic_cast<ChocolateBoxSubQuestModel *>(questModelManager().GetById(id));
        if (chest && chest->TicketsToComplete() != 0)
            chest->SetTicketsToComplete(step);
    }
}
void ChocolateBoxQuestModel::SetupSubquestBonusCompetionCondition(const std::string &eventId) {
    int32_t ticketsToComplete = -1;
    // Finds the first bonus step not yet opened. With bonus steps 5 and 10 and 5 tickets used, the
    // search starts at step 6 and gives 10.
    for (int32_t step = TicketsUsed(); ticketsToComplete == -1 && step < int32_t(rail.railItems.size()); ++step) {
        const std::string &id = rail.railItems[size_t(step)].eventId;
        const auto *chest = eventId.empty() || id == eventId
                                ? dynamic_cast<const ChocolateBoxSubQuestModel *>(questModelManager().GetById(id))
                                : nullptr;
        if (chest && chest->IsBonusSubquest())
            ticketsToComplete = step + 1;
    }
    SetStateData("ticketsToCompleteBonusQuest", ticketsToComplete);
}

// --- Tickets ---

bool ChocolateBoxQuestModel::CanMakeProgressOnLevelWin() const {
    return BaseTBQuestModel::CanMakeProgressOnLevelWin() && OptedIn() && !HasMaxedTickets();
}
bool ChocolateBoxQuestModel::CanShowBadge() const {
    // The last grant is taken off, so the badge stays after the win that fills the cap. With a cap
    // of 25, 20 used and 5 held, 2 of them new, HasMaxedTickets is true, but 23 is still below the
    // cap.
    return BaseTBQuestModel::CanMakeProgressOnLevelWin() && OptedIn() && !HasMaxedTicketsMinusLastGranted();
}
int32_t ChocolateBoxQuestModel::TicketsForWin() const {
    return TicketsOnWin() + (FirstAttemptWinOnLevel() ? TicketsOnFirstAttemptWin() : 0);
}
int32_t ChocolateBoxQuestModel::BadgeTicketCount() const {
    if (grantedTicketsOnLastWin > 0)
        return grantedTicketsOnLastWin;
    const int32_t tickets = TicketsForWin();
    // Takes off what would go over the cap. With a cap of 25, 20 used, 4 held and 2 for a win, one
    // ticket is too many and the badge shows 1.
    return tickets - std::max(0, TicketsUsed() + tickets + Tickets() - TicketsCap());
}

void ChocolateBoxQuestModel::OnLevelPreWin() {
    if (!CanMakeProgressOnLevelWin())
        return;
    // The check above ensures that at least one more ticket fits, so the clamp's upper limit is
    // not below its lower one, which std::clamp requires.
    grantedTicketsOnLastWin = std::clamp(TicketsForWin(), 0, TicketsCap() - TicketsUsed() - Tickets());
    SetTickets(Tickets() + grantedTicketsOnLastWin);
    RewardGrantedEvent event;
    event.Reward = std::make_shared<RewardModel>("ChocolateBoxTicket", grantedTicketsOnLastWin,
                                                 Dictionary{{RewardModelUtil::SHOW_REWARDS, false}});
    event.Source = this;
    Services::Event()->Dispatch(event);
    CanShowProgress = true;
}
void ChocolateBoxQuestModel::StartOptedIn() {
    if (OptedIn())
        return;
    SetStateData("optedIn", true);
    SetTickets(0);
}
void ChocolateBoxQuestModel::SetSpendTicketReminderAt() {
    if (SpendTicketReminderAt() == 0)
        SetStateData("spendTicketReminderAt", TimeFormat::NowCached());
}

// --- Boxes ---

int32_t ChocolateBoxQuestModel::UseTicket() {
    if (Tickets() < 1)
        return 0;
    // One ticket moves from held to used, so their sum, which HasMaxedTickets compares with the
    // cap, stays the same. Both are saved before the event goes out, so that listeners read the
    // new numbers.
    SetStateData("ticketsUsed", TicketsUsed() + 1);
    SetTickets(Tickets() - 1);
    Services::Event()->Dispatch<QuestProgressUpdatedEvent>();
    ServiceRef<QuestStateController>()->Check();
    if (const ServiceRef<IEventTrackingController> tracking; tracking)
        tracking->TrackProgress();
    return TicketsUsed();
}
void ChocolateBoxQuestModel::OnSubQuestComplete(ChocolateBoxSubQuestCompleteEvent &event) {
    // The id limits the search to later steps of the same sub-quest. With an empty rail the saved
    // target is kept.
    if (event.SubQuestModel && event.SubQuestModel->IsBonusSubquest() && !rail.railItems.empty())
        SetupSubquestBonusCompetionCondition(event.SubQuestModel->Id());
}

int32_t ChocolateBoxQuestModel::Order(int32_t taskIndex) const {
    const List board = Board();
    const int32_t index = taskIndex == -1 ? std::max(0, TicketsUsed() - 1) : taskIndex;
    const bool has = board && index >= 0 && index < int32_t(board.Count());
    return has ? TryConvert<int32_t>(board[size_t(index)]).value_or(0) : 0;
}
const ChocolateBoxRailConfig::RailItem *ChocolateBoxQuestModel::CurrentRailItem() const {
    // The last opened step has the index TicketsUsed() - 1; before the first ticket this is -1 and
    // gives null.
    return rail.GetRailItem(TicketsUsed() - 1);
}
bool ChocolateBoxQuestModel::TicketUsedOnPrize() const {
    return CurrentRailItem() && !CurrentRailItem()->reward.empty();
}
bool ChocolateBoxQuestModel::TicketUsedForChestPrize() const {
    return TicketUsedOnPrize() && !CurrentRailItem()->color.empty();
}

std::optional<ChocolateBoxQuestModel::WinData> ChocolateBoxQuestModel::GetWinData() const {
    const auto *step = CurrentRailItem();
    if (!step)
        return std::nullopt;
    WinData win{.IsMacaroon = !step->color.empty(), .BoardCell = Order(TicketsUsed() - 1)};
    // An id that ends in 2 gives ChestIndex 1. The number is clamped to 1 to 3, so the index stays
    // within 0 to 2; an empty id gives -1.
    if (win.IsMacaroon) {
        // The id of a chest ends in its number.
        win.ChestIndex = step->eventId.empty() ? -1 : std::clamp(step->eventId.back() - '0', 1, MAX_CHESTS) - 1;
        // Counts the pieces up to and including this step, so the chest's third piece gets cell 2.
        win.ChestCell = GetNumberMacaroonsInChest(step->eventId, TicketsUsed()) - 1;
    }
    return win;
}
int32_t ChocolateBoxQuestModel::GetNumberMacaroonsInChest(const std::string &eventId, int32_t ticketsUsed) const {
    const auto &steps = rail.railItems;
    const auto end = steps.begin() + std::clamp(ticketsUsed, 0, int32_t(steps.size()));
    return int32_t(std::count_if(steps.begin(), end, [&](const auto &step) { return step.eventId == eventId; }));
}

bool ChocolateBoxQuestModel::HasUnlockedSecondChest() const {
    // Sub-quests with a target above the cap do not count. With targets of 8, 15 and 25 and a cap
    // of 20, the result is true from 15 used tickets on. If none counts, it is true at once.
    int32_t last = 0;
    for (const std::string &id : SubQuestIds())
        if (const auto *chest = dynamic_cast<const ChocolateBoxSubQuestModel *>(questModelManager().GetById(id));
            chest && chest->TicketsToComplete() <= TicketsCap())
            last = std::max(last, chest->TicketsToComplete());
    return TicketsUsed() >= last;
}
std::string_view ChocolateBoxQuestModel::GetChocolateBoxState() {
    if (OptIn() > 0 && !OptedIn())
        return BoxState::NotOptedIn;
    if (!IsEventOver()) {
        if (!HasUnlockedSecondChest())
            return Tickets() != 0 ? BoxState::HasTickets : BoxState::NoTickets;
        // The reminder is due only while no time is stored for it; SetSpendTicketReminderAt ends
        // it until the next board.
        const bool reminds =
            HasMaxedTickets() && Tickets() >= 1 && SpendTicketReminderAt() == 0 && !TicketsCapAtLastChest();
        return reminds ? BoxState::SpendTicketReminderAndNewBox : BoxState::NewBox;
    }
    if (Tickets() > 0)
        return BoxState::EndWithTickets;
    Complete();
    return BoxState::EndNoTickets;
}

// --- A chest ---

void ChocolateBoxSubQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    // A target below 25 is kept; from 25 on, the main quest works the targets out again from the
    // rail.
    if (TicketsToComplete() < ChocolateBoxQuestModel::MAX_BOARD_CELLS)
        return;
    if (auto *box = dynamic_cast<ChocolateBoxQuestModel *>(questModelManager().GetById(MainQuestId()))) {
        box->SetupSubquestCompletionConditions();
        box->SetupSubquestBonusCompetionCondition();
    }
}
void ChocolateBoxSubQuestModel::OnQuestModelComplete(QuestModelCompleted &event) {
    BaseTBQuestModel::OnQuestModelComplete(event);
    // Passes on only this sub-quest's own completion, so that the main quest does not hear of one
    // completion from several sub-quests.
    if (event.QuestModel != this)
        return;
    ChocolateBoxSubQuestCompleteEvent completed;
    completed.SubQuestModel = this;
    Services::Event()->Dispatch(completed);
}

void ChocolateBoxQuestModel::Describe(TypeDescription<ChocolateBoxQuestModel> type) {
    // Keep these names and types in step with the ConfigData calls in the header.
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<Dictionary>(
                "chocolateBoxRail",
                EventSettings().Has<List>(
                    "railItems",
                    EventSettings().Has<std::string>("order", "eventId", "color", "reward").Has<int32_t>("amount")))
            .Has<int32_t>("cb_tickets", "cb_zauv_bonus", "optIn", "cb_eol_popup", "board_reset")
            .Has<bool>("ticketsCapAtLastChest")
            .Has<int64_t>("requestForceBoardResetAt"));
}
void ChocolateBoxSubQuestModel::Describe(TypeDescription<ChocolateBoxSubQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings().Has<bool>("bonusSubquest"));
}
DESCRIBED_TYPE(ChocolateBoxQuestModel, "Tarrowby.ChocolateBoxQuestModel")
DESCRIBED_TYPE(ChocolateBoxSubQuestModel, "Tarrowby.ChocolateBoxSubQuestModel")

}
