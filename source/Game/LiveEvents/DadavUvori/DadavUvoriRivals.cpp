// The rivals of the doughnut race, and the reports about them to analytics.
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Configuration/ClientUtils.h"
#include "Game/EventKit/Rivals/RivalsTime.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Random.h"

#include <numeric>

namespace Tarrowby {

using namespace Norvex;
using Setups = DadavUvoriLeaderboardSimulator::Setups;

// Settings and saved state hold rates per day, while the simulation uses rates per second. Being a
// float, it also keeps the divisions below from being cut to whole numbers.
static constexpr float dayInSeconds = 86400;

// --- One rival ---

float DadavUvoriLeaderboardBot::MakeProgress(int64_t timeElapsed, int32_t pointsAdded, int32_t maxPossibleScore) {
    // The draw is made only when the player has earned a point, so an update for passed time alone
    // can't cost a rival his streak. A rival below one full point has nothing to lose and skips
    // it.
    if (pointsAdded != 0 && CurrentScore() >= 1 &&
        SharedRandom().NextInt(1, 100) < GetPlayerMultipliers().ProgressLossChance) {
        // Drops the fraction too, so 1.6 becomes 0. The base class isn't called, so a rival who
        // loses his streak gets nothing for the elapsed time or the player's point either.
        SetCurrentScore(0);
        return 0;
    }
    return ParameterizedLeaderboardBot::MakeProgress(timeElapsed, pointsAdded, maxPossibleScore);
}

void DadavUvoriLeaderboardSimulator::SetupLeaderboard(const Setups &setups) {
    ParameterizedLeaderboardSimulator::SetupLeaderboard(setups);
    // The slots now stand for other rivals, so no earlier face may remain. StartBotProfileSequence
    // has to run afterwards to assign the new ones.
    for (DadavUvoriLeaderboardBot &bot : GetLeaderboard())
        bot.Id = -1;
}

void DadavUvoriLeaderboardSimulator::Describe(TypeDescription<DadavUvoriLeaderboardSimulator> type) {
    type.Base<ParameterizedLeaderboardSimulator<DadavUvoriLeaderboardBot>>()
        .Fields<&DadavUvoriLeaderboardSimulator::defaultBotProfileImage>();
}
DESCRIBED_TYPE(DadavUvoriLeaderboardSimulator, "Tarrowby.DadavUvoriLeaderboardSimulator")

// --- All rivals ---

int32_t DadavUvoriQuestModel::RaceSeed() {
    // The cast keeps the low 32 bits, so the seed can be negative. Two calls within the same
    // second can give the same seed.
    return int32_t(ClientUtils::UserHash() * uint32_t(TimeFormat::NowCached()));
}

List DadavUvoriQuestModel::BotConfig() const {
    // The lists aren't merged: a task's list replaces the event's as a whole. If neither exists,
    // three empty entries make three rivals whose values come from the default ranges. The result
    // is never null, so callers can count it directly.
    const List ofTask = UntypedDictionaryHelper::Get<List>(CurrentTask(), "botData", nullptr);
    const List ofEvent = ofTask ? ofTask : ConfigData<List>("botData", nullptr);
    return ofEvent ? ofEvent : List{Value(), Value(), Value()};
}

const DadavUvoriQuestModel::Bots &DadavUvoriQuestModel::LeaderboardBots() const {
    // Gives the function something to refer to when the component is missing, so callers can loop
    // without a null test.
    static const Bots none;
    const DadavUvoriLeaderboardSimulator *simulator = Simulator();
    return simulator ? simulator->GetLeaderboard() : none;
}

void DadavUvoriQuestModel::UpdateLeaderboard(int32_t playerPointsEarned) {
    // Freezes the rivals before the player joins and after the race is decided. The test for
    // rivals also protects the use of Simulator below, since there can be none without the
    // component.
    if (!IsTaskInProgress() || LeaderboardBots().empty())
        return;
    const int64_t elapsed = RivalsTime::Since(LeaderboardUpdatedAtTimestamp());
    Bots &bots = Simulator()->GetLeaderboard();
    for (size_t slot = 0; slot < bots.size(); ++slot) {
        const float score = bots[slot].MakeProgress(elapsed, playerPointsEarned, Goal());
        // Saved in hundredths as a whole number: a score of 1.256 is stored as 126 and restored as
        // 1.26.
        SetBotStateData(int32_t(slot), "score", Math::RoundToInt(score * 100));
        // The first rival to reach the goal decides the race, so those in later slots don't move
        // in this update. From then on the race is no longer in progress and the first test
        // returns, which keeps this report to one per race.
        if (score >= float(Goal())) {
            TrackProgress(true);
            break;
        }
    }
    // A time of 0 means that it isn't known yet. The old timestamp then stays, so the time since
    // it can still be credited by a later update, such as the one Initialize arranges for when the
    // servers have told the time.
    if (const int64_t now = RivalsTime::Now())
        SetStateData("leaderboardUpdatedAtTimestamp", now);
}

DadavUvoriQuestModel::Multipliers DadavUvoriQuestModel::DrawMultipliers(int32_t botIndex,
                                                                        Randomizer &randomizer) const {
    // Takes each bound from the rival's settings or, if it is left out, from the default, so a
    // rival may override just one of the two.
    const auto draw = [&](std::string_view minKey, int32_t minDefault, std::string_view maxKey, int32_t maxDefault) {
        return randomizer.CreateInt(BotConfigData<int32_t>(botIndex, minKey, minDefault),
                                    BotConfigData<int32_t>(botIndex, maxKey, maxDefault));
    };
    float winsPerDay = 0;
    const auto minWins = BotConfigData<int32_t>(botIndex, "minTargetDailyLevelWins", defaultMinTargetDailyLevelWins);
    const auto maxWins = BotConfigData<int32_t>(botIndex, "maxTargetDailyLevelWins", defaultMaxTargetDailyLevelWins);
    // One missing bound is enough to ignore both and follow the player's own record instead.
    if (minWins == noDailyLevelWinsInfo || maxWins == noDailyLevelWinsInfo) {
        const auto *days = user->GetComponent<WinsPerDay>();
        const ValuesPerDay::Spread wins = days ? days->GetAverageAndStdDeviation() : ValuesPerDay::Spread();
        const int32_t percentile = draw("minTargetDailyLevelWinsPercentile", defaultMinTargetDailyLevelWinPercentile,
                                        "maxTargetDailyLevelWinsPercentile", defaultMaxTargetDailyLevelWinPercentile);
        // Despite its key, the percentile is a share of the standard deviation added to the mean.
        // With a mean of 10 wins a day, a deviation of 4 and a draw of 50, the rival gets 0.5 * 4
        // + 10 = 12 wins a day. The default range of 0 to 100 therefore runs from 10 to 14.
        winsPerDay = float(percentile) / 100 * wins.standardDeviation + wins.mean;
    } else {
        winsPerDay = float(randomizer.CreateInt(minWins, maxWins));
    }
    Multipliers multipliers;
    multipliers.PointsPerSecondElapsed = winsPerDay / dayInSeconds;
    // Drawn as a percentage and kept as a factor: a draw of 85 makes a point of the player's worth
    // 0.85 to the rival. The two chances below stay whole percentages.
    multipliers.PointsPerPlayerPoint = float(draw("minPlayerPointsMultiplier", defaultMinPlayerPointsMultiplier,
                                                  "maxPlayerPointsMultiplier", defaultMaxPlayerPointsMultiplier)) /
                                       100;
    multipliers.PlayerPointAccumulationChance =
        draw("minPlayerPointAccumulationChance", defaultMinPlayerPointAccumulationChance,
             "maxPlayerPointAccumulationChance", defaultMaxPlayerPointAccumulationChance);
    multipliers.ProgressLossChance =
        draw("minStreakLossChance", defaultMinStreakLossChance, "maxStreakLossChance", defaultMaxStreakLossChance);
    return multipliers;
}

DadavUvoriQuestModel::Multipliers DadavUvoriQuestModel::RestoreMultipliers(int32_t botIndex) const {
    // Undoes the scaling of StoreBot, so keys and factors must match there and here. A value
    // missing from the state becomes 0.
    return {.PointsPerSecondElapsed = float(GetBotStateData<int32_t>(botIndex, "pointsPerDay", 0)) / dayInSeconds,
            .PointsPerPlayerPoint = float(GetBotStateData<int32_t>(botIndex, "playerPointModifier", 0)) / 100,
            .PlayerPointAccumulationChance = GetBotStateData<int32_t>(botIndex, "playerPointChance", 0),
            .ProgressLossChance = GetBotStateData<int32_t>(botIndex, "streakLossChance", 0)};
}

void DadavUvoriQuestModel::StoreBot(int32_t slot, const Multipliers &multipliers, float score) {
    // Rounds instead of cutting off, so that a product just below a whole number doesn't lose a
    // unit. A factor of 0.85 is saved as 85, and a rate of 12.4 wins a day as 12.
    SetBotStateData(slot, "score", Math::RoundToInt(score * 100));
    SetBotStateData(slot, "pointsPerDay", Math::RoundToInt(multipliers.PointsPerSecondElapsed * dayInSeconds));
    SetBotStateData(slot, "playerPointModifier", Math::RoundToInt(multipliers.PointsPerPlayerPoint * 100));
    SetBotStateData(slot, "playerPointChance", multipliers.PlayerPointAccumulationChance);
    SetBotStateData(slot, "streakLossChance", multipliers.ProgressLossChance);
}

void DadavUvoriQuestModel::InitializeLeaderboard(bool reset) {
    DadavUvoriLeaderboardSimulator *simulator = Simulator();
    if (!simulator) {
        Services::GetLogger<DadavUvoriQuestModel>().Warn("DadavUvori is missing the LeaderboardSimulator component");
        return;
    }
    // Follows the current task, so the task index must already be the one to be raced.
    const auto count = int32_t(BotConfig().Count());
    Setups bots;
    if (reset) {
        // Only reported: the race still starts with all the configured rivals.
        if (DonutDuelEnabled() && count > 1)
            Services::GetLogger<DadavUvoriQuestModel>().Error(
                "Detected Donut Duel variant with more than one bot ({0}). Please reconfigure the event.", count);
        const int32_t seed = RaceSeed();
        Randomizer randomizer(seed);
        for (int32_t i = 0; i < count; ++i)
            bots.emplace_back(DrawMultipliers(i, randomizer), 0.f);
        // From here on a slot no longer matches an index into BotConfig, so a rival's settings
        // can't be looked up by his slot. The state is stored after the shuffle, which is why
        // restoring needs none.
        Randomizer(seed).ShuffleList(bots);
        for (int32_t slot = 0; slot < count; ++slot)
            StoreBot(slot, bots[size_t(slot)].first, 0);
        // Moves on in the list of profiles, so that each race shows new faces.
        const auto position = GetStateData<int32_t>("botProfilePos", 0);
        // The leaderboard still holds the rivals of the race before, because SetupLeaderboard runs
        // further down. Their number is what gets skipped: from position 3, with 3 rivals, to 6.
        SetStateData("botProfilePos", position + int32_t(simulator->GetLeaderboard().size()));
        SetStateData("leaderboardUpdatedAtTimestamp", RivalsTime::Now());
        // The rank last displayed belongs to the old rivals, so it has to be taken anew.
        ResetUITrackingParameters();
    } else {
        // Scores are restored as they were saved. The caller credits the time since then with
        // UpdateLeaderboard.
        for (int32_t slot = 0; slot < count; ++slot)
            bots.emplace_back(RestoreMultipliers(slot), float(GetBotStateData<int32_t>(slot, "score", 0)) / 100);
    }
    simulator->SetModel(this);
    simulator->SetupLeaderboard(bots);
    // Must follow SetupLeaderboard, which sets each Id back to -1.
    StartBotProfileSequence();
}

// --- The rivals' faces ---

void DadavUvoriQuestModel::StartBotProfileSequence() {
    // The number of profiles may arrive later, so the work is done in the callback. It looks up
    // the simulator and its rivals only then, and so serves those present at that moment.
    ServiceRef<LowQualityBotProfileProvider>()->GetBotCount()->WithValue(
        {this, [this](const int32_t &count) {
             SetStateData("numBotProfiles", count);
             // A negative count is treated as none. The sequence is then empty, and
             // GetBotProfileId gives -1 for each rival.
             botProfileSequence.resize(size_t(std::max(0, count)));
             // Filled in order again before each shuffle, because shuffling an already mixed list
             // with the same seed would give another order, and rivals would change faces after a
             // restart.
             std::iota(botProfileSequence.begin(), botProfileSequence.end(), 0);
             Randomizer(GetStateData<int32_t>("botProfileSeed", 0)).ShuffleList(botProfileSequence);
             DadavUvoriLeaderboardSimulator *simulator = Simulator();
             for (size_t slot = 0; simulator && slot < simulator->GetLeaderboard().size(); ++slot)
                 simulator->GetLeaderboard()[slot].Id = GetBotProfileId(int32_t(slot));
         }});
}

int32_t DadavUvoriQuestModel::GetBotProfileId(int32_t botIndex) const {
    const size_t length = botProfileSequence.size();
    // Wraps around at the end of the sequence: with 20 profiles and position 18, slot 3 gets entry
    // 21 % 20 = 1. Faces repeat within a race only if there are more rivals than profiles. The
    // test for length also prevents a division by zero.
    if (botIndex >= 0 && length > 0)
        return botProfileSequence[size_t(botIndex + GetStateData<int32_t>("botProfilePos", 0)) % length];
    Services::GetLogger<DadavUvoriQuestModel>().Warn(
        "Invalid bot index ({0}): -1 will be used. Sequence length: {1} NumBotProfiles: {2}", botIndex, length,
        GetStateData<int32_t>("numBotProfiles", 0));
    return -1;
}

// --- Analytics ---

void DadavUvoriQuestModel::TrackProgress(bool force) {
    auto *tracking = GetComponent<DadavUvoriQuestTracking>();
    if (tracking && force)
        tracking->ForceTrackProgress(*this);
    else if (tracking)
        tracking->TrackProgress(*this);
}

// Returns the model as a race, or null if the player hasn't joined it yet.
static const DadavUvoriQuestModel *StartedRace(const IEventModel &model) {
    const auto *race = dynamic_cast<const DadavUvoriQuestModel *>(&model);
    // Also null for a model of another type, so the functions below have a single test for both
    // cases.
    return race && race->TaskStarted() ? race : nullptr;
}

void DadavUvoriQuestTracking::TrackProgress(IEventModel &model) {
    const DadavUvoriQuestModel *race = StartedRace(model);
    const int32_t rate = GetCompletionRate(model);
    // Skips a completion rate equal to the one tracked last, so calling this repeatedly doesn't
    // repeat the event.
    if (race && rate >= 0 && rate != race->LastCompletionTracked())
        SendTaskProgressEvent(model, rate);
}

void DadavUvoriQuestTracking::ForceTrackProgress(IEventModel &model) {
    auto *race = dynamic_cast<DadavUvoriQuestModel *>(&model);
    if (!race)
        return;
    // Put back after sending, so that a forced report doesn't affect what TrackProgress later
    // regards as a change. There is no test for a joined race here: before joining, the rate is
    // simply 0.
    const int32_t tracked = race->LastCompletionTracked();
    SendTaskProgressEvent(model, GetCompletionRate(model));
    race->SetLastCompletionTracked(tracked);
}

std::string DadavUvoriQuestTracking::GetSubEventId(IEventModel &model) const {
    const DadavUvoriQuestModel *race = StartedRace(model);
    // Uses the number that counts from 1, so the task with index 1 gives the event's id followed
    // by _2.
    return race ? Format("{0}_{1}", GetEventId(model), race->DisplayTaskNumber()) : "EventStart";
}
int32_t DadavUvoriQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const DadavUvoriQuestModel *race = StartedRace(model);
    return race ? race->Goal() : 0;
}
std::optional<int32_t> DadavUvoriQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const DadavUvoriQuestModel *race = StartedRace(model);
    // No value before the player joins, which keeps that case apart from a joined race with a
    // streak of 0.
    return race ? std::optional(race->Streak()) : std::nullopt;
}
int32_t DadavUvoriQuestTracking::GetCompletionRate(IEventModel &model) const {
    const DadavUvoriQuestModel *race = StartedRace(model);
    // A streak of 2 with a goal of 3 gives 67. A goal of 0 or less gives 0, which avoids dividing
    // by zero.
    return race && race->Goal() > 0 ? Math::RoundToInt(float(race->Streak()) / float(race->Goal()) * 100) : 0;
}

