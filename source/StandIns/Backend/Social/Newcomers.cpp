/*
 * Turns invitation links into made-up players who arrive after a delay. AwaitOneThrough stores a
 * row with the time of arrival, TakeArrivals reports it to the inviter once that time has come,
 * and Find works out the person from the row and the clock. The row holds just an index into
 * people, so nothing has to be written as the newcomer gains levels.
 */
#include "StandIns/Backend/Social/Newcomers.h"

#include "Foundation/Conversion.h"
#include "Foundation/Uri.h"

namespace StandIns {

// Empty where the link has no such argument.
static std::string ArgumentOf(std::string_view link, std::string_view name) {
    // Each round begins at a '?' or '&'. In "a?x=1&id=7", the first round sees "x=1" and the
    // second "id=7".
    for (size_t start = link.find('?'); start != link.npos; start = link.find('&', start)) {
        ++start;
        const std::string_view argument = link.substr(start, link.find('&', start) - start);
        // Without the test for '=', "id" would also match "idle=1".
        if (argument.starts_with(name) && argument.substr(name.size()).starts_with('='))
            return Uri::UnescapeDataString(argument.substr(name.size() + 1));
    }
    return "";
}

Newcomers::Newcomers(Frame &frame) : Service(frame), people(frame.Get<People>().Newcomers()) {
    database.Define("CREATE TABLE IF NOT EXISTS newcomers(player TEXT PRIMARY KEY, inviter TEXT, inviteId TEXT, "
                    "person INTEGER, at INTEGER, isHere INTEGER)");
}

void Newcomers::AwaitOneThrough(std::string_view link) {
    // The invitation is a link inside the link, so its own arguments are read in a second pass.
    const std::string invitation = ArgumentOf(link, "link");
    const std::string inviter = ArgumentOf(invitation, "invid"), inviteId = ArgumentOf(invitation, "id");
    const bool isPlain = std::ranges::all_of(inviteId, [](char letter) { return std::isalnum(uint8_t(letter)); });
    if (people.empty() || inviter.empty() || inviteId.empty() || inviteId.size() > 40 || !isPlain)
        return;
    const auto count = Convert<int64_t>(database.Cell("SELECT COUNT(*) FROM newcomers", {}));
    // The key comes from the inviteId, so shortening the same invitation again changes nothing,
    // and the first time of arrival stands.
    database.Run("INSERT OR IGNORE INTO newcomers VALUES(?, ?, ?, ?, ?, 0)",
                 {"newcomer-" + inviteId, inviter, inviteId, count % int64_t(people.size()),
                  (frame.Now() + TimeSpan::FromMinutes(JourneyMinutes)).UnixMilliseconds()});
}

std::vector<Newcomers::Arrival> Newcomers::TakeArrivals(std::string_view inviter) {
    std::vector<Arrival> arrivals;
    const int64_t now = frame.Now().UnixMilliseconds();
    for (const Dictionary &row : database.Rows(
             "SELECT player, inviteId, at FROM newcomers WHERE inviter = ? AND at <= ? AND isHere = 0 ORDER BY at",
             {inviter, now}))
        arrivals.push_back({std::string(row["player"].AsText()), std::string(row["inviteId"].AsText()),
                            DateTime::FromUnixMilliseconds(Convert<int64_t>(row["at"]))});
    // Uses the same now as the query, so that nobody who falls due in between is marked without
    // being returned.
    if (!arrivals.empty())
        database.Run("UPDATE newcomers SET isHere = 1 WHERE inviter = ? AND at <= ?", {inviter, now});
    return arrivals;
}

std::optional<People::Person> Newcomers::Find(std::string_view player) {
    const Dictionary row = database.Row("SELECT person, at FROM newcomers WHERE player = ?", {player});
    if (!row || people.empty())
        return std::nullopt;
    People::Person person = people[size_t(Convert<int64_t>(row["person"])) % people.size()];
    person.id = player;
    const double days = double(frame.Now().UnixMilliseconds() - Convert<int64_t>(row["at"])) / 86'400'000;
    // Half a day after the arrival, this is 1 + int(14.5) = 15. Before the arrival, days is
    // negative and the level is 1.
    person.level = 1 + int32_t((LevelAfterADay - 1) * std::clamp(days, 0., 1.));
    return person;
}

BACKEND_SERVICE(Newcomers)

}
