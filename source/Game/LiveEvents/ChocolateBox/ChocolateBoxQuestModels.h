#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/ChocolateBox/ChocolateBoxConfigs.h"

#include "Foundation/Signal.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

struct ChocolateBoxSubQuestCompleteEvent;

// The Chocolate Box: a board of 25 boxes. Each ticket opens the next one, in an order that is drawn with the board;
// what is inside follows the designers' rail. Some steps of the rail belong to a chest, which is a sub-quest, and the
// last sub-quest is the bonus.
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
        // It is a piece of a chest, which stands at this place in it.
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

    // --- What designers set ---

    int32_t TicketsOnWin() const { return ConfigData<int32_t>("cb_tickets", 1); }
    // On top of the others.
    int32_t TicketsOnFirstAttemptWin() const { return ConfigData<int32_t>("cb_zauv_bonus", 1); }
    // The player has to say yes first.
    int32_t OptIn() const { return ConfigData<int32_t>("optIn", 0); }
    bool TicketsCapAtLastChest() const { return ConfigData<bool>("ticketsCapAtLastChest", false); }
    // A later one than before gives the player a new board, for the tickets that he has.
    int64_t RequestForceBoardResetAt() const { return ConfigData<int64_t>("requestForceBoardResetAt", 0); }
    int32_t TicketsToActivatePopup() const { return ConfigData<int32_t>("cb_eol_popup", 0); }
    int32_t NewBoxCost() const { return ConfigData<int32_t>("board_reset", 20); }
    const std::vector<ChocolateBoxRailConfig::RailItem> &RailItems() const { return rail.railItems; }
    std::string BonusSubquestEventID() const;

    // --- What is kept ---

    int32_t Tickets() const { return GetStateData<int32_t>("tickets", 0); }
    // As many boxes are open.
    int32_t TicketsUsed() const { return GetStateData<int32_t>("ticketsUsed", 0); }
    // The most that a board takes, spent ones included.
    int32_t TicketsCap() const { return GetStateData<int32_t>("ticketsCap", MAX_BOARD_CELLS); }
    // The step of the rail, from 1, that the bonus waits for; -1 is none.
    int32_t TicketsToCompleteBonusQuest() const { return GetStateData<int32_t>("ticketsToCompleteBonusQuest", -1); }
    // The cells in the order in which they are opened.
    List Board() const { return GetStateData<List>("board", List(nullptr)); }
    // [{"r1": {"type", "amount"}}], one for each step of the rail.
    List TaskRewards() const { return GetStateData<List>("taskRewards", List(nullptr)); }
    int32_t PurchasedBoxes() const { return GetStateData<int32_t>("purchasedBoxes", 0); }
    bool OptedIn() const { return GetStateData<bool>("optedIn", false); }
    int64_t ForceBoardResetAt() const { return GetStateData<int64_t>("forceBoardReset", 0); }
    // In Unix seconds.
    int64_t SpendTicketReminderAt() const { return GetStateData<int64_t>("spendTicketReminderAt", 0); }
    // Once on each board.
    void SetSpendTicketReminderAt();
    int32_t ExpiresAt() const { return GetVarsData<int32_t>("expiresAt", 0); }

    // --- Tickets ---

    bool HasMaxedTickets() const { return Tickets() + TicketsUsed() >= TicketsCap(); }
    bool HasMaxedTicketsMinusLastGranted() const {
        return Tickets() + TicketsUsed() - grantedTicketsOnLastWin >= TicketsCap();
    }
    bool CanShowBadge() const;
    // Those of the last win, else those that a win would bring.
    int32_t BadgeTicketCount() const;
    int32_t MapBadgeTicketCount() const { return Tickets() - grantedTicketsOnLastWin; }
    int32_t GrantedTicketsOnLastWin() const { return grantedTicketsOnLastWin; }
    void ClearGrantedTicketsOnLastWin() { grantedTicketsOnLastWin = 0; }
    void DecrementGrantedTicketsOnLastWin() { grantedTicketsOnLastWin = std::max(0, grantedTicketsOnLastWin - 1); }
    void StartOptedIn();

    // --- Boxes ---

    // Opens the next box. The number of open ones, or 0 without a ticket.
    int32_t UseTicket();
    // The cell of a step of the rail, from 0; -1 stands for the last opened one.
    int32_t Order(int32_t taskIndex) const;
    // That of the last opened box, or none.
    const ChocolateBoxRailConfig::RailItem *CurrentRailItem() const;
    bool TicketUsedOnPrize() const;
    bool TicketUsedForChestPrize() const;
    std::optional<WinData> GetWinData() const;
    int32_t GetNumberMacaroonsInChest(const std::string &eventId, int32_t ticketsUsed) const;
    // All chests that the tickets reach.
    bool HasUnlockedSecondChest() const;
    bool IsMultiButtonState() const { return HasUnlockedSecondChest() && TicketsUsed() < TicketsCap(); }
    // One of BoxState. Asking ends an event that has neither time nor tickets left.
    std::string_view GetChocolateBoxState();

    void ResetBoard(bool newPurchase);
    void SetupSubquestCompletionConditions();
    // For that sub-quest, or for all where there is none.
    void SetupSubquestBonusCompetionCondition(const std::string &eventId = {});
    void Complete();
    bool IsEventOver() const { return TimeLeft() < 1; }

    // For its badge.
    Action RefreshBadge;
    void DoRefreshBadge() const { RefreshBadge(); }
    bool CanShowProgress = true;
    int32_t PreLevelTicketCount = 0;

    // As it would be for an achievement.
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

// A chest, or the bonus.
class ChocolateBoxSubQuestModel final : public BaseTBQuestModel {
public:
    void Activate() override;

    // The step of the rail, from 1, that completes it.
    int32_t TicketsToComplete() const { return GetVarsData<int32_t>("ticketsToComplete", 0); }
    void SetTicketsToComplete(int32_t tickets) { SetVarsData("ticketsToComplete", tickets); }
    bool IsBonusSubquest() const { return ConfigData<bool>("bonusSubquest", false); }

    static void Describe(TypeDescription<ChocolateBoxSubQuestModel> type);

protected:
    void OnQuestModelComplete(Norvex::QuestModelCompleted &event) override;
};

}