DadavUvoriQuestTracking::Details DadavUvoriQuestTracking::GetData(IEventModel &model) const {
    const DadavUvoriQuestModel *race = StartedRace(model);
    if (!race)
        return {};
    const auto *days = ServiceRef<User>()->GetComponent<WinsPerDay>();
    const List winsOnDays;
    // Without the component the list stays empty and is still reported.
    for (const int32_t wins : days ? days->GetValuesOnDays() : std::vector<int32_t>())
        winsOnDays.Add(wins);
    std::string bots;
    for (const DadavUvoriLeaderboardBot &bot : race->LeaderboardBots()) {
        const auto &multipliers = bot.GetPlayerMultipliers();
        // Describes the rivals as they are in the simulation, not as saved, so the scores aren't
        // rounded to hundredths. The rate is turned back into wins per day, the unit of the
        // settings.
        bots += (bots.empty() ? "" : ", ") +
                Format("SCORE: {0}, PPM: {1}, PP%: {2} PPD: {3}, LOSS%: {4}", bot.CurrentScore(),
                       multipliers.PointsPerPlayerPoint, multipliers.PlayerPointAccumulationChance,
                       multipliers.PointsPerSecondElapsed * dayInSeconds, multipliers.ProgressLossChance);
    }
    // The last entry follows TaskLost, so it stays False if the player has reached the goal
    // himself, whatever the rivals' scores.
    return {{"LevelsPerDay", Json::Stringify(winsOnDays)},
            {"Rank", ToText(race->GetPlayerLeaderboardRank())},
            {"Bots", "[" + bots + "]"},
            {"BotWin", race->TaskLost() ? "True" : "False"}};
}

void DadavUvoriQuestTracking::Describe(TypeDescription<DadavUvoriQuestTracking> type) {
    type.Base<BaseQuestTracking>();
}
DESCRIBED_TYPE(DadavUvoriQuestTracking, "Tarrowby.DadavUvoriQuestTracking")

}
