/*
 * Keeps a streak of level wins as a tier, a win count and boosters, and puts them at stake when a
 * level loads. The model then takes a snapshot and saves the streak as if the level were already
 * lost, so that quitting the game costs as much as losing. A win or a loss first restores the
 * snapshot and then applies its own result. While the level runs, the snapshot also answers for
 * the current tier. Two concrete models add their settings, and a tracking class reports the wins
 * against the highest requirement.
 */
#include "Game/LiveEvents/WinStreak/WinStreakQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Player/AtStake.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/State/Versions.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using namespace Norvex;

// --- Tiers ---

std::string BaseWinStreakQuestModel::StreakType() const {
    return ConfigData<std::string>("streakType", std::string(WinStreakType::SugarStreak));
}

// One entry without a readable requiredWins rejects the whole list, so callers can take each tier
// to be a dictionary with a requirement.
List BaseWinStreakQuestModel::Tiers() const {
    const List tiers = ConfigData<List>("tiers", List(nullptr));
    const auto isTier = [](const Value &tier) {
        return tier.IsDictionary() && Lenient<int32_t>(tier.AsDictionary(), "requiredWins");
    };
    return tiers && std::all_of(tiers.begin(), tiers.end(), isTier) ? tiers : List(nullptr);
}
// Tier 1 is at index 0. Tiers 0 and -1, which CurrentTier can return, and numbers above the count
// give null.
Dictionary BaseWinStreakQuestModel::TierAt(int32_t tier) const {
    const List tiers = Tiers();
    return tiers && tier >= 1 && tier <= int32_t(tiers.Count()) ? tiers[size_t(tier - 1)].AsDictionary() : nullptr;
}
int32_t BaseWinStreakQuestModel::GetRequiredWinsForTier(int32_t tier) const {
    return Lenient<int32_t>(TierAt(tier), "requiredWins").value_or(0);
}
// Takes the last tier's requirement as the maximum, so the settings must list tiers in ascending
// order: 3, 5, 8 gives 8.
int32_t BaseWinStreakQuestModel::MaxWinCount() const {
    const List tiers = Tiers();
    return tiers ? GetRequiredWinsForTier(int32_t(tiers.Count())) : 0;
}

// --- Boosters ---

static List BoostersOf(const Dictionary &tier) { return Lenient<List>(tier, "boosters").value_or(List()); }

std::vector<std::string> BaseWinStreakQuestModel::GetBoostersForTier(int32_t tier) const {
    std::vector<std::string> boosters;
    // An entry that can't be converted still takes a place, so positions match the list in the
    // settings.
    for (const Value &booster : BoostersOf(TierAt(tier)))
        boosters.push_back(TryConvert<std::string>(booster).value_or(""));
    return boosters;
}
List BaseWinStreakQuestModel::SelectedBoosters() const {
    if (CurrentTier() < 1)
        return List(nullptr);
    // Any mode other than "auto" reads the player's own choice, not just "manual".
    return SelectMode() == SELECT_AUTO ? BoostersOf(TierAt(CurrentTier())) : UserSelectedBoosters();
}
List BaseWinStreakQuestModel::GetSelectedBoostersForTier(int32_t tier) const {
    const List selected = SelectedBoosters();
    // With three selected boosters, tier 2 gets the first two and tier 4 gets null.
    if (!selected || int32_t(selected.Count()) < tier)
        return List(nullptr);
    const List first;
    for (int32_t i = 0; i < tier; ++i)
        first.Add(selected[size_t(i)]);
    return first;
}
List BaseWinStreakQuestModel::UserSelectedBoosters() const {
    return Data() ? AtStake::Get<List>(*this, "selectedBoosters", List()) : List(nullptr);
}
List BaseWinStreakQuestModel::GetSnapshotBoosters() const {
    if (!currentDataSnapshot)
        return List();
    if (SelectMode() != SELECT_AUTO)
        return Lenient<List>(currentDataSnapshot, "selectedBoosters").value_or(List());
    const List tiers = Tiers();
    // The saved tier may exceed the number of tiers in the settings. With a snapshot tier of 4 and
    // three tiers, this takes the boosters of tier 3.
    return BoostersOf(TierAt(std::min(SnapshotTier(), tiers ? int32_t(tiers.Count()) : 0)));
}

// --- Saved state ---

// The saved values that a level puts at stake.
static constexpr std::string_view streakNames[] = {"currentTier", "winCount", "reachedMaxTier", "selectedBoosters"};

