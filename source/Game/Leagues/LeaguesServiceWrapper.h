#pragma once

#include "Game/Leagues/KeptSeasons.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Time.h"

namespace Tarrowby {

class SeasonData;
struct EnterGameControllerState;

// The league of the player's team: its seasons, the player's points in them, and the rewards at their end.
//
// Seasons are fetched when the map is entered, after a change of team or player, and when one ends. Points are first
// added in the player's state, and the total is sent; what did not get through is sent again after the next fetch.
class LeaguesServiceWrapper final : public Norvex::IRewardSource, public Target {
public:
    using SeasonAttributes = Kelvane::LeaguesSdk::SeasonAttributes;
    using LeagueGroup = Kelvane::LeaguesSdk::LeagueGroup;
    template <typename T>
    using FuturePtr = Kelvane::CommonSdk::FuturePtr<T>;

    LeaguesServiceWrapper();
    static void Describe(TypeDescription<LeaguesServiceWrapper> type);

    // Whether the leagues are switched on and the player is in a team.
    bool IsActive() const;
    std::string TeamId() const;

    // --- Seasons. Each may be null, and is good until the next answer of the service. ---

    const SeasonAttributes *CurrentActiveSeason() const;
    const SeasonAttributes *PreviousSeason() const { return PastSeason(0); }
    const SeasonAttributes *PrevPrevSeason() const { return PastSeason(1); }
    const SeasonAttributes *PrevPrevPrevSeason() const { return PastSeason(2); }
    // The running season, or else the previous one.
    const SeasonAttributes *CurrentSeason() const;
    int32_t CurrentTier() const;
    std::string CurrentGroupId() const;
    // The team's points in a season. CurrentSeasonScore returns 0 while an update of the score is being sent.
    int32_t CurrentSeasonScore() const;
    int32_t PreviousSeasonScore() const;

    // Milliseconds until the running season ends, updated every second; 0 if none is running.
    int64_t timer = 0;
    // For testers: perks are those of this tier instead of the player's.
    std::optional<int32_t> forcedTier;

    Signal<LeaguesServiceWrapper> OnSeasonUpdated;
    // Raised once the service has received the points that it lacked at the last fetch of the seasons.
    Signal<LeaguesServiceWrapper> OnScoreDisparityResolved;

    // --- Requests ---

    FuturePtr<Kelvane::LeaguesSdk::TierAttributes> GetCurrentTier();
    FuturePtr<SeasonAttributes> GetSeason(const std::string &seasonId);
    // Stores the player's own data for the current season.
    FuturePtr<bool> SetUserData(const Dictionary &blob);
    // UpdateScore sends points, and CanUpdateScore tells whether it can: only one update runs at a time. Points that it
    // has failed to send still show in the team's total.
    bool CanUpdateScore() const { return CurrentSeason() && !updateScoreInProgress; }
    FuturePtr<LeagueGroup> UpdateScore(int32_t score, bool addToExisting = true, Action onSuccess = {});

    // Stores points that cannot be sent now: they go along with the next ones, or after a fetch. Returns the player's
    // total.
    int32_t AddToStoredScore(int32_t points);

    // --- Rewards ---

    // Whether the previous season ended within the last two weeks, and its rewards are unpaid.
    bool CanClaimRewards() const;
    // Pays the rewards of a tier, by default that of the previous season, if they can be claimed or bypass is set.
    void CheckForRewards(int32_t tier = -1, bool bypass = false);
    const Norvex::RewardModels *GetTierRewards(int32_t tier) const;
    // Raised after every check, even if there was nothing to pay.
    Signal<LeaguesServiceWrapper> OnRewardsClaimed;

    // This reward source's id: "league", or one that names the tier.
    std::string rewardTierName = "league";
    std::optional<std::string> Id() const override { return rewardTierName; }
    std::optional<std::string> DisplayName() const override { return "leagues_season_gift"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

private:
    // The ids of a player and a team.
    using Member = std::pair<std::string, std::string>;

    Member CurrentMember() const;
    bool HasSeasonsOf(const Member &member) const { return Member(kept.playerId, kept.teamId) == member; }
    // Whether the kept seasons are those of the current player and team.
    bool HasSeasons() const { return IsActive() && HasSeasonsOf(CurrentMember()); }
    const SeasonAttributes *PastSeason(size_t index) const;
    // The player's record in that season, as a member of his current team.
    SeasonData OwnRecord(const std::string &seasonId) const;

    void OnEnterState(EnterGameControllerState &event);
    void OnPlayerChanging();
    void OnSecond();
    void UpdateTimer();

    void FetchSeasons();
    void FetchSeasonsIfDue();
    void MergeSeasons(const Member &member, const Kelvane::LeaguesSdk::UserSeasons &seasons);
    void RecordSeason(const SeasonAttributes &season);
    void ResolveScoreDisparity();
    void StoreGroup(const std::string &seasonId, const LeagueGroup &group);

    KeptSeasons kept;
    bool hasEnteredMap = false;
    bool updateScoreInProgress = false;
    // The number of the last fetch. Only its answer counts.
    int32_t fetchNumber = 0;
    std::optional<TimeSpan> fetchedAt;
    Member fetchedFor;
};

}
