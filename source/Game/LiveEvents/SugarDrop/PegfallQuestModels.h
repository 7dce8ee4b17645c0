#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

// Sugar Drop: a cube drops through pegs onto a prize. Each task has a table of prizes, from the edge of the board to
// its middle; dropRates gives their chances in percent:
//
//     "tasks": [{ "rewardTableId": "first", … }],
//     "rewardTables": { "first": { "rewards": [{ "key": "Coins", "quantity": 10 }, …], "flare_indices": [1] } },
//     "dropRates": [60, 40]
class PegfallEventQuestModel final : public RecurringTaskEventQuestModel {
public:
    static constexpr std::string_view ticketReward = "PegfallTicket";
    static constexpr std::string_view dropRatesString = "dropRates";
    static constexpr std::string_view rewardTablesId = "rewardTables";
    static constexpr std::string_view rewardId = "rewards";
    static constexpr std::string_view flareId = "flare_indices";
    static constexpr std::string_view rewardTableId = "rewardTableId";
    static constexpr std::string_view taskCountId = "taskCount";
    static constexpr std::string_view chipMoveIntervalId = "chipMoveInterval";

    // Also saves the number of tasks in the quest's variables.
    void Activate() override;
    // Also false once a second attempt at the level has begun.
    bool CanMakeProgressOnLevelWin() const override;

    int32_t PegfallTickets() const { return GetStateData<int32_t>(ticketReward, 0); }
    void SetPegfallTickets(int32_t count) { SetStateData(ticketReward, count); }
    int32_t MilestoneRewardCurrency() const override { return PegfallTickets(); }

    // Whether the player has got the event's free first chip, and whether he has dropped it. Both are true if the event
    // has no such chip.
    bool FreeCoinGranted() const { return FreeCoinCount() > 0; }
    bool FreeCoinConsumed() const { return FreeCoinCount() > 1; }
    void IncrementFreeCoin();

    // The cumulative drop rates: [60, 40] gives 60 and 100.
    std::vector<int64_t> DropRates() const;
    // Returns the index of a random prize for the next chip.
    int32_t GetNextChipTarget();
    // Returns the index of the dropped chip's prize. It stays the same until the chip has landed, even over a restart,
    // so that nobody can drop the chip again for a better prize.
    int32_t LetChipGo();
    void ChipHasLanded() { SetStateData(fallingChipTarget, -1); }
    // The prizes of the current task. Nullopt if the configuration lacks them.
    std::optional<Norvex::RewardModels> BoardRewards() const;
    // The indices of the prizes that are celebrated.
    std::optional<std::vector<int32_t>> FlareIndices() const;
    // How long a chip stays at each place over the board, in seconds. -1 leaves that to the board.
    float ChipMoveInterval() const { return ConfigData<float>(chipMoveIntervalId, -1); }

    static void Describe(TypeDescription<PegfallEventQuestModel> type);

private:
    static constexpr std::string_view fallingChipTarget = "fallingChipTarget";

    int32_t FreeCoinCount() const;
    // The entry of this name in the current task's table; null where there is none.
    List FromTable(std::string_view name) const;

    Ref<QuestFtue> freeCoinFTUE;
    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};
};

// One day of Sugar Drop. Each of its attempts is one chip to drop.
class PegfallTaskQuestModel final : public RecurringTaskBonusQuestModel {
public:
    // The id of the quest that grants a chip's prize, and knows which prize the chip has won.
    std::string ActionQuestId() const { return ConfigData<std::string>("actionQuestId", ""); }
    // The number of chips to drop. If there are none, the number that the next win brings.
    int32_t CoinWinCount() const;
    // Gives the player the event's free first chip. Call this only once in each event.
    void IncrementFreeChip();

    static void Describe(TypeDescription<PegfallTaskQuestModel> type);
};

}