// Clones the values so that later changes to the saved streak don't reach the snapshot.
Dictionary BaseWinStreakQuestModel::Streak() const {
    if (!Data())
        return nullptr;
    const Dictionary streak;
    for (const std::string_view name : streakNames)
        streak.Set(name, AtStake::Get(*this, name, Value()).Clone());
    return streak;
}
// Clones again, since the snapshot must stay intact for later reads. Doesn't apply the changes to
// the user, so that is left to the callers.
void BaseWinStreakQuestModel::ReturnToSnapshot() {
    for (const auto &[name, value] : currentDataSnapshot ? currentDataSnapshot : Dictionary())
        AtStake::Settle(*this, name, value.Clone());
}
void BaseWinStreakQuestModel::SetData(const Dictionary &data) {
    if (const Dictionary record = StateObject())
        record.Set(DATA_PATH, data ? Value(data) : Value());
}
// The setters of the streak all write through here. They settle a value, while OnLevelLoaded puts
// the reduced one at stake.
void BaseWinStreakQuestModel::Keep(std::string_view name, const Value &value) { AtStake::Settle(*this, name, value); }
int32_t BaseWinStreakQuestModel::FromSnapshot(std::string_view name, int32_t ifMissing) const {
    return Lenient<int32_t>(currentDataSnapshot, name).value_or(ifMissing);
}
// The saved tier is already reduced while a level runs, so the snapshot answers instead. WinCount
// has no such switch; SnapshotWinCount gives the count from the level's beginning.
int32_t BaseWinStreakQuestModel::CurrentTier() const {
    return useCurrentTierSnapshot ? FromSnapshot("currentTier", -1) : AtStake::Get<int32_t>(*this, "currentTier", -1);
}
int32_t BaseWinStreakQuestModel::WinCount() const { return AtStake::Get<int32_t>(*this, "winCount", -1); }
bool BaseWinStreakQuestModel::ReachedMaxTier() const { return AtStake::Get<bool>(*this, "reachedMaxTier", false); }

// --- Lifecycle ---

void BaseWinStreakQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                         QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    // Gives up what an unfinished level left at stake before the snapshot is taken, so that the
    // snapshot starts from the settled streak.
    for (const std::string_view name : streakNames)
        AtStake::GiveUp(*this, name);
    TakeSnapshotOfData();
    useCurrentTierSnapshot = hasProgressed = false;
}
// If another device has changed the streak, the level that is being played uses the new one, unless it is already won
// or lost.
void BaseWinStreakQuestModel::OnFinishUserStateChangeEvent() {
    // Whether the streak is as it was when the level was loaded. If so, no other device has changed it.
    const bool isOwn = Versions::AreSame(Streak(), streakInLevel);
    if (HasOtherRecord() && LevelStateManager::IsInLevel() && !isOwn) {
        // While the level is still open, the loss must be charged anew against the other device's
        // streak. After a win or loss, only the snapshot needs renewing.
        if (useCurrentTierSnapshot)
            OnLevelLoaded();
        else
            TakeSnapshotOfData();
    }
    BaseTBQuestModel::OnFinishUserStateChangeEvent();
}

void BaseWinStreakQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    SetReachedMaxTier(false);
    SetWinCount(0);
    SetCurrentTier(0);
    SetUserSelectedBoosters(List());
    // Takes a new snapshot. With the old one, the end of a level would bring back the streak of an earlier run.
    TakeSnapshotOfData();
    user->ApplyChanges();
}

bool BaseWinStreakQuestModel::IsActive() const {
    return BaseTBQuestModel::IsActive() && !levelProgressionManager->IsSideContentActive();
}
bool BaseWinStreakQuestModel::CanApplyOnLevel() const {
    return IsActive() && (CanMakeProgressOnLevelWin() || AllowCompletedLevels());
}

// --- Levels ---

void BaseWinStreakQuestModel::AddEventListeners() {
    using Self = BaseWinStreakQuestModel;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoaded);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelLost);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLevelLost);
}

// The order matters: the snapshot must hold the streak from before the loss. The reduced values
// are worked out, the old ones settled again, and the reduced ones then put at stake on top of
// them.
void BaseWinStreakQuestModel::OnLevelLoaded() {
    TakeSnapshotOfData();
    useCurrentTierSnapshot = true;
    hasProgressed = false;
    if (IsActive()) {
        ReduceWinCount();
        const Dictionary left = Streak();
        ReturnToSnapshot();
        for (const auto &[name, value] : left)
            AtStake::Put(*this, name, value);
        user->ApplyChanges();
    }
    // Remembered after the reduction, so that a later state change can be told apart from this
    // device's own saving.
    streakInLevel = Streak();
}

void BaseWinStreakQuestModel::OnLevelPreWin() {
    // Undoes the loss charged at loading. With the snapshot flag then off, CurrentTier reads live
    // values, and the comparison below can notice a raised tier.
    ReturnToSnapshot();
    useCurrentTierSnapshot = false;
    const int32_t before = CurrentTier();
    if (IsActive() && CanMakeProgressOnLevelWin())
        IncrementWinCount(1);
    else
        user->ApplyChanges();
    hasProgressed = IsActive() && (CurrentTier() > before || ReachedMaxTier());
}

void BaseWinStreakQuestModel::OnLevelLost() {
    // Without this the loss would count twice: in mode "one", tier 3 was saved as 2 at loading and
    // would now drop to 1.
    ReturnToSnapshot();
    useCurrentTierSnapshot = false;
    hasProgressed = false;
    if (IsActive())
        ReduceWinCount();
}

