/*
 * Keeps a crown race's score, crowns and personal goals up to date as levels are played. Loading a
 * level fixes the attempt number and the difficulty; the event before a win looks these up in the
 * trophy table, adds the trophies and the crown to the CrownRace state, and then pays the goals
 * that the new crown count reaches. So the load has to be handled before the win. The model itself
 * remembers the last win until RefreshLastEventProgress clears it. The code for goals expects
 * their crown requirements in rising order.
 */
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using namespace Norvex;

// The source of the rewards for the player's own goals.
struct CrownRacePersonalRewardSource final : IRewardSource {
    std::optional<std::string> Id() const override { return "Crown Race"; }
    std::optional<std::string> DisplayName() const override { return "crown_race"; }
    std::string Context() const override { return std::string(RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<CrownRacePersonalRewardSource> type) { type.Interface<IRewardSource>(); }
};
DESCRIBED_TYPE(CrownRacePersonalRewardSource, "Tarrowby.CrownRacePersonalRewardSource")
static constinit ProcessWide<CrownRacePersonalRewardSource> personalRewardSource;

static constinit ProcessWide<bool> debugTestNoGoals;
bool CrownRacePVPModel::DebugTestNoGoals() { return debugTestNoGoals.Get(); }
void CrownRacePVPModel::SetDebugTestNoGoals(bool value) { debugTestNoGoals.Get() = value; }

// CrownsOf casts the state to CrownRace, so with another type here progress would read as 0 and
// wins would earn nothing.
std::unique_ptr<BasePVPState> CrownRacePVPModel::CreatePVPState(const Dictionary &pvp) const {
    return std::make_unique<CrownRace>(pvp, Id());
}
static CrownRace *CrownsOf(const CrownRacePVPModel &model) { return dynamic_cast<CrownRace *>(model.State()); }

void CrownRacePVPModel::AddEventListeners() {
    BasicPVPModel::AddEventListeners();
    handlers.Add<LevelLoadedPreAttemptIncrement>(this, &CrownRacePVPModel::OnLevelLoaded);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &CrownRacePVPModel::OnLevelPreWin);
}

// --- Progress ---

int32_t CrownRacePVPModel::EventProgress() const {
    const CrownRace *crowns = CrownsOf(*this);
    return crowns ? crowns->GetPersonalGoalsCrownCount(PersonalGoalsCrownType()) : 0;
}

// Uses the progress last shown, not the current one, so the goal in view changes only after a
// refresh. With goals at 3 and 6 crowns, a rise from 2 to 3 still gives 3 here, and 6 once
// LastEventProgress is 3.
int32_t CrownRacePVPModel::EventProgressTotal() const {
    return GetCrownRequirementForMilestone(GetPersonalRewardsMilestone(LastEventProgress()));
}

// With goals at 3 and 6 crowns and a last progress of 4, the current goal is the second, so this
// gives 3 and the bar can begin there. Without the setting it is 0.
int32_t CrownRacePVPModel::PrevTierEventProgressTotal() const {
    return ConfigData<bool>(KEY_USE_TIER_EVENT_PROGRESS, false)
               ? GetCrownRequirementForMilestone(GetPersonalRewardsMilestone(LastEventProgress()) - 1)
               : 0;
}

void CrownRacePVPModel::RefreshLastEventProgress() {
    BasicPVPModel::RefreshLastEventProgress();
    lastCrownReceived.clear();
    lastTrophiesReceived = 0;
}

// --- Trophies ---

int32_t CrownRacePVPModel::FailedAttempts() const {
    return Progression().Levels()[Level().CurrentLevel()].FailedAttemptsToWin();
}

// If the level was loaded after two failures, currentAttempt is 3 and 3 < 3 is false. When a third
// failure is recorded, the test becomes 3 < 4 and is true.
bool CrownRacePVPModel::CanLoseProgress() const { return currentAttempt < FailedAttempts() + 1; }

