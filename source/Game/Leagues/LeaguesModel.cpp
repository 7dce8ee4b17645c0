/*
 * Connects the league on show with its stored state, the player's team and the leagues' service.
 * The standings live twice, as objects in leaguesTeams and as records in the stored state under
 * season and team, so leaving the team or dropping test teams has to clear both. Setup first drops
 * outdated records, and the listeners then keep the model in step with wins, club changes and
 * season updates. Made-up teams go through the same objects as real ones and are told apart by
 * their debug mark.
 */
#include "Game/Leagues/LeaguesModel.h"

#include "Game/Leagues/LeaguesSwitches.h"
#include "Game/Leagues/TeamLeaguesTracking.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "MatchGame/Levels/LevelEvents.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static constexpr std::string_view DATA = "data";
static constexpr std::string_view LEAGUES_SEASONS = "leaguesSeasons";

// The bit follows from the key's place in the array: "id" at index 0 gives 1, and "s" at index 5
// gives 1 << 5 = 32. Moving a key would change its flag.
int32_t LeaguesModel::GetTeamStorageFlag(std::string_view key) {
    const auto found = std::ranges::find(TEAM_STORAGE_STATES, key);
    return found == TEAM_STORAGE_STATES.end() ? -1 : 1 << (found - TEAM_STORAGE_STATES.begin());
}

Norvex::IEventModel *LeaguesModel::EventOf(const std::string &id) {
    const ServiceRef<IAchievementModelManager> achievements;
    return achievements ? dynamic_cast<Norvex::IEventModel *>(achievements->GetById(id)) : nullptr;
}

// --- Setup ---

void LeaguesModel::Initialize(std::string id, Entry config, StateData state) {
    BaseAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
}

void LeaguesModel::InitializeServices() {
    BaseAchievementModel::InitializeServices();
    // Records are dropped only once the service knows a season. Without that check, a start with
    // no current season would look like a change of season and cost the player the stored
    // standings.
    if (Wrapper()->CurrentSeason() && CurrentSeasonId() != SeasonId())
        ClearAllSeasonFromStorage("");
    CheckTestTeams();
}

void LeaguesModel::AddEventListeners() {
    BaseAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &LeaguesModel::OnLevelEnd);
    if (const ServiceRef<ClubsSdk::IClubsService> clubs; clubs) {
        clubs->OnClubLeft.Add(Delegate(this, &LeaguesModel::OnClubLeft));
        clubs->OnClubUpdated.Add(Delegate(this, &LeaguesModel::OnClubUpdated));
    }
    Wrapper()->OnSeasonUpdated.Add(Delegate(this, &LeaguesModel::OnSeasonsUpdated));
    Wrapper()->OnScoreDisparityResolved.Add(Delegate(this, &LeaguesModel::OnScoreDisparityResolved));
}

void LeaguesModel::RemoveEventListeners() {
    BaseAchievementModel::RemoveEventListeners();
    // Undoes the subscriptions that AddEventListeners made with the clubs and the wrapper. One
    // added there needs its counterpart here, or it would go on calling this model.
    if (const ServiceRef<ClubsSdk::IClubsService> clubs; clubs) {
        clubs->OnClubLeft.Remove(Delegate(this, &LeaguesModel::OnClubLeft));
        clubs->OnClubUpdated.Remove(Delegate(this, &LeaguesModel::OnClubUpdated));
    }
    Wrapper()->OnSeasonUpdated.Remove(Delegate(this, &LeaguesModel::OnSeasonsUpdated));
    Wrapper()->OnScoreDisparityResolved.Remove(Delegate(this, &LeaguesModel::OnScoreDisparityResolved));
}

bool LeaguesModel::IsActive() const { return BaseAchievementModel::IsActive() && Wrapper()->IsActive(); }

int64_t LeaguesModel::TimeLeft() const { return Wrapper()->timer; }

TeamLeaguesTracking *LeaguesModel::Tracking() const { return GetComponent<TeamLeaguesTracking>(); }

void LeaguesModel::HandleException(const std::exception_ptr &exception, std::string_view prefix) {
    using namespace Kelvane::CommonSdk;
    const bool isExpected =
        IsFailureOf<HttpServiceTimeoutException>(exception) || IsFailureOf<HttpServiceUnauthorizedException>(exception);
    Norvex::TypedLogger &logger = Services::GetLogger<LeaguesModel>();
    logger.Log(isExpected ? Norvex::LogLevel::Warn : Norvex::LogLevel::Error, "{0}{1}", prefix, MessageOf(exception));
}

