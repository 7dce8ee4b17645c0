#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the player has seen and reached in one tournament of the leagues. Times are Unix seconds, 0 for "not yet".
class TournamentData : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    STORED_KEY(FirstDisplayedAt, "firstDisplayedAt", int64_t, 0, WriteBack);
    STORED_KEY(ClaimedRewardsAt, "claimedRewardsAt", int64_t, 0, WriteBack);
    STORED_KEY(AckRewardsAt, "ackRewardsAt", int64_t, 0, WriteBack);
    // When the player saw the intro of a league. In a tournament's last event, leagues have another intro, for which
    // lastEvent is true.
    int64_t GetIntroSeenAt(int32_t leagueRank, bool lastEvent) const;
    void SetIntroSeenAt(int32_t leagueRank, int64_t value, bool lastEvent) const;

    // The number of races in which the player has scored.
    STORED_KEY(RaceCount, "rCnt", int32_t, 0, WriteBack);
    STORED_KEY(PromotionCount, "pCnt", int32_t, 0, WriteBack);
    STORED_KEY(DemotionCount, "dCnt", int32_t, 0, WriteBack);
    // How often each notice was shown.
    STORED_KEY(EncourageDisplayCount, "encCnt", int32_t, 0, WriteBack);
    STORED_KEY(PromoteEncourageDisplayCount, "pEncCnt", int32_t, 0, WriteBack);
    STORED_KEY(DemoteEncourageDisplayCount, "dEncCnt", int32_t, 0, WriteBack);

    // Returns the player's league without his last promoteCountDelta promotions and demoteCountDelta demotions, which
    // he hasn't been shown yet.
    int32_t LeagueRank(int32_t promoteCountDelta, int32_t demoteCountDelta) const;
};

// The records of the tournaments, by their ids.
class Tournaments final : public StateComponent {
public:
    static constexpr int32_t MIN_LEAGUE = 0;
    static constexpr int32_t MAX_LEAGUE = 5;
    static constexpr int32_t DEMOTION_CUTOFF = 3;

    static constexpr std::string_view TOURNAMENTS = "tournaments";
    static constexpr std::string_view STATUS_NONE = "none";
    static constexpr std::string_view STATUS_PROMOTION = "promotion";
    static constexpr std::string_view STATUS_DEMOTION = "demotion";
    static constexpr std::string_view STATUS_ENCOURAGE = "encourage";

    Tournaments() : StateComponent("stats", std::string(TOURNAMENTS)) {}

    // Creates the record if it is missing.
    TournamentData operator[](const std::string &id) const { return TournamentData(dict, id); }
    std::vector<std::string> Keys() const;
};

// One member of a tournament's group, as it is ranked. Nothing of it is stored.
struct TournamentUserData {
    int32_t Rank() const { return Position + 1; }

    std::string Name;
    bool IsLocal = false;
    bool IsBot = false;
    int32_t Progress = 0;
    // 0 is the first.
    int32_t Position = 0;
    int32_t PromotePosition = 0;
    std::string TournamentStatus{Tournaments::STATUS_NONE};
};

}
