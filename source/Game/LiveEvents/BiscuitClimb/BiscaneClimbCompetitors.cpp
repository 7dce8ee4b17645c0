// The rivals of a climb, and how they share its prize. They never really play: the number of wins after which each one
// drops out is drawn at the start, and the player's own wins reveal it.
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Player/ILevelProgression.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Randomizer.h"

#include <cmath>
#include <set>

namespace Tarrowby {

using namespace Norvex;
using Competitors = LevelStreakCompetitors;
using CompetitorPtr = std::shared_ptr<WendalLevelStreakCompetitorBase>;

// --- Making the rivals ---

LevelStreakAttributes BiscaneClimbSubQuestModel::GenerateLevelStreakAttributes() const {
    const int32_t seed = ConfigData<int32_t>("botSeed", 0);
    // A configured seed makes the draw repeatable. With 0 or none, the current time takes its
    // place.
    return {.UseBots = ConfigData<bool>("useBots", true),
            .BotSeed = seed != 0 ? seed : DateTimeUtil::GetUnixTimeInMilliseconds(),
            .BotMaxLevelStreak = WinStreakGoal(),
            .LevelNumber = levelProgressionManager->UnlockedLevel(),
            .NumDesiredCompetitors = NumOtherCompetitors(),
            .PadBotsIfNotEnoughRealCompetitors = ConfigData<bool>("padWithBots", false),
            .Context = ConfigData<std::string>("levelStreakAttributesContext", "")};
}

// Makes the bots, each with a random face and number of wins. No face is used twice while there are enough of them.
static Competitors DrawBots(const LevelStreakAttributes &request, int32_t profileCount) {
    Competitors bots;
    // Both generators start from the same seed, so the same request and number of profiles give
    // the same bots.
    Randomizer faces{int32_t(request.BotSeed)}, streaks{int32_t(request.BotSeed)};
    std::set<int32_t> taken;
    // Without profiles no bots are made at all, and FilterCompetitors then rejects the list if any
    // were wanted.
    for (int32_t i = 0; profileCount > 0 && i < request.NumDesiredCompetitors; ++i) {
        int32_t face = faces.CreateInt(0, profileCount);
        // Starts a new round when each face has been used; otherwise the loop below would never
        // find a free one. With 3 profiles and 5 bots, the fourth bot begins the second round.
        if (int32_t(taken.size()) == profileCount)
            taken.clear();
        // A taken face gives way to the next free one, going round at the end: with 5 profiles, 4
        // is followed by 0.
        while (!taken.insert(face).second)
            face = (face + 1) % profileCount;
        bots.push_back(std::make_shared<BotWendalLevelStreakCompetitor>(
            Competitor{ToText(face), streaks.CreateInt(0, request.BotMaxLevelStreak)}));
    }
    return bots;
}

// Returns at once with a future that is filled when the number of profiles is known.
Kelvane::CommonSdk::FuturePtr<Competitors>
BiscaneClimbSubQuestModel::GenerateBotCompetitors(const LevelStreakAttributes &request) const {
    const auto drawn = Kelvane::CommonSdk::CommonInjector::Create()->Executor()->CreateSettableFuture<Competitors>();
    // The request is captured by copy, as the caller's own may be gone when the count arrives.
    ServiceRef<LowQualityBotProfileProvider>()->GetBotCount()->WithValue(
        [drawn, request](const int32_t &profileCount) { drawn->SetValue(DrawBots(request, profileCount)); });
    return drawn;
}

// --- Fitting the rivals to the tier ---

std::pair<int32_t, int32_t> BiscaneClimbSubQuestModel::GetDropoffTupleForRelativeLevelIndex(int32_t levelIndex) const {
    // A level without configured bounds gets 0 and 0, so no rival is meant to drop out there.
    return {IBotConfig::BotConfigData<int32_t>(levelIndex, "min", 0),
            IBotConfig::BotConfigData<int32_t>(levelIndex, "max", 0)};
}
Value BiscaneClimbSubQuestModel::BotConfigData(int32_t index, std::string_view key, const Value &defaultValue) const {
    return LeaderboardConfigHelper::BotConfigData<Value>(TierDropoffCountConfig(), index, key, defaultValue);
}

std::vector<std::pair<int32_t, std::pair<int32_t, int32_t>>>
BiscaneClimbSubQuestModel::GetDropoffDictionary(int32_t optInLevel) const {
    // Pairs each level of the streak with its range of dropouts. Joining at level 40 with a goal
    // of 3 gives levels 40, 41 and 42.
    std::vector<std::pair<int32_t, std::pair<int32_t, int32_t>>> dropoffs;
    for (int32_t i = 0; i < WinStreakGoal(); ++i)
        dropoffs.emplace_back(optInLevel + i, GetDropoffTupleForRelativeLevelIndex(i));
    return dropoffs;
}

static int32_t DrawDropoff(const std::pair<int32_t, int32_t> &range, int64_t seed) {
    const auto &[least, most] = range;
    if (most < least)
        throw ArgumentError("The most rivals that drop out are fewer than the least");
    // The generator is new for each draw, so equal ranges under the same seed give equal numbers.
    return Randomizer(int32_t(seed)).CreateInt(least, most);
}

static int32_t CountAt(const Competitors &competitors, int32_t streak) {
    return int32_t(std::ranges::count_if(
        competitors, [streak](const CompetitorPtr &one) { return one->Competitor.StreakCount == streak; }));
}

// Makes as many rivals drop out at this streak as 'target' says: takes missing ones from later streaks, and moves
// surplus ones to the next.
static void BringTo(Competitors &competitors, int32_t streak, int32_t target) {
    // Negative for a surplus. With a target of 3 and 1 rival here, 2 come from later streaks; with
    // a target of 0 and 2 here, both move on to the next streak.
    const int32_t missing = target - CountAt(competitors, streak);
    for (int32_t i = 0; i < std::abs(missing); ++i) {
        const auto found = std::ranges::find_if(competitors, [&](const CompetitorPtr &one) {
            return missing > 0 ? one->Competitor.StreakCount > streak : one->Competitor.StreakCount == streak;
        });
        // If the later streaks have run out of rivals, the count stays short. FilterCompetitors
        // notices that when it counts again.
        if (found != competitors.end())
            (*found)->Competitor.StreakCount = missing > 0 ? streak : streak + 1;
    }
}

// Fits the rivals to the configured dropouts. The caller's list is replaced only if every streak
// meets its target; when the result is false, it is as it was.
bool BiscaneClimbSubQuestModel::FilterCompetitors(const LevelStreakAttributes &request,
                                                  Competitors &competitors) const {
    if (int32_t(competitors.size()) != request.NumDesiredCompetitors) {
        Services::GetLogger<BiscaneClimbSubQuestModel>().Error(
            "BiscaneClimbSubQuestModel FilterCompetitors does not have correct number of competitors "
            "to check filtering on. Expected: {0} Actual: {1}",
            request.NumDesiredCompetitors, competitors.size());
        return false;
    }
    const auto isBot = [](const CompetitorPtr &one) {
        return one->GetLevelStreakCompetitorType() == LevelStreakCompetitorType::Bot;
    };
    const auto dropoffs = GetDropoffDictionary(request.LevelNumber);
    // Nothing to fit without a goal, or for a list with no bots unless the config wants real
    // rivals filtered too.
    if (dropoffs.empty() ||
        (!ConfigData<bool>("filterRealCompetitors", false) && std::ranges::none_of(competitors, isBot)))
        return true;

    Competitors fitted;
    // Makes new objects, as BringTo changes streak counts and the caller's rivals are held by
    // shared pointers.
    for (const CompetitorPtr &one : competitors)
        fitted.push_back(isBot(one) ? std::make_shared<BotWendalLevelStreakCompetitor>(one->Competitor)
                                    : std::make_shared<WendalLevelStreakCompetitorBase>(one->Competitor));
    // In ascending order, BringTo takes missing rivals from the nearest later streak first.
    std::ranges::stable_sort(fitted, {}, [](const CompetitorPtr &one) { return one->Competitor.StreakCount; });
    std::vector<int32_t> targets;
    // Must go from the lowest streak up, since a surplus is pushed to the next one, which then has
    // to be evened out itself. A surplus at the last streak ends at the goal, which has no target:
    // those rivals last to the end.
    for (const auto &[level, range] : dropoffs) {
        targets.push_back(DrawDropoff(range, request.BotSeed));
        BringTo(fitted, level - request.LevelNumber, targets.back());
    }

    bool fits = true;
    // Counts again, as BringTo does not report a shortage. With 5 rivals and targets of 3 and 4,
    // the second streak gets just 2, and the fit fails.
    for (int32_t streak = 0; streak < int32_t(targets.size()); ++streak) {
        if (CountAt(fitted, streak) == targets[size_t(streak)])
            continue;
        Services::GetLogger<BiscaneClimbSubQuestModel>().Error(
            "Filtering failed to match intended boundaries for id: {0} at tier index {1}", Id(), TaskIndex());
        fits = false;
    }
    if (fits)
        competitors = std::move(fitted);
    return fits;
}

// --- Storing the rivals ---

const Competitors &BiscaneClimbSubQuestModel::CachedCompetitors() const {
    if (cachedCompetitors)
        return *cachedCompetitors;
    // Set before the state is read, so that a tier without stored rivals is remembered as empty
    // and not looked up again.
    cachedCompetitors.emplace();
    const auto stored = GetStateData<Dictionary>("competitors", nullptr);
    if (!stored)
        return *cachedCompetitors;
    for (const auto &[id, value] : stored) {
        const Dictionary entry = value.IsDictionary() ? value.AsDictionary() : nullptr;
        const auto type = UntypedDictionaryHelper::Get<int32_t>(entry, "lsct", 0);
        // The default of -1 marks an entry without a streak, which the check below leaves out; 0
        // is a valid streak.
        const auto streak = UntypedDictionaryHelper::Get<int32_t>(entry, "streakCount", -1);
        const std::string playerId = std::string(id);
        if (type == int32_t(LevelStreakCompetitorType::Bot) && !playerId.empty() && streak >= 0)
            cachedCompetitors->push_back(
                std::make_shared<BotWendalLevelStreakCompetitor>(Competitor{playerId, streak}));
    }
    return *cachedCompetitors;
}

void BiscaneClimbSubQuestModel::SetCachedCompetitors(Competitors competitors) {
    const Dictionary stored;
    for (const CompetitorPtr &one : competitors)
        if (!stored.Find(one->Competitor.PlayerId))
            stored.Set(one->Competitor.PlayerId, Dictionary{{"lsct", int32_t(one->GetLevelStreakCompetitorType())},
                                                            {"streakCount", one->Competitor.StreakCount}});
    SetStateData("competitors", stored);
    // Comes last, as the loop above still reads the list.
    cachedCompetitors = std::move(competitors);
}

// Lists how many rivals drop out at each streak, in ascending order but without the streaks
// themselves. Streaks of 0, 0 and 2 give "2,1": a streak with no rival leaves no gap.
std::string BiscaneClimbSubQuestModel::GetDataStringForCompetitors(const Competitors &competitors) {
    std::map<int32_t, int32_t> counts;
    for (const CompetitorPtr &one : competitors)
        ++counts[one->Competitor.StreakCount];
    std::string text;
    for (const auto &[streak, count] : counts)
        text += (text.empty() ? "" : ",") + ToText(count);
    return text;
}

// --- Counting the rivals ---

Competitors BiscaneClimbSubQuestModel::GetCompetitorsCompeting(int32_t streak) {
    // A rival is still in at the very streak where it drops out: one with a count of 3 is included
    // for 3 wins and gone for 4.
    Competitors found;
    std::ranges::copy_if(CachedCompetitors(), std::back_inserter(found),
                         [streak](const CompetitorPtr &one) { return one->Competitor.StreakCount >= streak; });
    return found;
}
Competitors BiscaneClimbSubQuestModel::GetCompetitorsWithStreakCount(int32_t streak) {
    Competitors found;
    std::ranges::copy_if(CachedCompetitors(), std::back_inserter(found),
                         [streak](const CompetitorPtr &one) { return one->Competitor.StreakCount == streak; });
    return found;
}

int32_t BiscaneClimbSubQuestModel::GetNumCompetitorsCompeting(int32_t streak, bool includePlayer) {
    // The flag adds 1 for the player when true.
    return int32_t(GetCompetitorsCompeting(streak).size()) + includePlayer;
}
int32_t BiscaneClimbSubQuestModel::GetNumCompetitorsWhoHaveStreak(int32_t streak) {
    return CountAt(CachedCompetitors(), streak);
}
float BiscaneClimbSubQuestModel::GetNumCompetitorsCompetingDecimal(int32_t streak, bool includePlayer) {
    const int32_t others = NumOtherCompetitors();
    // Divides by the configured number of rivals, not by those stored. With 49 configured and 24
    // still in, the player included, it is 25 / 50 = 0.5. Without rivals it is 0, which avoids
    // dividing by zero.
    return others < 1 ? 0 : float(GetNumCompetitorsCompeting(streak, includePlayer)) / float(others + includePlayer);
}

bool BiscaneClimbSubQuestModel::CompetitorsContainBots() const {
    return std::ranges::any_of(CachedCompetitors(), [](const CompetitorPtr &one) {
        return one->GetLevelStreakCompetitorType() == LevelStreakCompetitorType::Bot;
    });
}

// --- Sharing the prize ---

RewardModels BiscaneClimbSubQuestModel::TaskRewards(int32_t tierIndex) const {
    RewardModels rewards;
    const List configured = TaskData<List>(tierIndex, "totalRewards", nullptr);
    // A tier without a configured list has no rewards.
    for (size_t i = 0; configured && i < configured.Count(); ++i)
        rewards.emplace_back().FromObject(configured[i]);
    return rewards;
}

RewardModels BiscaneClimbSubQuestModel::GetRewardSplit(int32_t streak) {
    // The player is counted, so the divisor is at least 1.
    const float share = 1 / float(GetNumCompetitorsCompeting(streak, true));
    RewardModels split;
    // Each share is rounded up: 1000 coins among 30 players give 34 each, so the shares may add up
    // to more than the prize. A reward with a quantity of 0 is left out.
    for (const RewardModel &reward : GetCurrentTaskRewards())
        if (const auto quantity = int32_t(std::ceil(share * float(reward.Quantity))); quantity >= 1)
            split.emplace_back(reward.Key, quantity);
    return split;
}

}