void BaseWinStreakQuestModel::IncrementWinCount(int32_t count) {
    const List tiers = Tiers();
    if (State() != QuestModelState::InProgress || !tiers)
        return;
    SetWinCount(WinCount() + count);
    // Wins go on counting past the maximum, so this compares with "at least".
    if (WinCount() >= MaxWinCount())
        SetReachedMaxTier(true);
    // Climbs until the first unmet requirement. With requirements 3, 5, 8, a third win gives tier
    // 1; adding several wins at once can pass several tiers.
    for (int32_t tier = 1; tier <= int32_t(tiers.Count()) && GetRequiredWinsForTier(tier) <= WinCount(); ++tier)
        SetCurrentTier(tier);
    user->ApplyChanges();
}

void BaseWinStreakQuestModel::ReduceWinCount() {
    if (State() != QuestModelState::InProgress)
        return;
    SetReachedMaxTier(false);
    int32_t wins = 0;
    if (LoseMode() == LOSE_ONE) {
        // With requirements 3, 5, 8, a loss at tier 3 with 9 wins leaves tier 2 and 5 wins. At
        // tier 1 it leaves tier 0 and no wins.
        const int32_t tier = std::max(CurrentTier() - 1, 0);
        SetCurrentTier(tier);
        wins = GetRequiredWinsForTier(tier);
    } else if (LoseMode() == LOSE_ALL) {
        SetCurrentTier(0);
        SetUserSelectedBoosters(List());
    }
    SetWinCount(wins);
    user->ApplyChanges();
}

// --- Time ---

std::string SurfStreakQuestModel::GetTimeRemainingFormattedString() const {
    // TimeLeft is in milliseconds; a time that has run out counts as 0 and gives "0s".
    const int64_t seconds = std::max<int64_t>(TimeLeft(), 0) / 1000;
    const std::pair<int64_t, const char *> units[] = {
        {seconds / 86400, "d"}, {seconds / 3600 % 24, "h"}, {seconds / 60 % 60, "m"}, {seconds % 60, "s"}};
    // Starts with the largest unit that isn't zero and adds only the next one: 3900 seconds give
    // "1h 5m", while one day and five minutes give just "1d". Seconds have no lesser unit, so they
    // are left to the last line.
    for (size_t i = 0; i + 1 < std::size(units); ++i) {
        if (units[i].first < 1)
            continue;
        const auto &[lesser, name] = units[i + 1];
        return ToText(units[i].first) + units[i].second + (lesser < 1 ? "" : " " + ToText(lesser) + name);
    }
    return ToText(seconds) + "s";
}

void BaseWinStreakQuestModel::Describe(TypeDescription<BaseWinStreakQuestModel> type) {
    // These names and types must agree with the ConfigData calls that read them.
    type.Base<BaseTBQuestModel>().Abstract().Mark(
        EventSettings()
            .Has<std::string>("streakType", "loseMode", "selectMode")
            .Has<List>("tiers", EventSettings().Has<int32_t>("requiredWins").Has<List>("boosters"))
            .Has<bool>("allowCompletedLevels"));
}
void SugarStreakQuestModel::Describe(TypeDescription<SugarStreakQuestModel> type) {
    type.Base<BaseWinStreakQuestModel>().Mark(EventSettings());
}
void SurfStreakQuestModel::Describe(TypeDescription<SurfStreakQuestModel> type) {
    type.Base<BaseWinStreakQuestModel>().Mark(
        EventSettings().Has<bool>("eventProgressUIFlowsEnabled", "showTimerUI", "skipSlider", "showInfoButton"));
}
DESCRIBED_TYPE(SugarStreakQuestModel, "Tarrowby.SugarStreakQuestModel")
DESCRIBED_TYPE(SurfStreakQuestModel, "Tarrowby.SurfStreakQuestModel")

// --- Analytics ---

class DefaultWinStreakQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "WinStreakEvent"; }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *streak = Streak(model);
        return streak ? streak->MaxWinCount() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *streak = Streak(model);
        // Caps the count at the maximum, so 10 wins with a maximum of 8 are reported as 8.
        return streak ? std::optional(std::min(streak->MaxWinCount(), streak->WinCount())) : std::nullopt;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *streak = Streak(model);
        // The test for a positive maximum prevents a division by zero when there are no tiers.
        // Halves go to the even number: 1 of 8 wins is 12.5 and gives 12, 3 of 8 is 37.5 and gives
        // 38.
        return streak && streak->MaxWinCount() > 0
                   ? int32_t(RoundHalfEven(100.0 * streak->WinCount() / streak->MaxWinCount()))
                   : 0;
    }
    static void Describe(TypeDescription<DefaultWinStreakQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    // Null for a model of another kind, which is why the callers test the result.
    static const BaseWinStreakQuestModel *Streak(IEventModel &model) {
        return dynamic_cast<const BaseWinStreakQuestModel *>(&model);
    }
};
DESCRIBED_TYPE(DefaultWinStreakQuestTracking, "Tarrowby.DefaultWinStreakQuestTracking")

}
