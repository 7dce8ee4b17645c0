#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/ChocolateBox/ChocolateBoxConfigs.h"

#include "Foundation/Signal.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct ChocolateBoxSubQuestCompleteEvent;

// The Chocolate Box: each ticket opens one of 25 boxes. Which box is random, but the contents come in the order that
// designers have set. Each sub-quest is a chest whose pieces lie in the boxes, except the last, which is the bonus.
class ChocolateBoxQuestModel : public BaseTBQuestModel {
public:
    static constexpr int32_t MAX_BOARD_CELLS = 25;
    static constexpr int32_t MAX_CHESTS = 3;

    struct BoxState {
        static constexpr std::string_view NotOptedIn = "notOptedIn";
        static constexpr std::string_view NoTickets = "noTickets";
        static constexpr std::string_view HasTickets = "hasTickets";
        static constexpr std::string_view NewBox = "newBox";
        static constexpr std::string_view SpendTicketReminderAndNewBox = "spendTicketReminderAndNewBox";
        static constexpr std::string_view EndWithTickets = "endWithTickets";
        static constexpr std::string_view EndNoTickets = "endNoTickets";
    };

    // What the last box held.
    struct WinData {
        // True if the box held a piece of a chest. ChestIndex and ChestCell tell which one.
        bool IsMacaroon = false;
        int32_t BoardCell = 0;
        int32_t ChestIndex = 0;
        int32_t ChestCell = 0;
    };

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool HasProgressed() const override { return PreLevelTicketCount < Tickets(); }
    void RefreshLastProgress() override;
    bool CanMakeProgressOnLevelWin() const override;

    // --- Settings ---

    int32_t TicketsOnWin() const { return ConfigData<int32_t>("cb_tickets", 1); }
    // The tickets that a win at the first attempt brings in addition to TicketsOnWin.
    int32_t TicketsOnFirstAttemptWin() const { return ConfigData<int32_t>("cb_zauv_bonus", 1); }
    // If above 0, the player has to join first.
    int32_t OptIn() const { return ConfigData<int32_t>("optIn", 0); }
    bool TicketsCapAtLastChest() const { return ConfigData<bool>("ticketsCapAtLastChest", false); }
    // Setting a later time than the last one gives the player a new board. He keeps his tickets.
    int64_t RequestForceBoardResetAt() const { return ConfigData<int64_t>("requestForceBoardResetAt", 0); }
    int32_t TicketsToActivatePopup() const { return ConfigData<int32_t>("cb_eol_popup", 0); }
    int32_t NewBoxCost() const { return ConfigData<int32_t>("board_reset", 20); }
    const std::vector<ChocolateBoxRailConfig::RailItem> &RailItems() const { return rail.railItems; }
    std::string BonusSubquestEventID() const;

    // --- Saved state ---

    int32_t Tickets() const { return GetStateData<int32_t>("tickets", 0); }
    // Also the number of open boxes.
    int32_t TicketsUsed() const { return GetStateData<int32_t>("ticketsUsed", 0); }
    // The most tickets that a board takes, including used ones.
    int32_t TicketsCap() const { return GetStateData<int32_t>("ticketsCap", MAX_BOARD_CELLS); }
    // The number of used tickets that completes the next bonus; -1 if none is left.
    int32_t TicketsToCompleteBonusQuest() const { return GetStateData<int32_t>("ticketsToCompleteBonusQuest", -1); }
    // The cells in the order in which they are opened.
    List Board() const { return GetStateData<List>("board", List(nullptr)); }
    // The reward of each step on the rail, as {"r1": {"type", "amount"}}.
    List TaskRewards() const { return GetStateData<List>("taskRewards", List(nullptr)); }
    int32_t PurchasedBoxes() const { return GetStateData<int32_t>("purchasedBoxes", 0); }
    bool OptedIn() const { return GetStateData<bool>("optedIn", false); }
    int64_t ForceBoardResetAt() const { return GetStateData<int64_t>("forceBoardReset", 0); }
    // In Unix seconds.
    int64_t SpendTicketReminderAt() const { return GetStateData<int64_t>("spendTicketReminderAt", 0); }
    // Stores the current time, but only once for each board.
    void SetSpendTicketReminderAt();
    int32_t ExpiresAt() const { return GetVarsData<int32_t>("expiresAt", 0); }