// --- Stored state ---

Dictionary LeaguesModel::LeaguesSeasonsDataDict() const {
    const Dictionary data = GetStateData<Dictionary>(DATA, Dictionary());
    // Callers such as ClearSeasonFromStorage remove entries from the result and write nothing
    // back, so it has to share its contents with the stored state.
    return Norvex::UntypedDictionaryHelper::GetSubDictionary(data, LEAGUES_SEASONS, true);
}

LeaguesSeasonsData LeaguesModel::GetLeaguesSeasons() const {
    return LeaguesSeasonsData(GetStateData<Dictionary>(DATA, Dictionary()));
}

Dictionary LeaguesModel::RecordOf(const std::string &seasonId, const std::string &teamId, bool isMade) const {
    // The flag goes in twice, for the season's dictionary and for the team's within it, so that a
    // mere look-up makes neither.
    return Norvex::UntypedDictionaryHelper::GetSubSubDictionary(LeaguesSeasonsDataDict(), seasonId, teamId, isMade,
                                                                isMade);
}

void LeaguesModel::ShowExampleTeams(bool show) { LeaguesSwitches::Get().ENABLE_FTUE_TEAMS = show; }

// Resets only the stored state. The objects in leaguesTeams stay until someone clears them, as
// OnClubLeft does.
void LeaguesModel::ClearStates() {
    SetStateData(DATA, Dictionary());
    for (const std::string_view id : {"seasonId", "nextSeasonId", "prevSeasonId"})
        SetStateData(id, "");
    SetTier(0);
    SetPreviousTier(0);
    ForgetZones();
}

// -1 stands for "not known". OnUpdateScoreActionSuccess looks for it and then fetches the season
// again, so 0 would be wrong here: it would pass for a known size.
void LeaguesModel::ForgetZones() {
    SetStateData("promoteSize", -1);
    SetStateData("demoteSize", -1);
}

void LeaguesModel::ClearSeasonFromStorage(const std::string &seasonId) {
    if (!seasonId.empty())
        LeaguesSeasonsDataDict().Remove(seasonId);
}

void LeaguesModel::ClearAllSeasonFromStorage(std::string_view exceptSeasonId) {
    const Dictionary seasons = LeaguesSeasonsDataDict();
    // The ids are collected first, since removing entries while walking through the same
    // dictionary could break the loop.
    std::vector<std::string> dropped;
    for (const auto &[id, season] : seasons)
        if (id != exceptSeasonId)
            dropped.emplace_back(id);
    for (const std::string &id : dropped)
        seasons.Remove(id);
}

int32_t LeaguesModel::GetMyTeamScoreFromStorage() const {
    // Looks the record up without making one, so that asking for the score leaves the state as it
    // is.
    const Dictionary record = RecordOf(SeasonId(), CurrentTeamId(), false);
    return Norvex::UntypedDictionaryHelper::Get<int32_t>(record, "s", 0);
}

// --- The team ---

void LeaguesModel::OnClubLeft(const ClubsSdk::Club &) {
    // The perks take their tier from the service wrapper and not from the one stored here, so the
    // hearts needn't wait for SetTier.
    RefreshLives();
    SetTier(0);
    SetPreviousTier(0);
    ForgetZones();
    leaguesTeams.clear();
    ClearAllSeasonFromStorage("");
}

// Replenishes the hearts, and always notifies their listeners. By themselves, the hearts do so only if their number has
// changed, not for a new cap.
void LeaguesModel::RefreshLives() {
    const ServiceRef<User> user;
    const auto hearts = dynamic_cast<Hearts *>(user->GetComponent<Inventory>()->GetCurrency("Hearts"));
    if (!hearts)
        return;
    hearts->Replenish();
    hearts->NotifyListeners();
}

// --- Made-up teams ---

std::shared_ptr<LeaguesTeam> LeaguesModel::NewMadeUpTeam(const std::string &seasonId, const std::string &name,
                                                         int32_t score) {
    // The name is also the id, so names must differ within a season, or two teams would share one
    // record. "db" = 1 is the mark by which the clean-up methods find made-up teams in
    // leaguesTeams.
    const Dictionary data{{"id", name},
                          {"n", name},
                          {"ic", Format("Teams_Tex_Icon_0{0}", SharedRandom().NextInt(1, 8))},
                          {"s", int64_t(score)},
                          {"db", int64_t(1)}};
    return CreateLeaguesTeam(seasonId, name, data);
}

