#pragma once

#include "CommonSdk/Executor/Future.h"
#include "Engine/Assets/TextAsset.h"
#include "Hostside/Frames/Routine.h"
#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

// For testers, on the model of an event with a leaderboard: answers for the service with a leaderboard that designers
// have written, and makes up players for the real one. Its texts are JSON.
class FakeLeaderboardsServiceDataAsset final : public DataAsset {
public:
    using Leaderboard = Kelvane::LeaderboardsSdk::Leaderboard;
    using Page = Kelvane::CommonSdk::FuturePtr<Leaderboard>;

    // After a while, like the service.
    Page GetPlayersLeaderboard(uint32_t offset, uint32_t limit);
    // Ranks from the offset on, and one more than the limit.
    Leaderboard GetLeaderboardForOffsetAndLimit(uint32_t offset, uint32_t limit) const;
    static Leaderboard ParseLeaderboard(std::string_view jsonText, uint32_t requestedOffset, uint32_t requestedLimit);
    // What LeaderboardsServiceWrapper::AddFakePlayersToLeaderboardEvent takes.
    Dictionary GetAddFakePlayersBody(bool sameScore) const;
    float GetResponseDelaySeconds() const;

    static void Describe(TypeDescription<FakeLeaderboardsServiceDataAsset> type);

private:
    static Dictionary GetAddFakePlayersBodyHelper(const Norvex::TextAsset &body);

    Ref<Norvex::TextAsset> entireLeaderboardTemplate;
    // With scores of all kinds, and with few.
    Ref<Norvex::TextAsset> addFakePlayersToLeaderboardTemplate;
    Ref<Norvex::TextAsset> addFakePlayersToLeaderboardSameScoreTemplate;
    // Otherwise the answer always takes as long.
    bool useRandomDelay = true;
    float fixedResponseDelaySeconds = 1;
    float minResponseDelaySeconds = 0.5f;
    float maxResponseDelaySeconds = 3;
};

}
