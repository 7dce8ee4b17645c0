/*
 * Tells whether a text contains one of a few words, and stores reports of abuse. Check serves the
 * GET routes, which have the text in the path, and the POST routes, which have it in the body.
 * Report serves four routes that differ by the subject bound to them. Reports are only kept to be
 * read through Reports and have no effect on later checks.
 */
#include "StandIns/Backend/Social/ProfanityFilter.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

static constexpr std::string_view OFFENSIVE_WORDS[] = {"soggy", "mouldy", "rancid", "curdled", "stodgy"};

ProfanityFilter::ProfanityFilter(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS abuseReports(reporter TEXT, subject TEXT, report JSON)");
    const std::string root = "/profanity-filter/v1/";
    for (const char *path : {"usernames/{name}", "guilds/name/{name}"})
        frame.OnPath("GET", root + path, std::bind_front(&ProfanityFilter::Check, this));
    for (const char *path : {"guilds/description", "chats/message"})
        frame.OnPath("POST", root + path, std::bind_front(&ProfanityFilter::Check, this));
    // The handler keeps the pointer, not a copy of the text. That works because string literals
    // live as long as the program.
    for (const char *subject : {"users/names", "chats", "guilds/names", "guilds/descriptions"})
        frame.OnPath("POST", root + "reports/" + subject, std::bind_front(&ProfanityFilter::Report, this, subject));
}

std::vector<Dictionary> ProfanityFilter::Reports() {
    return database.Rows("SELECT * FROM abuseReports ORDER BY rowid");
}

Answer ProfanityFilter::Check(const Request &request) {
    frame.Get<Accounts>().Caller(request);
    const std::string text =
        request.method == "POST" ? RequiredText(request.JsonBody(), "content") : request.arguments.at("name");
    // A word counts inside a longer one, too: "Mrsoggy1" is "Invalid".
    const bool isOffensive =
        std::ranges::any_of(OFFENSIVE_WORDS, [&](std::string_view word) { return ContainsIgnoringCase(text, word); });
    return Answer::OfJson(Dictionary{{"result", isOffensive ? "Invalid" : "Valid"}});
}

Answer ProfanityFilter::Report(std::string_view subject, const Request &request) {
    const std::string reporter = frame.Get<Accounts>().Caller(request);
    const Dictionary report = request.JsonBody();
    RequiredText(report, "text");
    RequiredText(report, "reason");
    // Stores the report whole, including members that aren't checked above.
    database.Run("INSERT INTO abuseReports VALUES(?, ?, ?)", {reporter, subject, report});
    return Answer::OfJson(Dictionary());
}

BACKEND_SERVICE(ProfanityFilter)

}
