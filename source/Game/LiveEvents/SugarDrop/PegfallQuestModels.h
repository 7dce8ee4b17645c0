#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

// Sugar Drop: a cube drops through pegs onto a prize. Its definition names the prizes, from the edge of the board to
// its middle, and in percent how often each is won. The entries of its schedule say which table they play for:
//
//     "dropRates": [60, 40],
//     "rewardTables": { "first": { "rewards": [{ "key": "Coins", "quantity": 10 }, …], "flare_indices": [1] } }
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

    // Also notes the number of tasks among the variables.
    void Activate() override;
    // The player's first loss of the level still lets its win count.
    bool CanMakeProgressOnLevelWin() const override;

    int32_t PegfallTickets() const { return GetStateData<int32_t>(ticketReward, 0); }
    void SetPegfallTickets(int32_t count) { SetStateData(ticketReward, count); }
    int32_t MilestoneRewardCurrency() const override { return PegfallTickets(); }

    // The first chip of the event is a gift. How often its guide was shown tells where it is: once when it was given,
    // twice when it was dropped. An event without this guide has no such chip.
    bool FreeCoinGranted() const { return FreeCoinCount() > 0; }
    bool FreeCoinConsumed() const { return FreeCoinCount() > 1; }
    void IncrementFreeCoin();

    // Summed up: [60, 40] gives 60 and 100.
    std::vector<int64_t> DropRates() const;
    // Draws a prize for the next chip.
    int32_t GetNextChipTarget();
    // That of the chip that was let go last. It keeps its prize until it has landed, also through a restart: who sees
    // it miss can't let it go anew.
    int32_t LetChipGo();
    void ChipHasLanded() { SetStateData(fallingChipTarget, -1); }
    // Those of the current task. Null where its table is missing.
    std::optional<Norvex::RewardModels> BoardRewards() const;
    // The prizes that are celebrated.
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

// A day of it. Its attempts are the chips.
class PegfallTaskQuestModel final : public RecurringTaskBonusQuestModel {
public:
    // The step that pays for a chip, and knows which prize it has won.
    std::string ActionQuestId() const { return ConfigData<std::string>("actionQuestId", ""); }
    // The chips that wait, or else those that the next win brings.
    int32_t CoinWinCount() const;
    // Gives the free chip.
    void IncrementFreeChip();

    static void Describe(TypeDescription<PegfallTaskQuestModel> type);
};

}
