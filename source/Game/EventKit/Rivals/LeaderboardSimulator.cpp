/*
 * Runs a race between the player and simulated bots, and ranks them. Initialize has to come first:
 * it takes the four objects that the race reads and writes, then either makes new bots from the
 * settings or rebuilds them from the saved state. An update hands the elapsed time to the bots and
 * moves the saved timestamp on. Ranks are not stored: each query turns the player and the bots
 * into participants and counts who is ahead. A bot's index in the list is also its slot in the
 * state.
 */
#include "Game/EventKit/Rivals/LeaderboardSimulator.h"

#include "Game/Configuration/ClientUtils.h"
#include "Game/EventKit/Rivals/LeaderboardBots.h"
#include "Game/EventKit/Rivals/RivalsTime.h"

#include "Engine/Utilities/Randomizer.h"
#include "Engine/Utilities/TimeFormat.h"

#include <algorithm>
#include <numeric>

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view NO_OF_BOTS = "noOfBots";
static constexpr std::string_view UPDATED_AT = "leaderboardUpdatedAtTimestamp";
static constexpr std::string_view BOT_TYPE = "botType";

// A type that is not known here, the empty one included, gives the fallback bot, so the result is
// never null.
static std::shared_ptr<ILeaderboardBot> MakeBot(std::string_view type) {
    if (type == "playerShadowBot")
        return std::make_shared<PlayerShadowLeaderboardBot>();
    return std::make_shared<FallbackLeaderboardBot>();
}

int64_t LeaderboardSimulator::LastUpdatedAt() const {
    const int64_t now = TimeFormat::NowCached();
    return initialized ? state->GetLeaderboardStateData<int64_t>(UPDATED_AT, now) : now;
}

// Reads the state without a check, so it may be called only once Initialize has set the pointer.
// NumBots below adds that check.
int32_t LeaderboardSimulator::SavedNumBots() const { return state->GetLeaderboardStateData<int32_t>(NO_OF_BOTS, 0); }
int32_t LeaderboardSimulator::NumBots() const { return initialized ? SavedNumBots() : 0; }

// --- Races ---

void LeaderboardSimulator::Initialize(const ILeaderboardConfig &newConfig, ILeaderboardState &newState,
                                      const IBotConfig &newBotConfig, IBotState &newBotState, bool reset) {
    // Only pointers are kept, so the four objects must outlive their use here. ResetLeaderboard
    // passes the same ones in again.
    config = &newConfig;
    state = &newState;
    botConfig = &newBotConfig;
    botState = &newBotState;
    bots.clear();
    initialized = true;
    if (reset)
        CreateBots();
    else
        RestoreBots();
}

void LeaderboardSimulator::CreateBots() {
    const int32_t count = config->NumBotsConfig();
    const int64_t now = TimeFormat::NowCached();
    state->SetLeaderboardStateData(NO_OF_BOTS, count);
    state->SetLeaderboardStateData(UPDATED_AT, RivalsTime::Now());
    std::vector<int32_t> slots(size_t(count), 0);
    std::iota(slots.begin(), slots.end(), 0);
    // Seeded from the user and the time, so the order can differ between users and between races.
    Randomizer(int32_t(ClientUtils::UserHash() * uint32_t(now))).ShuffleList(slots);
    // The list gets its full size first because the slots are filled out of order. With slots {2,
    // 0, 1}, the settings at index 0 go to the bot in slot 2.
    bots.resize(size_t(count));
    for (int32_t i = 0; i < count; ++i) {
        const int32_t slot = slots[size_t(i)];
        const auto type = botConfig->BotConfigData<std::string>(i, BOT_TYPE, "");
        if (!type.empty())
            botState->SetBotStateData(slot, BOT_TYPE, type);
        bots[size_t(slot)] = MakeBot(type);
        bots[size_t(slot)]->InitializeFromConfig(*botConfig, *botState, *config, i, slot);
    }
}

void LeaderboardSimulator::RestoreBots() {
    for (int32_t slot = 0; slot < SavedNumBots(); ++slot) {
        bots.push_back(MakeBot(botState->GetBotStateData<std::string>(slot, BOT_TYPE, "")));
        bots.back()->InitializeFromState(*botState, *config, slot);
    }
}

