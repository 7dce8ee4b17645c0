/*
 * Runs weekly seasons in which teams of a tier compete in groups. Enter gives a team one seat per
 * season, in a group with room or in a new one filled up with made-up teams, and adds a score row
 * for each member. No step closes a season: TierOf works out a rise or fall from the last season
 * played when it is next asked. Points of made-up teams are computed from the clock whenever
 * GroupOf reads a group, and are never stored.
 */
#include "StandIns/Backend/Rankings/LeagueTables.h"

#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Clubs/Clubs.h"

#include "Foundation/Conversion.h"

#include <algorithm>

namespace StandIns {

static constexpr int64_t SEASON_MILLISECONDS = 7 * 86'400'000;
// Unix time begins on a Thursday, so four days later is the first Monday. Seasons therefore change
// on Mondays at 00:00 UTC.
static constexpr int64_t FIRST_MONDAY = 4 * 86'400'000;

LeagueTables::LeagueTables(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS leagueSeats(season INTEGER, team TEXT, tier INTEGER, groupId TEXT, "
                    "UNIQUE(team, season));"
                    "CREATE TABLE IF NOT EXISTS leagueScores(season INTEGER, team TEXT, player TEXT, score INTEGER, "
                    "UNIQUE(season, team, player))");
}

int64_t LeagueTables::CurrentSeason() { return (frame.Now().UnixMilliseconds() - FIRST_MONDAY) / SEASON_MILLISECONDS; }

int64_t LeagueTables::StartOf(int64_t season) { return FIRST_MONDAY + season * SEASON_MILLISECONDS; }

// Returns 1 to rise, -1 to fall and 0 to stay; the total must be among the totals. Equal totals
// share a rank because duplicates are dropped. Were ZoneSize 2, totals of 50, 40, 40, 30, 20 and
// 10 would let 50 and both 40s rise, 30 stay, and 20 and 10 fall.
int32_t LeagueTables::Motion(int32_t total, std::vector<int32_t> totals) {
    if (total == 0)
        return -1;
    std::ranges::sort(totals, std::greater());
    totals.erase(std::ranges::unique(totals).begin(), totals.end());
    const int64_t rank = std::ranges::find(totals, total) - totals.begin() + 1;
    // Tested before the fall, so where few different totals make the zones overlap, the team
    // rises.
    if (rank <= ZoneSize)
        return 1;
    return rank > std::ssize(totals) - ZoneSize ? -1 : 0;
}

int32_t LeagueTables::TierOf(const std::string &team) {
    // Weeks without a seat are skipped, so a pause costs no tiers: only the last season played
    // moves the team.
    const Value last =
        database.Cell("SELECT MAX(season) FROM leagueSeats WHERE team = ? AND season <= ?", {team, CurrentSeason()});
    if (last.IsNull())
        return 0;
    const Group group = GroupOf(Convert<int64_t>(last), team).value();
    // While the season runs, the tier is the one the team was seated in; its motion counts only
    // once the season is over.
    if (Convert<int64_t>(last) == CurrentSeason())
        return group.tier;
    std::vector<int32_t> totals;
    for (const Standing &standing : group.standings)
        totals.push_back(standing.total);
    const int32_t own = std::ranges::find(group.standings, team, &Standing::team)->total;
    return std::clamp(group.tier + Motion(own, totals), 0, TierCount - 1);
}

bool LeagueTables::HasGroup(const std::string &team) {
    return !database.Cell("SELECT tier FROM leagueSeats WHERE team = ? AND season = ?", {team, CurrentSeason()})
                .IsNull();
}

// True for an empty list, so both callers check for members first.
bool LeagueTables::AreMadeUp(const std::vector<std::string> &players) {
    const std::vector<People::Person> &madeUp = frame.Get<People>().Players();
    return std::ranges::all_of(players, [&](const std::string &player) {
        return std::ranges::find(madeUp, player, &People::Person::id) != madeUp.end();
    });
}

void LeagueTables::Enter(const std::string &team) {
    // A team that already has a seat keeps it; only players who joined since then are added.
    if (HasGroup(team))
        return EnrolMembers(team);
    const int32_t tier = TierOf(team);
    const Value withRoom = database.Cell(
        "SELECT groupId FROM leagueSeats WHERE season = ? AND tier = ? GROUP BY groupId HAVING COUNT(*) < ?",
        {CurrentSeason(), tier, GroupSize});
    if (withRoom.IsNull())
        FoundGroup(team, tier);
    else
        Seat(team, tier, Convert<std::string>(withRoom));
}

void LeagueTables::FoundGroup(const std::string &team, int32_t tier) {
    const std::string group = frame.NewId();
    // The founder is seated before the search, so that HasGroup keeps it from being picked as its
    // own rival.
    Seat(team, tier, group);
    std::vector<std::string> rivals = IdleMadeUpTeams(tier);
    rivals.resize(std::min<size_t>(rivals.size(), GroupSize - 1));
    // Rivals play in the founder's tier, even if their own is another.
    for (const std::string &rival : rivals)
        Seat(rival, tier, group);
}

// Returns made-up teams without a group, those of the nearest tiers first. Among equally near ones, the order changes
// with the season.
std::vector<std::string> LeagueTables::IdleMadeUpTeams(int32_t nearTier) {
    const People &people = frame.Get<People>();
    std::multimap<int32_t, std::string> byDistance;
    for (size_t index = 0; index < people.Teams().size(); ++index) {
        // Starts the round at another team each season. Were GroupSize 10 with 25 teams, season 3
        // would start at index 5. The multimap keeps this order among teams of equal distance.
        const std::string &team = people.Teams()[(index + CurrentSeason() * GroupSize) % people.Teams().size()].id;
        const std::vector<std::string> members = frame.Get<Clubs>().MembersOf(team);
        if (!HasGroup(team) && !members.empty() && AreMadeUp(members))
            byDistance.emplace(std::abs(TierOf(team) - nearTier), team);
    }
    std::vector<std::string> teams;
    for (const auto &[distance, team] : byDistance)
        teams.push_back(team);
    return teams;
}

void LeagueTables::Seat(const std::string &team, int32_t tier, const std::string &group) {
    // A second seat in the same season would break the UNIQUE rule, so callers check HasGroup
    // first.
    database.Run("INSERT INTO leagueSeats VALUES(?, ?, ?, ?)", {CurrentSeason(), team, tier, group});
    EnrolMembers(team);
}

// Existing rows are left alone, so scores survive repeated calls, and players who left the team
// still count for it.
void LeagueTables::EnrolMembers(const std::string &team) {
    for (const std::string &player : frame.Get<Clubs>().MembersOf(team))
        database.Run("INSERT OR IGNORE INTO leagueScores VALUES(?, ?, ?, 0)", {CurrentSeason(), team, player});
}

void LeagueTables::SetScore(const std::string &team, const std::string &player, int32_t score) {
    // Makes sure that the row exists, since the UPDATE below would otherwise change nothing.
    Enter(team);
    // A score never falls and rises by at most MaxPointsPerUpdate. Were that 100 and 250 stored,
    // sending 400 would give 350, 300 would give 300, and 200 would leave 250.
    database.Run(
        "UPDATE leagueScores SET score = MAX(score, MIN(?, score + ?)) WHERE season = ? AND team = ? AND player = ?",
        {score, MaxPointsPerUpdate, CurrentSeason(), team, player});
}

int32_t LeagueTables::PointsOfRival(int32_t rival, int64_t season, int32_t tier) {
    constexpr int32_t best = 90, step = 10;
    // Rival 0 in tier 0 ends with 90 points; rival 3 in tier 2 has 60 * 6 / 4, also 90. From rival
    // 9 on it is 0.
    const int32_t inTheEnd = std::max(best - rival * step, 0) * (4 + tier) / 4;
    const int64_t elapsed = frame.Now().UnixMilliseconds() - StartOf(season);
    // Points grow evenly over the week, with 45 of 90 at half time, and stay put after its end, so
    // old standings do not change. The product needs the 64 bits that the clamp gives it.
    return static_cast<int32_t>(inTheEnd * std::clamp<int64_t>(elapsed, 0, SEASON_MILLISECONDS) / SEASON_MILLISECONDS);
}

LeagueTables::Standing LeagueTables::StandingOf(const std::string &team, int64_t season) {
    Standing standing{team};
    for (const Dictionary &row :
         database.Rows("SELECT player, score FROM leagueScores WHERE season = ? AND team = ?", {season, team})) {
        const int32_t score = Convert<int32_t>(row["score"]);
        standing.scores[Convert<std::string>(row["player"])] = score;
        // Stops at INT32_MAX instead of overflowing.
        standing.total += std::min(score, INT32_MAX - standing.total);
    }
    return standing;
}

std::optional<LeagueTables::Group> LeagueTables::GroupOf(int64_t season, const std::string &team) {
    const Dictionary seat =
        database.Row("SELECT tier, groupId FROM leagueSeats WHERE team = ? AND season = ?", {team, season});
    if (!seat)
        return std::nullopt;
    Group group{Convert<std::string>(seat["groupId"]), Convert<int32_t>(seat["tier"])};
    int32_t rivals = 0;
    // Seats are read in the order they were taken, so each rival keeps its number, and with it its
    // points, from call to call.
    for (const Value &each :
         database.Column("SELECT team FROM leagueSeats WHERE groupId = ? ORDER BY rowid", {group.id})) {
        Standing &standing = group.standings.emplace_back(StandingOf(Convert<std::string>(each), season));
        std::vector<std::string> members;
        for (const auto &[player, score] : standing.scores)
            members.push_back(player);
        // In a made-up team, the first member has earned all points.
        if (!members.empty() && AreMadeUp(members))
            standing.total = standing.scores[members.front()] = PointsOfRival(rivals++, season, group.tier);
    }
    // Stable, so teams with equal totals stay in the order of their seats.
    std::ranges::stable_sort(group.standings, std::greater(), &Standing::total);
    return group;
}

std::vector<int64_t> LeagueTables::PastSeasonsOf(const std::string &player, const std::string &team, int32_t limit) {
    std::vector<int64_t> seasons;
    // An empty team matches every row, any other only its own. The limit is raised to 0 because
    // SQLite reads a negative one as no limit.
    for (const Value &season :
         database.Column("SELECT DISTINCT season FROM leagueScores WHERE player = ? AND ? IN ('', team) "
                         "AND season < ? ORDER BY season DESC LIMIT ?",
                         {player, team, CurrentSeason(), std::max(limit, 0)}))
        seasons.push_back(Convert<int64_t>(season));
    return seasons;
}

std::string LeagueTables::TeamIn(int64_t season, const std::string &player) {
    // A player who changed clubs within a season has several rows; the one added last decides.
    const Value team = database.Cell(
        "SELECT team FROM leagueScores WHERE season = ? AND player = ? ORDER BY rowid DESC", {season, player});
    return team.IsNull() ? "" : Convert<std::string>(team);
}

BACKEND_SERVICE(LeagueTables)

}
