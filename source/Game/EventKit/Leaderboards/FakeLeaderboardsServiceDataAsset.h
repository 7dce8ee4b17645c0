#pragma once

#include "CommonSdk/Executor/Future.h"
#include "Engine/Assets/TextAsset.h"
#include "Hostside/Frames/Routine.h"
#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

// A component of an event's model, for testers. It can answer in place of the leaderboards service with a made-up
// leaderboard, and has made-up players to add to the service's own. Its texts are JSON.
class FakeLeaderboardsServiceDataAsset final : public DataAsset {
public:
    using Leaderboard = Kelvane::LeaderboardsSdk::Leaderboard;
    using Page = Kelvane::CommonSdk::FuturePtr<Leaderboard>;

    // Answers after a while, like the service.
    Page GetPlayersLeaderboard(uint32_t offset, uint32_t limit);
    // The entries whose ranks are from "offset" to "offset" + "limit", so one more than the limit.
    Leaderboard GetLeaderboardForOffsetAndLimit(uint32_t offset, uint32_t limit) const;
    static Leaderboard ParseLeaderboard(std::string_view jsonText, uint32_t requestedOffset, uint32_t requestedLimit);
    // The body for LeaderboardsServiceWrapper::AddFakePlayersToLeaderboardEvent.
    Dictionary GetAddFakePlayersBody(bool sameScore) const;
    float GetResponseDelaySeconds() const;

    static void Describe(TypeDescription<FakeLeaderboardsServiceDataAsset> type);

private:
    static Dictionary GetAddFakePlayersBodyHelper(const Norvex::TextAsset &body);

    Ref<Norvex::TextAsset> entireLeaderboardTemplate;
    // Made-up players with different scores. In the next text, all players have the same score.
    Ref<Norvex::TextAsset> addFakePlayersToLeaderboardTemplate;
    Ref<Norvex::TextAsset> addFakePlayersToLeaderboardSameScoreTemplate;
    // If false, each answer takes fixedResponseDelaySeconds.
    bool useRandomDelay = true;
    float fixedResponseDelaySeconds = 1;
    float minResponseDelaySeconds = 0.5f;
    float maxResponseDelaySeconds = 3;
};

}
