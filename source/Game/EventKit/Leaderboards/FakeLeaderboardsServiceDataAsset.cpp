/*
 * Answers leaderboard queries from a JSON text instead of a server, and prepares bodies that add
 * made-up players. GetPlayersLeaderboard hands out a future at once and settles it after a delay
 * with what GetLeaderboardForOffsetAndLimit cuts out of the whole leaderboard. The text is parsed
 * anew for each query, so one query's cut doesn't affect the next. The bodies take a separate
 * path, from one of two other texts through GetAddFakePlayersBodyHelper, with no delay.
 */
#include "Game/EventKit/Leaderboards/FakeLeaderboardsServiceDataAsset.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

FakeLeaderboardsServiceDataAsset::Page FakeLeaderboardsServiceDataAsset::GetPlayersLeaderboard(uint32_t offset,
                                                                                               uint32_t limit) {
    const auto page = Kelvane::CommonSdk::CommonInjector::Create()->Executor()->CreateSettableFuture<Leaderboard>();
    Services::Async()->AfterDelay(GetResponseDelaySeconds(),
                                  {this, [=, this] {
                                       // The parsing runs in the delayed callback, long after the
                                       // caller has returned. Its exception is therefore put into
                                       // the future, or the caller would wait for an answer that
                                       // never comes.
                                       try {
                                           page->SetValue(GetLeaderboardForOffsetAndLimit(offset, limit));
                                       } catch (...) {
                                           page->SetException(std::current_exception());
                                       }
                                   }});
    return page;
}

FakeLeaderboardsServiceDataAsset::Leaderboard
FakeLeaderboardsServiceDataAsset::GetLeaderboardForOffsetAndLimit(uint32_t offset, uint32_t limit) const {
    return ParseLeaderboard(entireLeaderboardTemplate->Text(), offset, limit);
}

FakeLeaderboardsServiceDataAsset::Leaderboard
FakeLeaderboardsServiceDataAsset::ParseLeaderboard(std::string_view jsonText, uint32_t requestedOffset,
                                                   uint32_t requestedLimit) {
    auto leaderboard = Kelvane::CommonSdk::FromJson<Leaderboard>(jsonText);
    std::set<std::string> otherPages;
    // The upper bound is summed in 64 bits, since two large uint32_t values would wrap around.
    // With offset 10 and limit 5, ranks 10 to 15 stay. The ids are collected first because erasing
    // inside this loop would invalidate its iterators.
    for (const auto &entry : leaderboard.Entries)
        if (entry.Rank < int64_t(requestedOffset) || entry.Rank > int64_t(requestedOffset) + int64_t(requestedLimit))
            otherPages.insert(entry.Id);
    // Removes only the first of several entries with the same id.
    for (const std::string &id : otherPages)
        leaderboard.Entries.erase(
            std::ranges::find(leaderboard.Entries, id, &Kelvane::LeaderboardsSdk::LeaderboardEntry::Id));
    return leaderboard;
}

Dictionary FakeLeaderboardsServiceDataAsset::GetAddFakePlayersBody(bool sameScore) const {
    return GetAddFakePlayersBodyHelper(sameScore ? *addFakePlayersToLeaderboardSameScoreTemplate
                                                 : *addFakePlayersToLeaderboardTemplate);
}

Dictionary FakeLeaderboardsServiceDataAsset::GetAddFakePlayersBodyHelper(const TextAsset &body) {
    const Dictionary players = Convert<Dictionary>(Json::Parse(body.Text()));
    std::string scores;
    // The scores are gathered just for the log line; the returned dictionary is the parsed text as
    // it stands.
    for (const Value &player : Convert<List>(players["scores"]))
        scores += Format("Key: score, value: {0}\n", Convert<int32_t>(Convert<Dictionary>(player)["score"]));
    Console::Log("GetAddFakePlayersBody has body: " + scores);
    return players;
}

float FakeLeaderboardsServiceDataAsset::GetResponseDelaySeconds() const {
    if (!useRandomDelay)
        return std::max(0.0f, fixedResponseDelaySeconds);
    // The upper bound is raised to the lower one if needed, so 3 and 1 give a fixed delay of 3
    // seconds. With 0.5 and 3, a random number of 0.5 gives 0.5 + 2.5 * 0.5 = 1.75 seconds.
    const float low = std::max(0.0f, minResponseDelaySeconds);
    const float high = std::max(low, maxResponseDelaySeconds);
    return low + (high - low) * RandomizerRegistry::Get("FakeLeaderboards", Randomizer::RandomSeed()).CreateFloat();
}

void FakeLeaderboardsServiceDataAsset::Describe(TypeDescription<FakeLeaderboardsServiceDataAsset> type) {
    using Self = FakeLeaderboardsServiceDataAsset;
    type.Base<DataAsset>()
        .Fields<&Self::entireLeaderboardTemplate, &Self::addFakePlayersToLeaderboardTemplate,
                &Self::addFakePlayersToLeaderboardSameScoreTemplate, &Self::useRandomDelay,
                &Self::fixedResponseDelaySeconds, &Self::minResponseDelaySeconds, &Self::maxResponseDelaySeconds>();
}
DESCRIBED_TYPE(FakeLeaderboardsServiceDataAsset, "Tarrowby.FakeLeaderboardsServiceDataAsset")

}