void LeaderboardSimulator::Clear() {
    // A second call does nothing, and a call before Initialize does not touch the null state
    // pointer. The saved count of 0 makes a later Initialize without reset restore no bots.
    if (!std::exchange(initialized, false))
        return;
    bots.clear();
    state->SetLeaderboardStateData(NO_OF_BOTS, 0);
}

void LeaderboardSimulator::UpdateLeaderboard(const Dictionary &updateData) {
    if (!initialized)
        return;
    const Dictionary data = updateData ? updateData : Dictionary();
    // An elapsed time given by the caller wins. Otherwise it is measured here, which must happen
    // before the new timestamp is saved below, or the time since the last update would be lost.
    if (!data.Find(LeaderboardUpdateKeys::TIME_SINCE_LAST_UPDATE))
        data.Set(LeaderboardUpdateKeys::TIME_SINCE_LAST_UPDATE, RivalsTime::Since(LastUpdatedAt()));
    // A time of 0 is not saved, and the old timestamp stays.
    if (const int64_t now = RivalsTime::Now())
        state->SetLeaderboardStateData(UPDATED_AT, now);
    for (const auto &bot : bots)
        bot->MakeProgress(data);
}

void LeaderboardSimulator::OnNewSessionDataEvent() {
    for (const auto &bot : bots)
        bot->OnNewSessionDataEvent();
}

// --- Ranks ---

struct LeaderboardSimulator::Participant {
    bool completed;
    float score;
    int64_t completionTime;
    // The index of the bot; -1 for the player.
    int32_t position;

    // Finishers are ahead of those still racing. Among finishers the earlier time wins, then the
    // higher score; if both are equal, neither is ahead and they share a rank. Among the others
    // the score decides, and on equal scores the lower position if the rule asks for it, which
    // puts the player, at -1, before the bots.
    bool IsAheadOf(const Participant &other, LeaderboardTieBreakRule rule) const {
        if (other.completed)
            return completed && (completionTime < other.completionTime ||
                                 (completionTime == other.completionTime && score > other.score));
        return completed || score > other.score ||
               (score == other.score && rule == LeaderboardTieBreakRule::LeaderboardOrder && position < other.position);
    }
    // One more than the number of participants ahead. Unfinished scores of 50, 40, 40 and 30 give
    // ranks 1, 2, 2 and 4, or 1, 2, 3 and 4 if the order breaks ties.
    int32_t RankAmong(const std::vector<Participant> &all, LeaderboardTieBreakRule rule) const {
        return 1 + int32_t(std::ranges::count_if(all, [&](const Participant &other) {
                   return other.position != position && other.IsAheadOf(*this, rule);
               }));
    }
};

// Returns the player and all bots, in this order.
std::vector<LeaderboardSimulator::Participant> LeaderboardSimulator::ParticipantsWith(const Participant &player,
                                                                                      int32_t goal) const {
    std::vector<Participant> all{player};
    // The player is already in the list, so its size less 1 is the bot's index: 0 for the first.
    // Bot scores are compared rounded down, so 40.9 ties with a player's 40.
    for (const auto &bot : bots)
        all.push_back({bot->Completed(goal), float(bot->ScoreRoundedDown()), bot->CompletionTimestamp(),
                       int32_t(all.size()) - 1});
    return all;
}

int32_t LeaderboardSimulator::GetPlayerRank(float playerScore, int32_t goal, LeaderboardTieBreakRule tieBreakRule,
                                            int64_t playerCompletionTimestamp) const {
    const Participant player{playerScore >= float(goal), playerScore, playerCompletionTimestamp, -1};
    return player.RankAmong(ParticipantsWith(player, goal), tieBreakRule);
}

std::vector<int32_t> LeaderboardSimulator::GetBotRanks(float playerScore, int32_t goal,
                                                       LeaderboardTieBreakRule tieBreakRule,
                                                       int64_t playerCompletionTimestamp) const {
    const std::vector<Participant> all =
        ParticipantsWith({playerScore >= float(goal), playerScore, playerCompletionTimestamp, -1}, goal);
    std::vector<int32_t> ranks;
    // Starts after the player, so that the ranks line up with the list of bots.
    for (size_t i = 1; i < all.size(); ++i)
        ranks.push_back(all[i].RankAmong(all, tieBreakRule));
    return ranks;
}

}
