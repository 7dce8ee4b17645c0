/*
 * Draws the prize for a dropped chip and counts the chips that a player has to drop. LetChipGo()
 * draws through GetNextChipTarget() and keeps the result in the quest's state, where later calls
 * find it until ChipHasLanded() puts back -1. The result is a position in the current task's
 * table, so the drop rates must be in the same order as the rewards. The task model works out its
 * chips from two attempt counters and passes the free first chip on to its event model.
 */
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The event ---

void PegfallEventQuestModel::Activate() {
    RecurringTaskEventQuestModel::Activate();
    const List schedule = tasks();
    SetVarsData(taskCountId, schedule ? int32_t(schedule.Count()) : 0);
}

// Only the first attempt at a level counts. While it is being played, it is already among the failed attempts.
bool PegfallEventQuestModel::CanMakeProgressOnLevelWin() const {
    if (!RecurringTaskEventQuestModel::CanMakeProgressOnLevelWin())
        return false;
    const LevelData level = levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()];
    // During the first attempt the count is 1 and passes; a second attempt makes it 2. A score of
    // 1 or more rules the level out whatever the attempts.
    return level.Score() < 1 && level.FailedAttemptsToWin() <= 1;
}

int32_t PegfallEventQuestModel::FreeCoinCount() const {
    constexpr int32_t asIfDropped = 2;
    return freeCoinFTUE ? freeCoinFTUE->GetShownCount(*this) : asIfDropped;
}

void PegfallEventQuestModel::IncrementFreeCoin() {
    if (freeCoinFTUE)
        freeCoinFTUE->IncrementShown(*this);
}

// --- Prizes ---

std::vector<int64_t> PegfallEventQuestModel::DropRates() const {
    std::vector<int64_t> sums;
    int64_t sum = 0;
    // An unreadable rate counts as 0 but keeps its place, so that later indices still match the
    // prizes: 60, unreadable, 40 gives 60, 60, 100.
    if (const List rates = ConfigData<List>(dropRatesString, List(nullptr)))
        for (const Value &rate : rates)
            sums.push_back(sum += TryConvert<int64_t>(rate).value_or(0));
    return sums;
}

int32_t PegfallEventQuestModel::GetNextChipTarget() {
    const std::vector<int64_t> rates = DropRates();
    const int32_t drawn = random.CreateInt(1, 100);
    // Takes the first sum that reaches the drawn number: with sums 60 and 100, a 60 gives target 0
    // and a 61 gives target 1. Without rates the index would come out as -1, which the outer max
    // turns into 0.
    const auto target = std::ranges::find_if(rates, [&](int64_t sum) { return sum >= drawn; });
    // If the drop rates add up to less than the drawn number, the chip goes to the last target.
    return std::max(std::min(int32_t(target - rates.begin()), int32_t(rates.size()) - 1), 0);
}

int32_t PegfallEventQuestModel::LetChipGo() {
    // Target 0 is a real prize, so only a negative value means that no chip is falling.
    if (const int32_t kept = GetStateData<int32_t>(fallingChipTarget, -1); kept >= 0)
        return kept;
    const int32_t target = GetNextChipTarget();
    SetStateData(fallingChipTarget, target);
    return target;
}

List PegfallEventQuestModel::FromTable(std::string_view name) const {
    const auto tableId = Lenient<std::string>(currentTask(), rewardTableId);
    const Dictionary table = tableId ? DictionaryAt(DictionaryAt(ConfigTree(), rewardTablesId), *tableId) : nullptr;
    return Lenient<List>(table, name).value_or(List(nullptr));
}

std::optional<RewardModels> PegfallEventQuestModel::BoardRewards() const {
    const List entries = FromTable(rewardId);
    if (!entries)
        return std::nullopt;
    RewardModels rewards(entries.Count());
    for (size_t i = 0; i < rewards.size(); ++i)
        rewards[i].FromObject(entries[i]);
    return rewards;
}

std::optional<std::vector<int32_t>> PegfallEventQuestModel::FlareIndices() const {
    const List entries = FromTable(flareId);
    if (!entries)
        return std::nullopt;
    std::vector<int32_t> indices;
    // An unreadable entry becomes -1, which is no prize's index.
    for (const Value &entry : entries)
        indices.push_back(TryConvert<int32_t>(entry).value_or(-1));
    return indices;
}

// --- The task ---

int32_t PegfallTaskQuestModel::CoinWinCount() const {
    // With 5 task attempts against a total of 3, this returns 2. Only when both are equal does the
    // count look ahead to the next win.
    if (totalAttempts() != TaskAttempts())
        return int32_t(TaskAttempts() - totalAttempts());
    int32_t count = 0;
    for (const std::string &id : SubQuestIds()) {
        // Steps that the next win can't advance are left out, as are sub-quests of other kinds.
        // Steps that bring 1 and 2 attempts give 3; other types of reward add 0.
        const auto *const step = dynamic_cast<RecurringTaskCurrencyQuestModel *>(questModelManager().GetById(id));
        if (!step || !step->CanMakeProgressOnLevelWin())
            continue;
        const Norvex::RewardInfo info = step->RewardInfo();
        for (const RewardInfoData &reward : info.Rewards())
            count += reward.Type() == TASK_ATTEMPT ? reward.Amount() : 0;
    }
    return count;
}

void PegfallTaskQuestModel::IncrementFreeChip() {
    SetTaskAttempts(TaskAttempts() + 1);
    if (auto *const event = MainQuestAs<PegfallEventQuestModel>())
        event->IncrementFreeCoin();
    // Sent last, so that its listeners find the chip and the free-chip counter already raised.
    TBRewardReceivedEvent received;
    received.ItemID = TASK_ATTEMPT;
    received.ItemQuantity = 1;
    received.Source = Id() + "_ftue";
    Services::Event()->Dispatch(received);
}

void PegfallEventQuestModel::Describe(TypeDescription<PegfallEventQuestModel> type) {
    type.Base<RecurringTaskEventQuestModel>().Fields<&PegfallEventQuestModel::freeCoinFTUE>().Mark(
        EventSettings()
            .Has<List>("tasks", EventSettings().Has<std::string>("rewardTableId"))
            .Has<List>("dropRates")
            .Has<float>("chipMoveInterval")
            .Has<Dictionary>("rewardTables", EventSettings().Has<Dictionary>(
                                                 "*", EventSettings().Has<List>("rewards", "flare_indices"))));
}
DESCRIBED_TYPE(PegfallEventQuestModel, "Tarrowby.PegfallEventQuestModel")

void PegfallTaskQuestModel::Describe(TypeDescription<PegfallTaskQuestModel> type) {
    type.Base<RecurringTaskBonusQuestModel>().Mark(EventSettings().Has<std::string>("actionQuestId"));
}
DESCRIBED_TYPE(PegfallTaskQuestModel, "Tarrowby.PegfallTaskQuestModel")

}
