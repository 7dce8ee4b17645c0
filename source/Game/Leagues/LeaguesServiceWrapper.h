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

    // The leagues are switched on, and the player is in a team.
    bool IsActive() const;
    std::string TeamId() const;

    // --- Seasons. Each may be none, and is good until the next answer of the service. ---

    const SeasonAttributes *CurrentActiveSeason() const;
    const SeasonAttributes *PreviousSeason() const { return PastSeason(0); }
    const SeasonAttributes *PrevPrevSeason() const { return PastSeason(1); }
    const SeasonAttributes *PrevPrevPrevSeason() const { return PastSeason(2); }
    // The running one, or else the previous.
    const SeasonAttributes *CurrentSeason() const;
    int32_t CurrentTier() const;
    std::string CurrentGroupId() const;
    // The team's totals. That of the running season is 0 while a score is on its way.
    int32_t CurrentSeasonScore() const;
    int32_t PreviousSeasonScore() const;

    // Milliseconds until the running season ends, as of the last second.
    int64_t timer = 0;
    // For testers: the tier whose perks hold in place of the player's.
    std::optional<int32_t> forcedTier;

    Signal<LeaguesServiceWrapper> OnSeasonUpdated;
    // Points that the service had missed have reached it.
    Signal<LeaguesServiceWrapper> OnScoreDisparityResolved;

    // --- Requests ---

    FuturePtr<Kelvane::LeaguesSdk::TierAttributes> GetCurrentTier();
    FuturePtr<SeasonAttributes> GetSeason(const std::string &seasonId);
    // For the current season.
    FuturePtr<bool> SetUserData(const Dictionary &blob);
    // One at a time. Where it fails, the points still show in the team's total.
    bool CanUpdateScore() const { return CurrentSeason() && !updateScoreInProgress; }
    FuturePtr<LeagueGroup> UpdateScore(int32_t score, bool addToExisting = true, Action onSuccess = {});

    // For points that cannot be sent now: they go along with the next ones, or after a fetch. Gives the player's total.
    int32_t AddToStoredScore(int32_t points);

    // --- Rewards ---

    // Those of the previous season are unpaid, and it ended within the last two weeks.
    bool CanClaimRewards() const;
    // Pays them if so, or in any case with the bypass: those of this tier, or for a negative one of that season's.
    void CheckForRewards(int32_t tier = -1, bool bypass = false);
    const Norvex::RewardModels *GetTierRewards(int32_t tier) const;
    // After every check, also one that found nothing to pay.
    Signal<LeaguesServiceWrapper> OnRewardsClaimed;

    // What the rewards are attributed to.
    std::string rewardTierName = "league";
    std::optional<std::string> Id() const override { return rewardTierName; }
    std::optional<std::string> DisplayName() const override { return "leagues_season_gift"; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

private:
    // A player and a team.
    using Member = std::pair<std::string, std::string>;

    Member CurrentMember() const;
    bool HasSeasonsOf(const Member &member) const { return Member(kept.playerId, kept.teamId) == member; }
    // The kept ones are those of the player and team of now.
    bool HasSeasons() const { return IsActive() && HasSeasonsOf(CurrentMember()); }
    const SeasonAttributes *PastSeason(size_t index) const;
    // The player's in that season and team.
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
    // Of the last fetch. Only its answer counts.
    int32_t fetchNumber = 0;
    std::optional<TimeSpan> fetchedAt;
    Member fetchedFor;
};

}