int32_t CrownRacePVPModel::GetNumTrophiesAtIndex(int32_t index) const {
    const TrophyTable trophies = Trophies();
    return index >= 0 && size_t(index) < trophies.Entries().Count()
               ? TrophyTable::NumberOf(trophies.Entries()[size_t(index)].AsDictionary(), TrophyTable::KEY_TROPHIES)
               : 0;
}

int32_t CrownRacePVPModel::GetNumTrophiesForAttempt(int32_t attempt, std::string &crownType) const {
    const Dictionary entry = Trophies().Find(attempt, {});
    crownType = TrophyTable::CrownTypeOf(entry);
    return TrophyTable::NumberOf(entry, TrophyTable::KEY_TROPHIES);
}

int32_t CrownRacePVPModel::GetNumTrophiesForAttempt(int32_t attempt, int32_t levelDifficulty,
                                                    std::string &crownType) const {
    const Dictionary entry = Trophies().Find(attempt, levelDifficulty);
    crownType = TrophyTable::CrownTypeOf(entry);
    return TrophyTable::NumberOf(entry, TrophyTable::KEY_TROPHIES);
}

void CrownRacePVPModel::OnLevelLoaded(LevelLoadedPreAttemptIncrement &) {
    currentAttempt = FailedAttempts() + 1;
    currentLevelDifficulty = Level().DifficultyIndicator();
}

void CrownRacePVPModel::OnLevelPreWin() {
    const CrownRace *crowns = CrownsOf(*this);
    // CollectPersonalRewards below dereferences the state without a check of its own and relies on
    // this one.
    if (!crowns || !CanMakeProgressOnLevelWin())
        return;
    std::string crownType;
    const int32_t trophies = GetNumTrophiesForAttempt(currentAttempt, currentLevelDifficulty, crownType);
    if (trophies > 0) {
        crowns->SetTrophies(crowns->Trophies() + trophies);
        lastTrophiesReceived = trophies;
    }
    if (!crownType.empty()) {
        // The crown has to be in the state before CollectPersonalRewards runs, which reads the
        // count back from there. Otherwise a goal would be paid one win late.
        crowns->IncrementCrown(crownType);
        lastCrownReceived = crownType;
    }
    // CollectPersonalRewards runs before the key is formatted, so the key holds the new number of
    // collected goals: the first goal gives the race's id and "/1". Two goals reached by one win
    // share a single payment under the higher number.
    if (const RewardModels goals = CollectPersonalRewards(); !goals.empty())
        PaidOnce::Pay(PaidOnce::RACE, Format("{0}/{1}", Id(), crowns->PersonalRewardsCollected()),
                      [&] { ServiceRef<IRewardService>()->ApplyAll(goals, &personalRewardSource.Get()); });
    Player().ApplyChanges();
}

// --- Goals ---

std::string CrownRacePVPModel::PersonalGoalsCrownType() const {
    return ConfigData<std::string>(KEY_PERSONAL_GOALS_CROWN_TYPE, "");
}

List CrownRacePVPModel::PersonalRewards() const {
    const List rewards = ConfigData<List>(KEY_PERSONAL_REWARDS, List());
    return rewards ? rewards : List();
}

// Callers may pass an index outside the list: PrevTierEventProgressTotal asks for -1 at the first
// goal, and so does FinishedPersonalGoals when there are no goals.
Dictionary CrownRacePVPModel::PersonalReward(int32_t milestone) const {
    const List rewards = PersonalRewards();
    const bool isThere =
        milestone >= 0 && size_t(milestone) < rewards.Count() && rewards[size_t(milestone)].IsDictionary();
    return isThere ? rewards[size_t(milestone)].AsDictionary() : nullptr;
}

int32_t CrownRacePVPModel::GetCrownRequirementForMilestone(int32_t milestone) const {
    return Lenient<int32_t>(PersonalReward(milestone), "crowns").value_or(0);
}

std::string CrownRacePVPModel::GetChestTypeForMilestone(int32_t milestone) const {
    return Lenient<std::string>(PersonalReward(milestone), "chestType").value_or("");
}