void LeaguesModel::GenerateFtueTeams(LeaguesTeams &teams) {
    // A season id of their own keeps the example teams' records apart from those of real seasons.
    static constexpr std::string_view seasonId = "ftue";
    static constexpr std::array<std::string_view, 6> names{"Whisk Takers",    "The Proving Drawer", "Knead for Speed",
                                                           "Butter Together", "Crumb Cadets",       "Rolling Thunder"};
    const LeaguesSwitches &switches = LeaguesSwitches::Get();
    if (!switches.ENABLE_FTUE_TEAMS)
        return;
    ClearTestTeamsFromLeaguesTeam();
    ClearSeasonFromStorage(std::string(seasonId));
    // The list of names caps the number of teams at six. With a base score of 100 and a spread of
    // 50, three teams get 100, 150 and 200, so the last one made ranks first.
    for (int32_t i = 0; i < std::min<int32_t>(switches.NUMBER_FTUE_TEAMS, names.size()); ++i)
        teams.push_back(NewMadeUpTeam(std::string(seasonId), std::string(names[i]),
                                      switches.BASE_SCORE_FTUE_PLAYERS + i * switches.SCORE_SPREAD_FTUE_TEAMS));
    SortByScore(teams);
    for (size_t i = 0; i < leaguesTeams.size(); ++i)
        leaguesTeams[i]->SetRank(ToText(i + 1));
}

void LeaguesModel::GenerateSimulatedTeams(LeaguesTeams &teams) {
    const LeaguesSwitches &switches = LeaguesSwitches::Get();
    if (!switches.ENABLE_TEST_TEAMS)
        return;
    // Test teams from an earlier call have to go before the free places are counted, or they would
    // take up room in the group and the new ones would be fewer.
    ClearTestTeamsFromLeaguesTeam();
    ClearTestTeamsFromStorage();
    std::erase_if(teams, [](const auto &team) { return team->Debug() == 1; });
    // Test teams only fill the places that real teams leave free. With groups of 30, 25 real teams
    // and 10 test teams asked for, min(10, 30 - 25) = 5 are made. In a group that is already full,
    // the count is 0 or less and the loop makes none.
    const int32_t count = std::min(switches.NUMBER_TEST_TEAMS, TeamPlayerSize() - int32_t(teams.size()));
    for (int32_t i = 0; i < count; ++i)
        teams.push_back(NewMadeUpTeam(SeasonId(), "DebugTeam" + ToText(i),
                                      switches.BASE_SCORE_TEST_PLAYERS + i * switches.SCORE_SPREAD_TEST_TEAMS));
    SortByScore(teams);
}

// Only leaguesTeams is searched for the mark. If no made-up team is there, the stored records
// aren't looked at either.
void LeaguesModel::CheckTestTeams() {
    if (std::ranges::none_of(leaguesTeams, [](const auto &team) { return team->Debug() == 1; }))
        return;
    ClearTestTeamsFromStorage();
    ClearTestTeamsFromLeaguesTeam();
}

void LeaguesModel::ClearTestTeamsFromStorage() {
    const Dictionary season =
        Norvex::UntypedDictionaryHelper::GetSubDictionary(LeaguesSeasonsDataDict(), SeasonId(), false);
    if (!season)
        return;
    std::vector<std::string> dropped;
    // Goes by the ids that GenerateSimulatedTeams gives, "DebugTeam0", "DebugTeam1" and so on. A
    // new naming scheme there needs the same change here, or old test teams would stay in the
    // records.
    for (const auto &[id, team] : season)
        if (std::string_view(id).find("DebugTeam") != std::string_view::npos)
            dropped.emplace_back(id);
    for (const std::string &id : dropped)
        season.Remove(id);
}

// Removes both kinds of made-up teams, those for the guide and those for testers, as NewMadeUpTeam
// marks them alike.
void LeaguesModel::ClearTestTeamsFromLeaguesTeam() {
    std::erase_if(leaguesTeams, [](const auto &team) { return team->Debug() == 1; });
}

void LeaguesModel::Describe(TypeDescription<LeaguesModel> type) { type.Base<BaseAchievementModel>(); }
DESCRIBED_TYPE(LeaguesModel, "Tarrowby.LeaguesModel")

}
