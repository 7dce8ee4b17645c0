/*
 * Renders administered resources as HTML pages and takes approvals from a form. The constructor
 * registers the routes, and each passes the environment in its path through CheckedEnvironment
 * before it does anything else. A page is built as a fragment of HTML from records that
 * AdministeredResources returns, and PageOf puts it into the common frame. ShowPending and Approve
 * belong together: the first writes a token and one hidden field for each pending record, the
 * second computes the token and reads the records anew and compares. Nothing about a page is
 * therefore stored between the two requests.
 */
#include "StandIns/Backend/Administration/AdministrationConsole.h"

#include "StandIns/Backend/Administration/Administration.h"
#include "StandIns/Backend/Analytics/AnalyticsForms.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Bytes.h"
#include "Foundation/Uri.h"

namespace StandIns {

namespace {

// A format string: {0} is the title, {1} the environment and {2} the content. Braces that belong
// to the CSS must be doubled, or Format would take them for placeholders.
constexpr std::string_view PAGE = R"(<!doctype html>
<html lang="en"><meta charset="utf-8"><title>{0}</title>
<style>
body {{ margin: 2em auto; max-width: 60em; padding: 0 1em; font: 15px/1.5 sans-serif; color: #4a2c2a; background: #fffaf0 }}
table {{ border-collapse: collapse; width: 100% }}
td, th {{ padding: .4em .8em; border-bottom: 1px solid #ecdcc4; text-align: left; vertical-align: top }}
th {{ white-space: nowrap }} pre {{ margin: 0; white-space: pre-wrap }} a {{ color: #b0442e }}
button {{ margin: 1em 0; padding: .6em 1.4em; border: 0; border-radius: .4em; font: inherit; color: white; background: #b0442e }}
</style>
<p><a href="/console/{1}/home/pending_changes">Pending changes</a> in {1}</p>
<h1>{0}</h1>
{2}
</html>
)";

// Goes into PAGE as an argument and isn't a format string itself. It is ready HTML that PageOf
// doesn't escape, hence the "&lt;None&gt;".
constexpr std::string_view DEVICE_GROUP_HELP = R"(
<p>A device group gets modifications and A/B tests before all players do. Each tester's device is in one of its own.</p>
<ol>
<li>Type a name of five letters or more beside "Device group", or choose a group that exists. This device joins it.</li>
<li>Name what you want to try, in a line each: a modification, or a test and its variant as TEST:VARIANT. A link to its
page here does as well. A line that begins with "-" is left out.</li>
<li>Press "Activate for the group". The console tells when the game has got the change.</li>
</ol>
<p>What isn't set up yet can't be activated. With "&lt;None&gt;" the device leaves its group, and has what all players
have.</p>
)";

std::string Escaped(std::string_view text) {
    std::string escaped(text);
    // The ampersand must come first. Otherwise "<" would become "&lt;" and then "&amp;lt;". Both
    // kinds of quotes are replaced so that the result also fits into an attribute's value.
    for (const auto &[character, code] :
         {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}, {"'", "&#39;"}})
        escaped = Replace(escaped, character, code);
    return escaped;
}

// Escapes the title, but inserts the content as it is, so callers must escape whatever they take
// from records. The policy below forbids scripts and outside resources; the inline styles are
// allowed because PAGE has its style sheet inside.
Answer PageOf(std::string_view title, std::string_view environment, const std::string &content, int status = 200) {
    Answer answer = Answer::OfBytes(Format(PAGE, Escaped(title), environment, content), "text/html; charset=utf-8");
    answer.status = status;
    // No other page may lay itself over the button.
    answer.headers["Content-Security-Policy"] =
        "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'";
    return answer;
}

// Integers count as Unix milliseconds if the member's name ends with "At": 0 under "createdAt"
// shows as "1970-01-01 00:00 UTC". Text appears without JSON's quotes. The result isn't escaped
// yet.
std::string ShownText(std::string_view member, const Value &value) {
    if (value.IsInteger() && member.ends_with("At"))
        return ToText(DateTime::FromUnixMilliseconds(Convert<int64_t>(value)), "yyyy-MM-dd HH:mm") + " UTC";
    return value.IsText() ? std::string(value.AsText()) : Json::Stringify(value, true);
}

// Falls back to the id for records without a name. The result is plain text, which PageOf and
// LinkTo escape.
std::string TitleOf(const Dictionary &record) {
    const Value name = ValueAt(record, "name");
    return std::string(name.IsNull() ? record["id"].AsText() : name.AsText());
}

// The id directly follows the kind's page, which thus has to end where an id can begin. Escaping
// it as URI data keeps a "/" or "&" in an id from changing the address.
std::string LinkTo(const ResourceKind &kind, std::string_view environment, const Dictionary &record) {
    return Format("<a href=\"/console/{0}/{1}{2}\">{3}</a>", environment, kind.page,
                  Uri::EscapeDataString(record["id"].AsText()), Escaped(TitleOf(record)));
}

// After a 303 the browser loads the new address with GET, even if it has sent a POST. Reloading
// the page then doesn't send the form again.
Answer SeeOther(const std::string &path) {
    Answer answer = Answer::OfStatus(303);
    answer.headers["Location"] = path;
    return answer;
}

}

AdministrationConsole::AdministrationConsole(Frame &frame)
    : Service(frame), resources(frame.Get<AdministeredResources>()) {
    const std::string root = "/console/{environment}/";
    for (const ResourceKind &kind : ResourceKind::All()) {
        const std::string page(kind.page);
        // The id is the last step of the path, or the only value of the query.
        const size_t query = page.find('?');
        // A page without "?" gets "{id}" as a further step; one with "?" is registered without its
        // query. The handler keeps a reference to the kind, so the kinds must live as long as the
        // routes.
        frame.OnPath("GET", root + page.substr(0, query) + (query == page.npos ? "{id}" : ""),
                     [this, &kind](const Request &request) {
                         // The argument exists only for routes with "{id}"; the others read
                         // "subCohortId", and without that they look up an empty id.
                         const auto id = request.arguments.find("id");
                         return ShowResource(
                             kind, AdministeredResources::CheckedEnvironment(request.arguments.at("environment")),
                             id != request.arguments.end() ? id->second : request.Query("subCohortId").value_or(""));
                     });
    }
    frame.OnPath("GET", "/console/{environment}", [](const Request &request) {
        return SeeOther("/console/" + AdministeredResources::CheckedEnvironment(request.arguments.at("environment")) +
                        "/home/pending_changes");
    });
    frame.OnPath("GET", root + "home/pending_changes", [this](const Request &request) {
        return ShowPending(AdministeredResources::CheckedEnvironment(request.arguments.at("environment")));
    });
    frame.OnPath("GET", root + "help/device_groups", [](const Request &request) {
        const std::string environment = AdministeredResources::CheckedEnvironment(request.arguments.at("environment"));
        return PageOf("Device groups", environment, std::string(DEVICE_GROUP_HELP));
    });
    frame.OnPath("POST", root + "home/pending_changes", [this](const Request &request) {
        return Approve(request, AdministeredResources::CheckedEnvironment(request.arguments.at("environment")));
    });
}

Answer AdministrationConsole::ShowResource(const ResourceKind &kind, const std::string &environment,
                                           const std::string &id) {
    // A missing record gives a readable page with status 404 instead of a Refusal, since a person
    // is looking at it.
    const Dictionary record = resources.Find(environment, kind, id);
    if (!record)
        return PageOf("There is no such resource", environment, "", 404);
    std::string rows;
    for (const auto &[member, value] : record) {
        std::string cell = "<pre>" + Escaped(ShownText(member, value)) + "</pre>";
        // A member that ResourceKind::Find knows as a kind holds a list of ids of that kind. Those
        // found in this environment become links; the others stay visible as plain ids.
        const ResourceKind *linked = ResourceKind::Find(member);
        if (linked && value.IsList()) {
            cell.clear();
            for (const Value &other : value.AsList()) {
                const Dictionary found = resources.Find(environment, *linked, other.AsText());
                cell += (found ? LinkTo(*linked, environment, found) : Escaped(other.AsText())) + "<br>";
            }
        }
        rows += Format("<tr><th>{0}</th><td>{1}</td></tr>\n", Escaped(member), cell);
    }
    return PageOf(TitleOf(record), environment, "<table>" + rows + "</table>");
}

// The environment is part of the signed text, so a token from the staging page can't approve
// anything in production. It can be computed again at any time and changes only with the
// administration's key.
std::string AdministrationConsole::Token(const std::string &environment) {
    return ToHex(HmacSha256("approve " + environment, frame.Get<Administration>().Key()));
}

Answer AdministrationConsole::ShowPending(const std::string &environment) {
    std::string rows, fields;
    for (const auto &[kind, record] : resources.Pending(environment)) {
        const std::string_view state = record["state"].AsText();
        rows += Format("<tr><td>{0}</td><td>{1}</td><td>{2}</td></tr>\n", LinkTo(*kind, environment, record), state,
                       ReleaseStates::Approved(state));
        // The field is named kind/id and its value is the state that the page shows. Approve
        // rebuilds the name without escaping, which fits because the browser decodes the attribute
        // before it sends the form.
        fields += Format("<input type=\"hidden\" name=\"{0}/{1}\" value=\"{2}\">", kind->name,
                         Escaped(record["id"].AsText()), state);
    }
    if (rows.empty())
        return PageOf("Pending changes", environment, "<p>Nothing waits for an approval.</p>");
    return PageOf("Pending changes", environment,
                  Format("<table><tr><th>Name</th><th>State</th><th>Once approved</th></tr>\n{0}</table>\n"
                         "<form method=\"post\"><input type=\"hidden\" name=\"token\" value=\"{1}\">{2}"
                         "<button>Approve all</button></form>",
                         rows, Token(environment), fields));
}

// Approves the pending changes that the page has listed and whose state is still the same.
Answer AdministrationConsole::Approve(const Request &request, const std::string &environment) {
    const Dictionary fields = AnalyticsForms::Fields(request.body);
    // A missing token counts as empty text and is refused like a wrong one. The comparison's
    // duration doesn't tell how much of a guess was right.
    if (!EqualInConstantTime(fields.Has("token") ? fields["token"].AsText() : "", Token(environment)))
        throw Refusal(403, "Only the page of pending changes can approve them");
    // Goes through what is pending now, not through the form's fields. A record that has come up
    // since the page was loaded has no field and is skipped, as is one whose state has changed in
    // the meantime; both show up on the page that follows.
    for (const auto &[kind, record] : resources.Pending(environment)) {
        const std::string id(record["id"].AsText());
        if (ValueAt(fields, Format("{0}/{1}", kind->name, id)) == record["state"])
            resources.Approve(environment, *kind, id, "console");
    }
    return SeeOther(request.path);
}

BACKEND_SERVICE(AdministrationConsole)

}