    // --- Tickets ---

    bool HasMaxedTickets() const { return Tickets() + TicketsUsed() >= TicketsCap(); }
    bool HasMaxedTicketsMinusLastGranted() const {
        return Tickets() + TicketsUsed() - grantedTicketsOnLastWin >= TicketsCap();
    }
    bool CanShowBadge() const;
    // The tickets that the last win has brought, until the next level is loaded; otherwise those that a win would
    // bring.
    int32_t BadgeTicketCount() const;
    int32_t MapBadgeTicketCount() const { return Tickets() - grantedTicketsOnLastWin; }
    int32_t GrantedTicketsOnLastWin() const { return grantedTicketsOnLastWin; }
    void ClearGrantedTicketsOnLastWin() { grantedTicketsOnLastWin = 0; }
    void DecrementGrantedTicketsOnLastWin() { grantedTicketsOnLastWin = std::max(0, grantedTicketsOnLastWin - 1); }
    void StartOptedIn();

    // --- Boxes ---

    // Opens the next box. Returns the number of open ones, or 0 without a ticket.
    int32_t UseTicket();
    // Returns the cell that a ticket opens. A taskIndex of 0 is the board's first ticket, -1 the last one used.
    int32_t Order(int32_t taskIndex) const;
    // The rail's item for the last opened box, or null.
    const ChocolateBoxRailConfig::RailItem *CurrentRailItem() const;
    bool TicketUsedOnPrize() const;
    bool TicketUsedForChestPrize() const;
    std::optional<WinData> GetWinData() const;
    int32_t GetNumberMacaroonsInChest(const std::string &eventId, int32_t ticketsUsed) const;
    // In spite of its name: true once all chests that the tickets can reach are open.
    bool HasUnlockedSecondChest() const;
    bool IsMultiButtonState() const { return HasUnlockedSecondChest() && TicketsUsed() < TicketsCap(); }
    // Returns one of BoxState. Also ends the event if there is neither time nor a ticket left.
    std::string_view GetChocolateBoxState();

    void ResetBoard(bool newPurchase);
    void SetupSubquestCompletionConditions();
    // Sets TicketsToCompleteBonusQuest to the number of used tickets that brings the next bonus, or to -1 if none is
    // left. Considers only the bonus of the sub-quest with this id, or all if the id is empty.
    void SetupSubquestBonusCompetionCondition(const std::string &eventId = {});
    void Complete();
    bool IsEventOver() const { return TimeLeft() < 1; }

    // A callback that refreshes the badge. Unused.
    Action RefreshBadge;
    void DoRefreshBadge() const { RefreshBadge(); }
    bool CanShowProgress = true;
    int32_t PreLevelTicketCount = 0;

    // These three are unused.
    bool CanShowComponents() const { return false; }
    int32_t Source = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ChocolateBoxQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void SetTickets(int32_t tickets) { SetStateData("tickets", tickets); }
    void DrawBoard();
    void DrawRewards();
    void SetTicketsCap();
    int32_t TicketsForWin() const;
    void OnLevelPreWin();
    void OnSubQuestComplete(ChocolateBoxSubQuestCompleteEvent &event);

    ChocolateBoxRailConfig rail;
    int32_t grantedTicketsOnLastWin = 0;
};

// One of the event's sub-quests: a chest, or the bonus.
class ChocolateBoxSubQuestModel final : public BaseTBQuestModel {
public:
    void Activate() override;

    // The number of used tickets that completes this sub-quest.
    int32_t TicketsToComplete() const { return GetVarsData<int32_t>("ticketsToComplete", 0); }
    void SetTicketsToComplete(int32_t tickets) { SetVarsData("ticketsToComplete", tickets); }
    bool IsBonusSubquest() const { return ConfigData<bool>("bonusSubquest", false); }

    static void Describe(TypeDescription<ChocolateBoxSubQuestModel> type);

protected:
    void OnQuestModelComplete(Norvex::QuestModelCompleted &event) override;
};

}
