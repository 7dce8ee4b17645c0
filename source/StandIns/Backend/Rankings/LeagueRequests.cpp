/*
 * Turns requests to the leagues service into calls of LeagueTables and wraps the results in
 * JSON:API documents. Handlers with a player in their path first compare that player with the
 * caller. The two that change a score or a blob then check the request's signature and that the
 * season is the running one, before they write anything. Seats and scores live in LeagueTables;
 * only the blobs are stored here. Asking for the current season also writes, because it enters the
 * player's team.
 */
#include "StandIns/Backend/Rankings/LeagueRequests.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"

namespace StandIns {

namespace {

// Part of the key in CheckLeagueSignature. Clients must sign with the same text, or each of their
// changes is refused.
constexpr std::string_view LEAGUES_GAME_ID = "tarrowby";
// SeasonId puts this in front of the number and SeasonNamedIn takes it off again, so season 12 is
// "week-12" both ways.
constexpr std::string_view SEASON_PREFIX = "week-";
// Bounds the work of GetSeasons, which looks up a whole group and a blob for each past season.
constexpr int32_t MOST_PAST_SEASONS = 52;

// Marked as never returning, so code after a check, such as the use of an optional, can rely on
// the check having passed. The status goes into the body as well as the answer.
[[noreturn]] void RefuseAs(int status, std::string_view title, std::string_view detail) {
    throw Refusal(Answer::OfJson(
        Dictionary{{"id", "leagues"}, {"title", title}, {"detail", detail}, {"status", status}}, status));
}

std::string SeasonId(int64_t season) { return Format("{0}{1}", SEASON_PREFIX, season); }

// Only the form is checked here: a well-formed number passes even if nobody played in that season.
int64_t SeasonNamedIn(const Request &request) {
    const std::string &id = request.arguments.at("season");
    const std::optional<int32_t> season =
        id.starts_with(SEASON_PREFIX) ? TryParse<int32_t>(id.substr(SEASON_PREFIX.size())) : std::nullopt;
    if (!season)
        RefuseAs(404, "NotFoundException", "There is no such season");
    return *season;
}

Dictionary LeagueDocument(std::string_view type, const Value &attributes) {
    return {{"data", Dictionary{{"type", type}, {"attributes", attributes}}}};
}

Answer LeagueAnswer(const Dictionary &document) {
    // Must write the document with the same Stringify as SignedLeagueAnswer, because a signature
    // fits only the exact text it was made from.
    return Answer::OfBytes(Json::Stringify(document), "application/vnd.api+json");
}

Value SentAttributes(const Request &request) {
    return ValueAt(request.JsonBody()["data"].AsDictionary(), "attributes");
}

void CheckLeagueSignature(const Request &request, const std::string &player) {
    const std::string hmac = request.Header("X-HMAC"), version = request.Header("X-GAME-VERSION");
    // The date is not part of this signature, but it must be there because SignedLeagueAnswer
    // signs the reply with it.
    if (hmac.empty() || request.Header("X-DATE").empty())
        RefuseAs(400, "HmacHeaderMissingException", "The request is not signed");
    // For player "p1" and version "1.2" the key is "p1:tarrowby:1.2". The player is the caller
    // found by NamedCaller, so a signature made for somebody else does not fit.
    const std::string key = Format("{0}:{1}:{2}", player, LEAGUES_GAME_ID, version);
    // Signs the body as it was received. Parsing and writing it again could change spaces or the
    // order of keys, and with them the signature.
    if (!EqualInConstantTime(hmac, ToBase64(HmacSha256(request.body + player + version, key))))
        RefuseAs(400, "HmacInvalidException", "The signature does not fit");
}

Answer SignedLeagueAnswer(const Dictionary &document, const Request &request) {
    const std::string date = request.Header("X-DATE");
    // Computed before "meta" is added, so the signature covers the document without it. A client
    // that finds the signature in "meta" has to leave that part out when it checks.
    const std::string hmac = ToBase64(HmacSha256(Json::Stringify(document) + date, date));
    // Such clients get the signature and date inside the document; all others get them as headers.
    if (request.Header("X-WEB-GL") == "true") {
        document.Set("meta", Dictionary{{"X-HMAC", hmac}, {"X-DATE", date}});
        return LeagueAnswer(document);
    }
    Answer answer = LeagueAnswer(document);
    answer.headers.insert({{"X-HMAC", hmac}, {"X-DATE", date}});
    return answer;
}

}

LeagueRequests::LeagueRequests(Frame &frame) : Service(frame), tables(frame.Get<LeagueTables>()) {
    // The UNIQUE pair is what lets SetBlob replace a player's blob for a season instead of adding
    // a second one.
    database.Define(
        "CREATE TABLE IF NOT EXISTS leagueBlobs(season INTEGER, player TEXT, data JSON, UNIQUE(season, player))");
    const std::string seasons = "/leagues/v1/users/{player}/seasons";
    frame.OnPath("GET", "/leagues/v1/teams/{team}/tier", std::bind_front(&LeagueRequests::GetTier, this));
    frame.OnPath("POST", seasons, std::bind_front(&LeagueRequests::GetSeasons, this));
    frame.OnPath("GET", seasons + "/{season}", std::bind_front(&LeagueRequests::GetSeason, this));
    frame.OnPath("PATCH", seasons + "/{season}/teams/{team}/score", std::bind_front(&LeagueRequests::SetScore, this));
    frame.OnPath("PUT", seasons + "/{season}/blob", std::bind_front(&LeagueRequests::SetBlob, this));
}

std::string LeagueRequests::NamedCaller(const Request &request) {
    const std::string player = frame.Get<Accounts>().Caller(request);
    if (request.arguments.at("player") != player)
        RefuseAs(403, "UserIdMismatchException", "That is another player");
    return player;
}

// LeagueTables::SetScore writes to the current season whatever the path says. Without this check,
// a late update for last week would count for this one.
int64_t LeagueRequests::RunningSeason(const Request &request) {
    const int64_t season = SeasonNamedIn(request);
    if (season < tables.CurrentSeason())
        RefuseAs(400, "SeasonEndedException", "The season is over");
    if (season > tables.CurrentSeason())
        RefuseAs(400, "SeasonNotStartedException", "The season has not begun");
    return season;
}

// Safe to repeat within a season: LeagueTables::Enter seats a team only once and then just adds
// new members.
std::string LeagueRequests::EnterTeamOf(const std::string &player) {
    const std::string team = frame.Get<Clubs>().TeamOf(player);
    if (!team.empty())
        tables.Enter(team);
    return team;
}

// Returns null if the team had no seat in that season, which also covers a player without a team.
// The teams keep the order of the standings, highest total first.
Value LeagueRequests::GroupOf(int64_t season, const std::string &team) {
    const std::optional<LeagueTables::Group> group = tables.GroupOf(season, team);
    if (!group)
        return {};
    List teams;
    for (const LeagueTables::Standing &standing : group->standings) {
        const Dictionary participants;
        for (const auto &[player, score] : standing.scores)
            participants.Set(player, Dictionary{{"score", score}});
        teams.Add(Dictionary{{"teamId", standing.team},
                             {"tier", group->tier},
                             {"groupId", group->id},
                             {"seasonId", SeasonId(season)},
                             {"totalScore", standing.total},
                             {"participants", participants}});
    }
    return Dictionary{{"seasonId", SeasonId(season)}, {"tier", group->tier}, {"teams", teams}};
}

// A season ends at the very moment the next one starts, which fits the buffer time of 0. Promotion
// and demotion share one size because LeagueTables::Motion uses the same zone at both ends.
Dictionary LeagueRequests::SeasonOf(int64_t season, const std::string &player, const std::string &team) {
    const Dictionary sizes{{"groupSize", LeagueTables::GroupSize},
                           {"promoteSize", LeagueTables::ZoneSize},
                           {"demoteSize", LeagueTables::ZoneSize}};
    return {{"seasonId", SeasonId(season)},
            {"leagueConfigId", "weekly"},
            {"startDateMs", LeagueTables::StartOf(season)},
            {"endDateMs", LeagueTables::StartOf(season + 1)},
            {"bufferTimeMs", 0},
            {"groupConfig", sizes},
            {"maxPointsPerUpdate", LeagueTables::MaxPointsPerUpdate},
            {"group", GroupOf(season, team)},
            {"blob", database.Cell("SELECT data FROM leagueBlobs WHERE season = ? AND player = ?", {season, player})}};
}

Answer LeagueRequests::GetTier(const Request &request) {
    // The returned player is not used: a caller may ask for the tier of any team, not just their
    // own.
    frame.Get<Accounts>().Caller(request);
    const std::string &team = request.arguments.at("team");
    if (frame.Get<Clubs>().MembersOf(team).empty())
        RefuseAs(404, "NotFoundException", "There is no such team");
    // The position counts from 0 and the name from 1, so tier 0 is called "Tier 1".
    const int32_t tier = tables.TierOf(team);
    return LeagueAnswer(LeagueDocument("tier", Dictionary{{"position", tier}, {"name", Format("Tier {0}", tier + 1)}}));
}

Answer LeagueRequests::GetSeason(const Request &request) {
    const std::string player = NamedCaller(request);
    const int64_t season = SeasonNamedIn(request);
    // For the running season the present club counts and is entered. For a past one it is the team
    // the player was enrolled with then, since they may have changed clubs. A coming season has no
    // rows yet and so no group.
    const std::string team = season == tables.CurrentSeason() ? EnterTeamOf(player) : tables.TeamIn(season, player);
    return LeagueAnswer(LeagueDocument("season", SeasonOf(season, player, team)));
}

// Uses the team that the player is in, even if the context in the request names another.
Answer LeagueRequests::GetSeasons(const Request &request) {
    // The player is initialized before the team, which depends on it. The team is entered even if
    // the request asks only for past seasons.
    const std::string player = NamedCaller(request), team = EnterTeamOf(player);
    const auto isAsked = [&](const std::string &flag) { return request.Query(flag) == "true"; };
    const bool isForTeam = isAsked("previousSeasonsForTeam");
    // A negative limit gets through here; PastSeasonsOf raises it to 0.
    const int32_t limit =
        std::min(Parse<int32_t>(request.Query("previousSeasonsLimit").value_or("0")), MOST_PAST_SEASONS);
    List previous;
    // An empty team means "any team" to PastSeasonsOf. Without this check, a player without a team
    // who asks for the team's seasons would get their own.
    if (!isForTeam || !team.empty())
        for (const int64_t season : tables.PastSeasonsOf(player, isForTeam ? team : "", limit))
            previous.Add(SeasonOf(season, player, isForTeam ? team : tables.TeamIn(season, player)));

    const Dictionary seasons{{"nextSeason", nullptr}, {"currentSeason", nullptr}, {"previousSeasons", previous}};
    // Teams are seated only in the running season, so the next one is built without a team and its
    // group is null.
    if (isAsked("includeNextSeason"))
        seasons.Set("nextSeason", SeasonOf(tables.CurrentSeason() + 1, player, ""));
    if (isAsked("includeCurrentSeason"))
        seasons.Set("currentSeason", SeasonOf(tables.CurrentSeason(), player, team));
    return LeagueAnswer(LeagueDocument("seasons", seasons));
}

Answer LeagueRequests::SetScore(const Request &request) {
    const std::string player = NamedCaller(request);
    CheckLeagueSignature(request, player);
    const int64_t season = RunningSeason(request);
    const std::string &team = request.arguments.at("team");
    // TeamOf is empty for a player without a team, so an empty name in the path would match it;
    // hence the separate check.
    if (team.empty() || team != frame.Get<Clubs>().TeamOf(player))
        RefuseAs(400, "BadRequestException", "The player is not in that team");
    const std::optional<int32_t> score = TryConvert<int32_t>(SentAttributes(request).AsDictionary()["score"]);
    if (!score || *score < 0)
        RefuseAs(400, "ValidationException", "That is no score");
    // The stored score can differ from the one sent, because LeagueTables limits each rise and
    // ignores a fall. The answer carries the group as it is afterwards, so the client sees what
    // counted.
    tables.SetScore(team, player, *score);
    return SignedLeagueAnswer(LeagueDocument("group", GroupOf(season, team)), request);
}

Answer LeagueRequests::SetBlob(const Request &request) {
    const std::string player = NamedCaller(request);
    CheckLeagueSignature(request, player);
    const int64_t season = RunningSeason(request);
    const Value blob = SentAttributes(request);
    if (!blob.IsDictionary())
        RefuseAs(400, "ValidationException", "That is no blob");
    // The new blob replaces the old one whole; keys that are missing from it are not kept.
    // SeasonOf returns it to the same player only.
    database.Run("REPLACE INTO leagueBlobs VALUES(?, ?, ?)", {season, player, blob});
    return Answer::OfStatus(204);
}

BACKEND_SERVICE(LeagueRequests)

}