RewardModels CrownRacePVPModel::GetRewardsForMilestone(int32_t milestone) const {
    RewardModels rewards;
    const Value entries = ValueAt(PersonalReward(milestone), "rewards");
    for (const Value &entry : entries.IsList() ? entries.AsList() : List()) {
        const Dictionary reward = entry.IsDictionary() ? entry.AsDictionary() : nullptr;
        const std::string key = Lenient<std::string>(reward, "type").value_or("");
        const int32_t amount = Lenient<int32_t>(reward, "amount").value_or(0);
        if (!key.empty() && amount >= 1)
            rewards.emplace_back(key, amount);
    }
    return rewards;
}

// Walks up to the first goal that needs more than the given crowns, and stops at the last one.
// With goals at 3, 6 and 9, 2 crowns give 0, 3 give 1 and 20 give 2. The last index therefore
// doesn't say whether that goal is reached; FinishedPersonalGoals does.
int32_t CrownRacePVPModel::GetPersonalRewardsMilestone(int32_t crowns) const {
    const int32_t last = int32_t(PersonalRewards().Count()) - 1;
    int32_t milestone = 0;
    while (milestone < last && GetCrownRequirementForMilestone(milestone) <= crowns)
        ++milestone;
    return milestone;
}

bool CrownRacePVPModel::FinishedPersonalGoals(int32_t crowns) const {
    return DebugTestNoGoals() || crowns >= GetCrownRequirementForMilestone(int32_t(PersonalRewards().Count()) - 1);
}

// Starts at the first goal not yet collected and stores the new number after each one, so a later
// win doesn't return it again. With goals at 3 and 6, one collected and 6 crowns, it returns the
// second goal's rewards and stores 2.
RewardModels CrownRacePVPModel::CollectPersonalRewards() {
    const CrownRace &crowns = *CrownsOf(*this);
    const int32_t count = EventProgress();
    RewardModels rewards;
    for (int32_t next = crowns.PersonalRewardsCollected();
         size_t(next) < PersonalRewards().Count() && GetCrownRequirementForMilestone(next) <= count; ++next) {
        std::ranges::copy(GetRewardsForMilestone(next), std::back_inserter(rewards));
        crowns.SetPersonalRewardsCollected(next + 1);
    }
    return rewards;
}

void CrownRacePVPModel::AddCustomRewardSourcesInLeaderboard(std::vector<IRewardSource *> &sources) {
    sources.push_back(&personalRewardSource.Get());
}

// For gold, the last progress is set one below the count, so 5 crowns become a step from 4 to 5 if
// the goals count gold. For other types the last progress is the count itself. A count below 1
// changes just the stored crowns.
void CrownRacePVPModel::DebugTestPersonalGoals(const std::string &crownType, int32_t crowns) {
    if (const CrownRace *state = CrownsOf(*this))
        state->DebugSetGoldCrowns(crowns);
    if (crowns < 1)
        return;
    lastCrownReceived = crownType;
    SetLastEventProgress(crownType == CrownRace::GOLD_TYPE ? crowns - 1 : crowns);
    lastTrophiesReceived = 100;
}

void CrownRacePVPModel::Describe(TypeDescription<CrownRacePVPModel> type) {
    type.Base<BasicPVPModel>().Mark(
        EventSettings()
            .Has<bool>("useTierEventProgress")
            .Has<std::string>("personalGoalsCrownType")
            .Has<List>("personalRewards",
                       EventSettings().Has<int32_t>("crowns").Has<std::string>("chestType").Has<List>("rewards"))
            .Has<List>("trophies", TrophyTable::EntrySettings()));
}
DESCRIBED_TYPE(CrownRacePVPModel, "Tarrowby.CrownRacePVPModel")

class CrownRacePVPTracking final : public CappedPVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "PvpCrownRace"; }

    static void Describe(TypeDescription<CrownRacePVPTracking> type) { type.Base<CappedPVPTracking>(); }
};
DESCRIBED_TYPE(CrownRacePVPTracking, "Tarrowby.CrownRacePVPTracking")

}
