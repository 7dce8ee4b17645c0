/*
 * Keeps the model's season id, tiers and teams in step with the seasons that the service wrapper
 * holds. An update of the seasons is held back while a past season has to be shown first;
 * otherwise it is synced, and may then start the new season. A sync rebuilds the list of teams
 * from a league group, sorts it, asks the clubs service for missing names and icons, and runs a
 * stored callback when it is done. The syncs share that callback and the field for the newest
 * round of requests, so a later sync takes over from an earlier one.
 */
#include "Game/Leagues/LeaguesModel.h"

#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"
#include "Game/Leagues/Tab/LeaguesLeaderboardBindable.h"
#include "Game/Leagues/TeamLeaguesTracking.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Services/AsyncService.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

// The part of LeaguesModel that deals with seasons and their standings.
namespace Tarrowby {

using Kelvane::LeaguesSdk::SeasonAttributes;
using Kelvane::LeaguesSdk::SeasonTeam;
using Norvex::ServiceRef;

static std::string SeasonIdOf(const SeasonAttributes *season) { return season ? season->SeasonId : ""; }

// Keeps a missing season or group apart from tier 0, which is a valid tier. Callers pick 0 or -1
// as the fallback, depending on whether they must notice the gap.
static std::optional<int32_t> TierOfGroup(const SeasonAttributes *season) {
    return season && season->LeagueGroup ? std::optional(season->LeagueGroup->Tier) : std::nullopt;
}

// --- The service's seasons ---

std::string LeaguesModel::CurrentSeasonId() const { return SeasonIdOf(Wrapper()->CurrentSeason()); }
// Between two seasons this equals CurrentSeasonId, because the wrapper's CurrentSeason falls back
// to the previous one.
std::string LeaguesModel::PreviousSeasonId() const { return SeasonIdOf(Wrapper()->PreviousSeason()); }
std::string LeaguesModel::CurrentTeamId() const { return Wrapper()->TeamId(); }
std::string LeaguesModel::CurrentSeasonGroupId() const { return Wrapper()->CurrentGroupId(); }

// Gives 20 until ApplySeason has stored a season that has a group config.
int32_t LeaguesModel::TeamPlayerSize() const {
    constexpr int32_t usualSize = 20;
    return seasonAttributes && seasonAttributes->LeagueGroupConfig ? seasonAttributes->LeagueGroupConfig->Size
                                                                   : usualSize;
}

// A past season without a group has no teams to show, so it doesn't count. ENABLE_FAKE_TIER makes
// this true even without a past season, so callers still have to check the pointer.
bool LeaguesModel::HasPreviousSeason() const {
    const SeasonAttributes *past = Wrapper()->PreviousSeason();
    return LeaguesSwitches::Get().ENABLE_FAKE_TIER || (past && past->LeagueGroup);
}

// With no season running, the newest past season must be the one the model is on. Otherwise a sync
// would put its teams under another season's id.
bool LeaguesModel::HasExpectedSeasonInRemote() const {
    return Wrapper()->CurrentActiveSeason() ||
           (Wrapper()->PreviousSeason() && Wrapper()->PreviousSeason()->SeasonId == SeasonId());
}

bool LeaguesModel::HasSeasonStateData() const { return !LeaguesSeasonsDataDict().IsEmpty(); }

// --- A new season ---

bool LeaguesModel::IsNewSeason() const {
    // A different id alone is not enough. If the model is on season A and season B has already
    // ended, CurrentSeasonId gives B, yet there is no running season to start.
    return SeasonId() != CurrentSeasonId() && Wrapper()->CurrentActiveSeason() != nullptr;
}

// Not a pure check: with ENABLE_FAKE_NEW_SEASON it changes the model's tiers or ids first, and
// then returns true whatever the ids are.
bool LeaguesModel::CheckForNewSeason() {
    const bool isFake = LeaguesSwitches::Get().ENABLE_FAKE_NEW_SEASON;
    if (isFake)
        FakeNewSeason();
    return isFake || IsNewSeason();
}

bool LeaguesModel::CanEnter() const {
    return ServiceRef<ILevelProgressionManager>()->Type() == WorldType::RAINBOW_RUN ||
           ServiceRef<User>()->UnlockedLevel() >= MinLevel();
}

void LeaguesModel::FakeNewSeason() {
    const LeaguesSwitches &switches = LeaguesSwitches::Get();
    if (switches.ENABLE_FAKE_TIER) {
        SetTier(switches.FAKE_TIER_AMT);
        SetPreviousTier(switches.FAKE_TIER_AMT);
        // A higher number is a higher tier, so a demotion needs a previous tier above the present
        // one. From tier 3, a fake demotion gives a previous tier of 4 and a fake promotion one of
        // 2, kept within 0 and MAX_TIER - 1. With both switches on, the promotion is applied last
        // and wins.
        if (switches.ENABLE_FAKE_DEMOTE)
            SetPreviousTier(std::min(LeaguesTier() + 1, switches.MAX_TIER - 1));
        if (switches.ENABLE_FAKE_PROMOTE)
            SetPreviousTier(std::max(LeaguesTier() - 1, 0));
    }
    if (SeasonId() != CurrentSeasonId())
        return;
    const LeaguesServiceWrapper &league = *Wrapper();
    const bool isRunning = league.CurrentActiveSeason() != nullptr;
    const SeasonAttributes *shown = isRunning ? league.PrevPrevSeason() : league.PreviousSeason();
    const SeasonAttributes *before = isRunning ? league.PrevPrevPrevSeason() : league.PrevPrevSeason();
    if (shown)
        SetSeasonId(shown->SeasonId);
    if (before)
        SetPrevSeasonId(before->SeasonId);
}

// Moves on to the new season at once, unless the past one has to be shown before.
void LeaguesModel::OnSeasonsUpdated() {
    if (CheckForNewSeason() && HasPreviousSeason())
        return;
    if (!HasExpectedSeasonInRemote())
        return;
    // Has to be read before the sync, whose setters write season state of their own.
    const bool isFirst = !HasSeasonStateData();
    SyncRemoteToLocalData(Action());
    if (isFirst || IsNewSeason())
        StartNewSeason();
}

// While a past season waits to be shown, a sync would replace its standings with the current ones.
void LeaguesModel::OnScoreDisparityResolved() {
    if (!PastSeasonWaits())
        SyncRemoteToLocalData(Action());
}

// Without a group config, the sizes stored earlier stay in place.
void LeaguesModel::ApplyZones() {
    if (!seasonAttributes || !seasonAttributes->LeagueGroupConfig)
        return;
    SetStateData("promoteSize", seasonAttributes->LeagueGroupConfig->PromotionZoneSize);
    SetStateData("demoteSize", seasonAttributes->LeagueGroupConfig->DemotionZoneSize);
}

// Keeps a copy, as the wrapper's seasons are replaced with the next answer. ApplyZones reads that
// copy, so it comes second.
void LeaguesModel::ApplySeason(const SeasonAttributes &season) {
    seasonAttributes = season;
    ApplyZones();
}

// Puts the model back on the past season, so that its final standings can be shown. With no such
// season, onComplete runs at once and the model is left alone.
void LeaguesModel::SyncPreviousSeason(Action onComplete) {
    if (!HasPreviousSeason())
        return onComplete();
    // Must come before SetSeasonId below, which would change the id to clear.
    ClearSeasonFromStorage(SeasonId());
    leaguesTeams.clear();

    // Takes the tier from the past season before the sync, which may call onComplete at once: the screen needs the tier
    // then.
    std::optional<SeasonAttributes> past;
    // Copied because the sync at the end gets a pointer into this season. The copy stays empty if
    // only ENABLE_FAKE_TIER made HasPreviousSeason true.
    if (const SeasonAttributes *previous = Wrapper()->PreviousSeason())
        past = *previous;
    if (past) {
        ApplySeason(*past);
        if (past->LeagueGroup) {
            // Both tiers get the same value, so there is no rise or fall between them until
            // StartNewSeason sets them separately.
            SetTier(past->LeagueGroup->Tier);
            SetPreviousTier(past->LeagueGroup->Tier);
            if (!past->LeagueGroup->SeasonId.empty())
                SetSeasonId(past->LeagueGroup->SeasonId);
        }
    }
    const LeaguesSwitches &switches = LeaguesSwitches::Get();
    if (switches.ENABLE_FAKE_NEW_SEASON && switches.ENABLE_FAKE_TIER) {
        SetTier(switches.FAKE_TIER_AMT);
        SetPreviousTier(switches.FAKE_TIER_AMT);
        if (switches.ENABLE_FAKE_PROMOTE)
            SetPreviousTier(std::max(PreviousTier() - 1, 0));
        if (switches.ENABLE_FAKE_DEMOTE && PreviousTier() < switches.MAX_TIER - 1)
            SetPreviousTier(PreviousTier() + 1);
    }
    Console::Log("SyncPreviousSeason - LeaguesTier:" + ToText(LeaguesTier()));
    // A null list, for a past season without a group, completes the sync at once and leaves the
    // standings empty.
    SyncRemoteToLocalData(past && past->LeagueGroup ? &past->LeagueGroup->Teams : nullptr, std::move(onComplete));
}

void LeaguesModel::StartNewSeason() {
    TeamLeaguesTracking *tracking = Tracking();
    // Comes before the setters below, while the model still has the ended season's id and tiers.
    if (tracking && !PreviousSeasonId().empty())
        tracking->TrackEndSeasonProgress(*this);
    SetPrevSeasonId(PreviousSeasonId());
    // Stays optional because the tracking below must tell a missing tier from tier 0.
    const std::optional<int32_t> pastTier = TierOfGroup(Wrapper()->PreviousSeason());
    SetPreviousTier(pastTier.value_or(0));
    SetTier(TierOfGroup(Wrapper()->CurrentSeason()).value_or(0));

    LeaguesSwitches &switches = LeaguesSwitches::Get();
    if (switches.ENABLE_FAKE_TIER) {
        // Here the previous tier stays and the current one moves. With MAX_TIER 5 and
        // FAKE_TIER_AMT 9, forced is 4; a fake demotion then gives tier 3, while a fake promotion
        // stays at 4.
        const int32_t forced = std::clamp(switches.FAKE_TIER_AMT, 0, switches.MAX_TIER - 1);
        SetPreviousTier(forced);
        SetTier(forced);
        if (switches.ENABLE_FAKE_DEMOTE)
            SetTier(std::max(forced - 1, 0));
        if (switches.ENABLE_FAKE_PROMOTE)
            SetTier(std::min(forced + 1, switches.MAX_TIER - 1));
    }
    SetSeasonId(CurrentSeasonId());
    // Switched off after one use; otherwise CheckForNewSeason would report a new season again at
    // the next update.
    switches.ENABLE_FAKE_NEW_SEASON = false;
    ServiceRef<ClubsServiceWrapper>()->UpdateNotificationPip();

    // Skipped if the past season had no tier, as there is nothing to compare with. The motion is
    // only a direction: going from tier 3 to 5 gives 1, not 2.
    if (tracking && pastTier.value_or(-1) >= 0)
        tracking->TrackMotionProgress(*this, std::clamp(LeaguesTier() - PreviousTier(), -1, 1));
    if (tracking)
        tracking->TrackStart(*this);
    ServiceRef<User>()->ApplyChanges();
}

// An empty id means that the wrapper has no such season at the moment, so the stored one is kept.
void LeaguesModel::SyncLeaguesServiceSeasonIds() {
    if (const std::string current = CurrentSeasonId(); !current.empty())
        SetSeasonId(current);
    if (const std::string previous = PreviousSeasonId(); !previous.empty())
        SetPrevSeasonId(previous);
}

// The fallback of -1 marks an unknown tier, which must not overwrite the stored one. Tier 0 passes
// the test.
void LeaguesModel::SyncLeaguesServiceSeasonTiers() {
    if (const int32_t tier = TierOfGroup(Wrapper()->CurrentSeason()).value_or(-1); tier >= 0)
        SetTier(tier);
    if (const int32_t tier = TierOfGroup(Wrapper()->PreviousSeason()).value_or(-1); tier >= 0)
        SetPreviousTier(tier);
}

// --- Standings ---

std::shared_ptr<LeaguesTeam> LeaguesModel::GetMyLeaguesTeam() const {
    // Gives null if the player's present team is not in the list, for instance before the first
    // sync has filled it.
    const auto found = std::ranges::find(leaguesTeams, CurrentTeamId(),
                                         [](const std::shared_ptr<LeaguesTeam> &team) { return team->ID(); });
    return found == leaguesTeams.end() ? nullptr : *found;
}

// The sort is stable, so teams that compare as equal keep the order they had in the list.
void LeaguesModel::SortByScore(LeaguesTeams &teams) {
    std::ranges::stable_sort(teams, [](const auto &t1, const auto &t2) { return TeamScoreComparator(*t1, *t2) < 0; });
}

// Builds a team from a dictionary. A key that is absent leaves the team's value alone, while one
// of the wrong type sets it to an empty text or 0.
std::shared_ptr<LeaguesTeam> LeaguesModel::CreateLeaguesTeam(const std::string &seasonId, const std::string &id,
                                                             const Dictionary &teamData) {
    const auto team = std::make_shared<LeaguesTeam>(*this, seasonId, id);
    const auto setText = [&](std::string_view key, auto set) {
        if (const Value *value = teamData.Find(key))
            (*team.*set)(value->IsText() ? std::string(value->AsText()) : "");
    };
    const auto setNumber = [&](std::string_view key, auto set) {
        if (const Value *value = teamData.Find(key))
            (*team.*set)(value->Is<int64_t>() ? int32_t(value->Get<int64_t>()) : 0);
    };
    // An "id" in the dictionary takes precedence over the parameter, which is applied only when
    // that key is absent.
    if (!teamData.Has("id") && team->ID() != id)
        team->SetID(id);
    setText("id", &LeaguesTeam::SetID);
    setText("r", &LeaguesTeam::SetRank);
    setText("ic", &LeaguesTeam::SetIcon);
    setText("n", &LeaguesTeam::SetName);
    setText("rwd_ic", &LeaguesTeam::SetRewardIcon);
    setNumber("s", &LeaguesTeam::SetScore);
    setNumber("db", &LeaguesTeam::SetDebug);
    return team;
}

// Syncs with the running season, or else the previous one. An empty onComplete doesn't drop a
// callback that an earlier sync has stored; this sync will run it.
void LeaguesModel::SyncRemoteToLocalData(Action onComplete) {
    if (onComplete)
        onSyncRemoteToLocalDataComplete = std::move(onComplete);
    std::optional<SeasonTeams> teams;
    if (const SeasonAttributes *season = Wrapper()->CurrentSeason()) {
        ApplySeason(*season);
        SetTier(Wrapper()->CurrentTier());
        if (season->LeagueGroup)
            teams = season->LeagueGroup->Teams;
    }
    leaguesTeams.clear();
    SyncRemoteToLocalData(teams ? &*teams : nullptr, Action());
}

void LeaguesModel::SyncRemoteToLocalData(const SeasonTeams *seasonTeams, Action onComplete) {
    // Noted now, because the move below takes the callback out of onComplete.
    const bool isAwaited = bool(onComplete);
    if (onComplete)
        onSyncRemoteToLocalDataComplete = std::move(onComplete);
    // Cuts off the previous round of requests: its late answers no longer match this field and so
    // can't complete this sync.
    fetches = nullptr;
    if (!seasonTeams)
        return CompleteSync();

    for (const std::shared_ptr<LeaguesTeam> &team : leaguesTeams)
        team->MarkForDelete = true;
    for (const SeasonTeam &team : *seasonTeams)
        leaguesTeams.push_back(
            CreateLeaguesTeam(team.SeasonId, team.TeamId, {{"id", team.TeamId}, {"s", int64_t(team.TotalScore)}}));
    std::erase_if(leaguesTeams, [](const auto &team) { return team->MarkForDelete; });
    SortByScore(leaguesTeams);
    const std::shared_ptr<Fetches> current = FetchIdentities();

    // A callback passed to this call waits at most one second for names and icons; those that come
    // later still reach the rows through ShowIdentity. The callback may be gone already if all
    // answers came during FetchIdentities, and then no delay is needed.
    constexpr float longestWait = 1;
    if (isAwaited && onSyncRemoteToLocalDataComplete)
        Norvex::Services::Async()->AfterDelay(longestWait, Action(this, [this, current] {
                                                  if (fetches == current)
                                                      CompleteSync();
                                              }));
}

std::shared_ptr<LeaguesModel::Fetches> LeaguesModel::FetchIdentities() {
    const auto current = std::make_shared<Fetches>();
    fetches = current;
    // Begins at 1, so that the count cannot reach 0 before all teams have been asked for.
    current->left = 1;
    for (const std::shared_ptr<LeaguesTeam> &team : LeaguesTeams(leaguesTeams)) {
        if (!team->Name().empty() && !team->Icon().empty())
            continue;
        // With three teams to ask for, the count goes from 1 to 4. The CountDown at the end of
        // this method takes off the extra one, and the three answers bring it to 0.
        ++current->left;
        current->leaguesTeamsDict.emplace(team->ID(), team);
    }
    for (const auto &[id, team] : std::map(current->leaguesTeamsDict))
        FetchClub(current, id);
    CountDown(current);
    return current;
}

// The handlers hold their own round, so a late answer fills in that round's teams and can't
// disturb the count of a newer one.
void LeaguesModel::FetchClub(const std::shared_ptr<Fetches> &current, const std::string &teamId) {
    const auto onClub = [this, current, teamId](const ClubsSdk::Club &club) {
        if (const auto team = current->leaguesTeamsDict.find(teamId); team != current->leaguesTeamsDict.end()) {
            team->second->SetIcon(club.Image);
            team->second->SetName(club.Name);
            // Updates the team's row if the rows are shown already.
            if (const auto standings = leaguesBindable ? leaguesBindable->LeaguesLeaderboardBindable() : nullptr)
                standings->ShowIdentity(*team->second);
        }
        CountDown(current);
    };
    // A failure counts down too, or a single missing club would keep the round from ending.
    ServiceRef<ClubsServiceWrapper>()
        ->GetClub(teamId)
        ->Then(Delegate<void(const ClubsSdk::Club &)>(this, onClub))
        ->Catch({this, [this, current](const std::exception_ptr &) { CountDown(current); }});
}

void LeaguesModel::CountDown(const std::shared_ptr<Fetches> &current) {
    if (--current->left > 0)
        return;
    // Lets go of the teams, even if something still holds the round. Only the newest round may
    // complete the sync.
    current->leaguesTeamsDict.clear();
    if (fetches == current)
        CompleteSync();
}

// Empties the field before the call, so the callback can start another sync and store its own
// successor without having it wiped afterwards.
void LeaguesModel::CompleteSync() { std::exchange(onSyncRemoteToLocalDataComplete, Action())(); }

}
