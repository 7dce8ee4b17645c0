#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/Achievements/ITimedAchievementModel.h"
#include "Game/Leagues/ILeaguesModel.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"
#include "Game/Leagues/LeaguesTeam.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"

#include <array>

namespace Kelvane::ClubsSdk {
struct Club;
}

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

class GetSeasonLeaguesAction;
class LeaguesBindable;
class LeaguesSeasonsData;
class TeamLeaguesTracking;
class UpdateScoreLeaguesAction;

// The league as the player sees it: the season on show and the one before, with the standings of the team's group.
//
// A season that has ended stays on show until the tab on the teams screen (LeaguesLeaderboardBindable) has shown its
// result and called StartNewSeason. The leagues' service may be in the next season by then. Without a past season, the
// model moves on by itself.
//
// The model also turns the first win of a level into points for the team: the fewer attempts, the more.
class LeaguesModel final : public BaseAchievementModel,
                           public ILeaguesModel,
                           public virtual ITimedAchievementModel,
                           public IProgressModel {
public:
    using SeasonAttributes = Kelvane::LeaguesSdk::SeasonAttributes;
    using SeasonTeams = std::vector<Kelvane::LeaguesSdk::SeasonTeam>;

    // What a record holds of a team: its id, rank, icon, name, reward icon, score, and whether it is made up.
    static constexpr std::array<std::string_view, 7> TEAM_STORAGE_STATES{"id", "r", "ic", "n", "rwd_ic", "s", "db"};
    // Returns a bit for each key of TEAM_STORAGE_STATES, and -1 for any other.
    static int32_t GetTeamStorageFlag(std::string_view key);

    // The values that testers change through number inputs.
    struct DebugWidgetInputNumberType {
        static constexpr std::string_view BASE_SCORE = "baseScore";
        static constexpr std::string_view SCORE_SPREAD = "scoreSpread";
        static constexpr std::string_view NUM_TEST_PLAYERS = "numTestPlayers";
        static constexpr std::string_view FAKE_TIER = "fakeTier";
    };

    // Returns the achievement with this id if it is also an event, as the leagues are; otherwise null.
    static Norvex::IEventModel *EventOf(const std::string &id);

    void Initialize(std::string id, Entry config, StateData state) override;

    // --- Achievement and event interface ---

    std::string Id() const override { return BaseAchievementModel::Id(); }
    // Whether the leagues are on and the player is in a team.
    bool IsActive() const override;
    bool CanShowComponents() const override { return ConfigIsActive(); }
    bool ConfigIsActive() const { return IsBaseActive(); }
    Norvex::IRewardSource *RewardSource() override { return BaseAchievementModel::RewardSource(); }
    int64_t TimeLeft() const override;

    // --- Settings ---

    int32_t DebugSetting() const { return ConfigData<int32_t>("debug", 0); }
    // From this level on the leagues are open.
    int32_t MinLevel() const { return ConfigData<int32_t>("minLevel", 50); }
    // The configuration of the tiers' looks, by the tiers' numbers.
    Dictionary LeaguesTiersConfigData() const { return ConfigData<Dictionary>("leaguesTiers", Dictionary()); }

    // --- What is stored ---

    std::string SeasonId() const { return GetStateData<std::string>("seasonId", ""); }
    std::string NextSeasonId() const { return GetStateData<std::string>("nextSeasonId", ""); }
    void SetNextSeasonId(const std::string &id) { SetStateData("nextSeasonId", id); }
    std::string PrevSeasonId() const { return GetStateData<std::string>("prevSeasonId", ""); }
    int32_t LeaguesTier() const { return GetStateData<int32_t>("tier", 0); }
    int32_t PreviousTier() const { return GetStateData<int32_t>("prevTier", 0); }
    // How many teams of a group are promoted and demoted; -1 before that is known.
    int32_t PromoteSize() const { return GetStateData<int32_t>("promoteSize", -1); }
    int32_t DemoteSize() const { return GetStateData<int32_t>("demoteSize", -1); }

    // The records of teams, under the ids of seasons and teams.
    LeaguesSeasonsData GetLeaguesSeasons() const;
    Dictionary LeaguesSeasonsDataDict() const;
    // A team's record. If there is none, isMade decides whether to make one or return null.
    Dictionary RecordOf(const std::string &seasonId, const std::string &teamId, bool isMade) const;

    void ClearStates() override;
    void ShowExampleTeams(bool show) override;
    void ClearSeasonFromStorage(const std::string &seasonId);
    void ClearPrevSeasonFromStorage() { ClearSeasonFromStorage(PrevSeasonId()); }
    void ClearAllSeasonFromStorage(std::string_view exceptSeasonId);

    // --- Seasons ---

    // The seasons' ids as the service knows them; empty for none.
    std::string CurrentSeasonId() const;
    std::string PreviousSeasonId() const;
    std::string CurrentTeamId() const;
    std::string CurrentSeasonGroupId() const;
    // The number of teams (not players) in a full group.
    int32_t TeamPlayerSize() const;

    bool CheckForNewSeason() override;
    bool CanEnter() const override;
    bool HasPreviousSeason() const;
    bool HasExpectedSeasonInRemote() const;
    bool HasSeasonStateData() const;

    // Fills the model with the past season's tier and teams. If there is no past season, only calls onComplete.
    void SyncPreviousSeason(Action onComplete);
    void StartNewSeason();

    // --- Standings ---

    // The teams of the season on show.
    LeaguesTeams leaguesTeams;
    // Null while the player's team is not in leaguesTeams.
    std::shared_ptr<LeaguesTeam> GetMyLeaguesTeam() const;
    int32_t GetMyTeamScoreFromStorage() const;

    // Takes over the teams from the service, and fetches their missing names and icons. Without onComplete, the
    // callback of an earlier call stays set.
    void SyncRemoteToLocalData(Action onComplete);
    void SyncRemoteToLocalData(const SeasonTeams *seasonTeams, Action onComplete);
    // Fetches the missing names and icons of teams that already have records.
    void FetchMissingIdentities() { FetchIdentities(); }
    std::shared_ptr<LeaguesTeam> CreateLeaguesTeam(const std::string &seasonId, const std::string &id,
                                                   const Dictionary &teamData);
    // Negative if t1 ranks before t2.
    static int32_t TeamScoreComparator(const LeaguesTeam &t1, const LeaguesTeam &t2) { return t2.Score() - t1.Score(); }
    static void SortByScore(LeaguesTeams &teams);

    // --- Points ---

    bool MilestoneReached() const { return false; }
    bool WillLoseProgressOnLoss() const { return true; }
    // Only a win on the newest level of the map counts.
    bool CanMakeProgressOnLevelWin() const override;
    bool HasProgressed() const override { return LastLocalPlayerProgress < LocalPlayerProgress; }
    int32_t CurrentProgress() const { return LocalPlayerProgress - LastLocalPlayerProgress; }
    // How many points the player has earned since the game was started, and how many of them have been shown.
    int32_t LocalPlayerProgress = 0;
    int32_t LastLocalPlayerProgress = 0;
    void RefreshLastProgress() { RefreshLastLocalPlayerProgress(); }
    void RefreshLastLocalPlayerProgress() { LastLocalPlayerProgress = LocalPlayerProgress; }

    // Adds points if the player has won his newest level. Losing or leaving a level costs none.
    void OnLevelEnd(MatchGame::LevelPreWinEvent &event);
    // 1 at the first try.
    int32_t CurrentAttempt() const;
    int32_t GetScoreForCurrentLevel() const;
    std::vector<int32_t> GetConfigScoreByAttempts() const;
    // The points of the player's team in this season and in the previous one.
    int32_t CurrentSeasonProgress() const;
    int32_t PreviousSeasonProgress() const;

    // --- Rewards of the past season ---

    bool CanClaimRewards() const;
    void CheckForRewards();
    // Sets the id under which the season's rewards are paid, such as "LEAGUE_TART2" for the tier Tart 2. A negative
    // `tier` means the past season's tier.
    void SetRewardSource(int32_t tier);
    // Null if the tier has no rewards.
    const Norvex::RewardModels *GetTierRewards(int32_t tier) const;
    // Shows the rewards that wait for the player. Returns false, and doesn't call back, if there are none.
    bool ShowUnifiedRewards(Action onComplete);
    void AddListenerRewardsClaim(const Action &callback);
    void RemoveListenerRewardsClaim(const Action &callback);

    // --- The screens ---

    void SetLeaguesBindable(LeaguesBindable *tab);
    Tarrowby::LeaguesBindable *LeaguesBindable() const { return leaguesBindable.Get(); }

    // Raised when the last popup at the end of a season, or the one about the benefits, has closed.
    Signal<LeaguesModel> EndCyclePopupClosed;
    Signal<LeaguesModel> BenefitsInfoPopupClosed;
    void RaiseEndCyclePopupClosed() { EndCyclePopupClosed.Raise(); }
    void RaiseBenefitsInfoPopupClosed() { BenefitsInfoPopupClosed.Raise(); }

    // Updates the player's hearts after a change of tier, whose perks they depend on.
    void RefreshLives();
    void OnClubLeft(const Kelvane::ClubsSdk::Club &club);
    // Logs the exception, as a mere warning if it comes from a missing connection or sign-in.
    static void HandleException(const std::exception_ptr &exception, std::string_view prefix);

    // --- Made-up teams: for the guide, and for testers (LeaguesSwitches) ---

    void GenerateFtueTeams(LeaguesTeams &teams);
    void GenerateSimulatedTeams(LeaguesTeams &teams);
    void CheckTestTeams();
    void ClearTestTeamsFromStorage();
    void ClearTestTeamsFromLeaguesTeam();
    void SyncLeaguesServiceSeasonIds();
    void SyncLeaguesServiceSeasonTiers();
    // Always false. If true, a LeaguesTeam would neither load nor store its data.
    bool SimNoModel() const { return false; }

    static void Describe(TypeDescription<LeaguesModel> type);

protected:
    void InitializeServices() override;
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    // Names and icons that a sync still waits for.
    struct Fetches {
        std::map<std::string, std::shared_ptr<LeaguesTeam>> leaguesTeamsDict;
        size_t left = 0;
    };

    static Norvex::ServiceRef<LeaguesServiceWrapper> Wrapper() { return {}; }
    TeamLeaguesTracking *Tracking() const;
    void SetTier(int32_t tier) { SetStateData("tier", tier); }
    void SetPreviousTier(int32_t tier) { SetStateData("prevTier", tier); }
    void SetSeasonId(const std::string &id) { SetStateData("seasonId", id); }
    void SetPrevSeasonId(const std::string &id) { SetStateData("prevSeasonId", id); }
    void ApplySeason(const SeasonAttributes &season);
    void ApplyZones();
    void ForgetZones();

    void OnSeasonsUpdated();
    void OnScoreDisparityResolved();
    void OnClubUpdated(const Kelvane::ClubsSdk::Club &) { RefreshLives(); }
    bool IsNewSeason() const;
    // Whether the player has yet to be told how the past season went.
    bool PastSeasonWaits() const { return IsNewSeason() && HasPreviousSeason(); }

    std::shared_ptr<Fetches> FetchIdentities();
    void FetchClub(const std::shared_ptr<Fetches> &fetches, const std::string &teamId);
    void CountDown(const std::shared_ptr<Fetches> &fetches);
    void CompleteSync();
    std::shared_ptr<LeaguesTeam> NewMadeUpTeam(const std::string &seasonId, const std::string &name, int32_t score);
    void FakeNewSeason();

    void OnWin(const MatchGame::LevelPreWinEvent &event);
    void SendScore(int32_t points);
    void OnUpdateScoreActionSuccess();
    void OnUpdateScoreActionFail(const std::exception_ptr &exception);
    void OnScoreSent(const Kelvane::LeaguesSdk::LeagueGroup &group);
    void OnGetSeasonActionSuccess();
    void OnGetSeasonActionFail(const std::exception_ptr &exception);
    void OnShowUnifiedRewardsComplete();

    std::optional<SeasonAttributes> seasonAttributes;
    // The fetches of the newest sync.
    std::shared_ptr<Fetches> fetches;
    Action onSyncRemoteToLocalDataComplete;
    Action onUnifiedRewardsShown;

    Ref<Tarrowby::LeaguesBindable> leaguesBindable;
    Ref<UpdateScoreLeaguesAction> updateScoreLeaguesAction;
    Ref<GetSeasonLeaguesAction> getSeasonLeaguesAction;
    Norvex::BusHandlers rewardHandlers;
};

}
