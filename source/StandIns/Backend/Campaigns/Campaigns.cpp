/*
 * Reads the campaigns and popups of the seed once, refuses faulty ones, and keeps each player's
 * progress in the database. CampaignFrom turns an entry into a Campaign, and the constructor of
 * File then checks the popups that it names. At filters the campaigns by trigger, bounds, times,
 * limit and cooldown, and starts the clock of those that last only for a while. Starts and
 * completions come in as reports, each of which IsNewReport lets through once for a player.
 * HandOver moves a device's progress and reports to an account.
 */
#include "StandIns/Backend/Campaigns/Campaigns.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Suggestions.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>
#include <ranges>

namespace StandIns {

namespace {

// "lasts" and "cooldown" are in seconds, whereas "from" and "until" are in milliseconds;
// CampaignFrom converts the former. The popup of an action may be anything here, because
// CheckPopup decides on it later. That of a promotion has to be a text, since CampaignPromotions
// looks it up by name.
constexpr Seed::Part PARTS_OF_CAMPAIGN[] = {
    {"triggers", "a list", true},
    {"triggers/*", "a text"},
    {"bounds", "a dictionary"},
    {"bounds/*", "a list"},
    {"from", "a long number"},
    {"until", "a long number"},
    {"lasts", "a number"},
    {"cooldown", "a number"},
    {"limit", "a number"},
    {"order", "a number"},
    {"action", "a dictionary"},
    {"action/type", "a text", true},
    {"action/data", "a dictionary"},
    {"action/popup", "anything"},
    {"action/words", "a dictionary"},
    {"action/hidden_close_enabled", "true or false"},
    {"action/analytics", "a dictionary"},
    {"action/endTs", "a long number"},
    {"action/linkedAction", "a dictionary"},
    {"action/linkedAction/type", "a text", true},
    {"action/linkedAction/data", "a dictionary"},
    {"action/linkedAction/popup", "anything"},
    {"action/linkedAction/words", "a dictionary"},
    {"action/linkedAction/hidden_close_enabled", "true or false"},
    {"action/linkedAction/analytics", "a dictionary"},
    {"action/linkedAction/endTs", "a long number"},
    {"promotion", "a dictionary"},
    {"promotion/type", "a text", true},
    {"promotion/popup", "a text", true},
    {"promotion/data", "a dictionary"},
    {"promotion/clientLimitations", "a list"},
    {"promotion/actionIds", "a list"},
    {"promotion/limits", "a dictionary"},
    {"promotion/delay", "a dictionary"},
    {"promotion/linkedTrigger", "a text"},
    {"promotion/overrides", "a dictionary"},
    {"promotion/analytics", "a dictionary"},
    // The following parts only count if the campaign itself has no such times or limit.
    {"promotion/startTime", "a long number"},
    {"promotion/endTime", "a long number"},
    {"promotion/ts", "a long number"},
    {"promotion/runTime", "a long number"},
    {"promotion/assignmentEndtime", "true or false"},
    {"promotion/completes", "a long number"},
};
// The data that an action must have if it gives or sells goods.
constexpr Seed::Part PARTS_WITH_GOODS[] = {
    {"data", "a dictionary", true},
    {"data/bundle|bundleData", "a dictionary", true},
    {"data/bundle/*", "a number", true},
    {"data/bundleData/*", "a dictionary", true},
    {"data/bundleData/*/amount", "a number", true},
};
constexpr Seed::Part PARTS_OF_SALE[] = {{"data/sku", "a text", true}};
constexpr Seed::Part PARTS_OF_LINK[] = {
    {"data", "a dictionary", true}, {"data/link", "a dictionary", true}, {"data/link/url", "a text", true}};
constexpr Seed::Part PARTS_OF_BADGE[] = {{"linkedAction", "a dictionary", true}};
// "sale" and "templateSale" stand here twice, because they need goods as well as the "sku" that a
// gift can do without.
constexpr Seed::PartsOfType PARTS_OF_CAMPAIGN_ACTIONS[] = {
    {"gift", PARTS_WITH_GOODS},         {"sale", PARTS_WITH_GOODS},      {"sale", PARTS_OF_SALE},
    {"templateSale", PARTS_WITH_GOODS}, {"templateSale", PARTS_OF_SALE}, {"webLink", PARTS_OF_LINK},
    {"xpromo", PARTS_OF_LINK},          {"mapBadge", PARTS_OF_BADGE},
};
constexpr Seed::Part PARTS_OF_POPUP[] = {
    {"assets", "a list", true},
    {"assets/*", "a dictionary"},
    {"assets/*/id", "a text", true},
    {"assets/*/type", "a text", true},
};
constexpr Seed::Part PARTS_OF_OLDER_POPUP[] = {{"assets", "a list", true}, {"assets/*", "a dictionary"}};

// Count is deduced from the table, so that tables of different lengths can be passed without
// giving their size.
template <size_t Count>
Campaigns::Trees ReadPopups(Seed &seed, const std::string &folder, const Seed::Part (&parts)[Count]) {
    return seed.ReadFolder(folder, [&](auto, const Value &entry) { return Seed::Check(entry, parts); });
}

// Checks the popup of an action or a promotion: the name of an existing one, or a dictionary with the popup itself.
void CheckPopup(const Campaigns::Trees &popups, const Dictionary &user, std::vector<std::string> path) {
    // Without an action or promotion the popup is null, which passes the checks below. Callers can
    // therefore hand over a part that the campaign lacks.
    const Value popup = user ? ValueAt(user, "popup") : Value();
    path.emplace_back("popup");
    if (popup.IsText() && !popups.contains(popup.AsText()))
        throw Seed::Fault(Format("There is no popup \"{0}\"{1}", popup.AsText(),
                                 SuggestionFrom(std::views::keys(popups), popup.AsText())),
                          path);
    if (!popup.IsText() && !popup.IsDictionary() && !popup.IsNull())
        throw Seed::Fault("A popup is a name or a dictionary", path);
}

// Reads a bound such as {"unlockedLevelId": [30, 60]}, in which either end may be null.
Campaigns::Campaign::Bound BoundFrom(std::string_view identifier, const List &ends) {
    // Both ends have to be present, even if null: [30, null] means 30 and more, while [30] is
    // refused.
    if (ends.Count() != 2 ||
        !std::ranges::all_of(ends.Items(), [](const Value &end) { return end.IsNull() || TryConvert<int64_t>(end); }))
        throw Seed::Fault("A range has two ends, each a number or null", {"bounds", std::string(identifier)});
    const auto endAt = [&](size_t index) {
        return ends[index].IsNull() ? std::nullopt : std::optional(Convert<int64_t>(ends[index]));
    };
    return {std::string(identifier), endAt(0), endAt(1)};
}

void CheckAction(const Dictionary &action, std::vector<std::string> path) {
    // Checks this action first and then follows its chain of linked actions. `path` grows with
    // each step, so that a fault names the action in which it lies, such as action/linkedAction.
    Seed::Check(action, PARTS_OF_CAMPAIGN_ACTIONS, action["type"], path);
    path.emplace_back("linkedAction");
    if (const Value linked = ValueAt(action, "linkedAction"); linked.IsDictionary())
        CheckAction(linked.AsDictionary(), path);
}

// Leaves out entries that are null, since the client treats them as missing.
Value WithoutNulls(const Value &tree) {
    // Lists are returned as they are, with their nulls. A bound such as [30, null] depends on
    // this, since its null means an open end and its position counts.
    if (!tree.IsDictionary())
        return tree;
    const Dictionary left;
    for (const auto &[key, value] : tree.AsDictionary())
        if (!value.IsNull())
            left.Set(key, WithoutNulls(value));
    return left;
}

Campaigns::Campaign CampaignFrom(const Seed &seed, const Value &entry) {
    // The nulls have to go before the check, so that an entry such as "limit": null counts as
    // missing and not as one of the wrong kind.
    const Dictionary tree = seed.CheckAll(WithoutNulls(entry), PARTS_OF_CAMPAIGN);
    const auto treeAt = [&](std::string_view key) { return ValueAt(tree, key).AsDictionary(); };
    // Converts seconds from the file into the milliseconds that the rest of the class calculates
    // with: 90 becomes 90000.
    const auto millisecondsAt = [&](std::string_view key) {
        const auto seconds = Lenient<int64_t>(tree, key);
        return seconds ? std::optional(*seconds * 1000) : std::nullopt;
    };
    // Applies to "from" and "until", which At compares with the current time in milliseconds. A
    // "from" of 0 is long past and so holds nothing back, while an "until" of 0 keeps the campaign
    // closed.
    const auto timeAt = [&](std::string_view key) {
        const auto time = Lenient<int64_t>(tree, key);
        // Catches times in seconds, or written as 20270108: read as milliseconds, they lie in 1970. 0 is allowed.
        if (time && *time > 0 && *time < DateTime(2000, 1, 1).UnixMilliseconds())
            throw Seed::Fault(Format("\"{0}\" has to be a time since 2000, in milliseconds since 1970", key), key);
        return time;
    };
    if (!tree.Has("action") && !tree.Has("promotion"))
        throw FormatError("It has neither an action nor a promotion");
    if (tree.Has("action"))
        CheckAction(treeAt("action"), {"action"});
    Campaigns::Campaign campaign{.from = timeAt("from"),
                                 .until = timeAt("until"),
                                 .lasts = millisecondsAt("lasts"),
                                 .limit = Lenient<int64_t>(tree, "limit"),
                                 .cooldown = millisecondsAt("cooldown").value_or(0),
                                 .order = Lenient<int64_t>(tree, "order").value_or(0),
                                 .action = treeAt("action"),
                                 .promotion = treeAt("promotion")};
    for (const Value &trigger : tree["triggers"].AsList())
        campaign.triggers.emplace_back(trigger.AsText());
    // Campaigns are found by their triggers alone, so one with an empty list could never be
    // offered.
    if (campaign.triggers.empty())
        throw Seed::Fault("Nothing triggers it", "triggers");
    // Without "bounds" the list stays empty, and the campaign is open whatever the client reports
    // of the player.
    if (const Dictionary bounds = treeAt("bounds"))
        for (const auto &[identifier, ends] : bounds)
            campaign.bounds.push_back(BoundFrom(identifier, ends.AsList()));
    return campaign;
}

}

// The popups have to be read before the campaigns, whose check looks names up in them. Members are
// initialized in the order of their declaration, so `popups` and `olderPopups` must stay above
// `campaigns` in the struct.
Campaigns::File::File(Seed &seed)
    : popups(ReadPopups(seed, "campaigns/popups", PARTS_OF_POPUP)),
      olderPopups(ReadPopups(seed, "campaigns/older", PARTS_OF_OLDER_POPUP)),
      campaigns(seed.ReadFolder("campaigns", [&](auto, const Value &entry) {
          const Campaign campaign = CampaignFrom(seed, entry);
          if (campaign.action) {
              CheckPopup(popups, campaign.action, {"action"});
              CheckPopup(popups, ValueAt(campaign.action, "linkedAction").AsDictionary(), {"action", "linkedAction"});
          }
          // A promotion's popup is looked up among the older ones only; a name that exists just in
          // `popups` is refused.
          CheckPopup(olderPopups, campaign.promotion, {"promotion"});
          return campaign;
      })) {}

Campaigns::Campaigns(Frame &frame)
    : Service(frame), seeded(frame.Seed()), files(frame.Seed().Files("pages/campaigns")) {
    database.Define(
        "CREATE TABLE IF NOT EXISTS campaigns(player TEXT, campaign TEXT, since INTEGER, started INTEGER,"
        " completions INTEGER, PRIMARY KEY(player, campaign));"
        "CREATE TABLE IF NOT EXISTS campaignReports(player TEXT, report TEXT, PRIMARY KEY(player, report))");
    // The names go into the hash together with the contents, so renaming, adding or removing a
    // file changes the id too. It is calculated once, from the files as they are when the service
    // starts.
    std::string contents;
    for (const auto &[name, content] : files)
        contents += name + ToHex(Md5(content));
    filesId = ToHex(Md5(contents));
}

List Campaigns::Files() const {
    const Foundation::List addresses;
    for (const auto &file : files)
        addresses.Add(frame.Address() + "/campaigns/" + file.first);
    return addresses;
}

Dictionary Campaigns::Progress(const std::string &player, const std::string &campaign) {
    // A player without a row gets the starting values, and nothing is written. "completions" is
    // thus a number in either case, on which At relies when it reads the count without a test.
    const Dictionary row =
        database.Row("SELECT * FROM campaigns WHERE player = ? AND campaign = ?", {player, campaign});
    return row ? row : Dictionary{{"since", nullptr}, {"started", nullptr}, {"completions", 0}};
}

// Whether the identifiers are within all of the campaign's bounds. A missing identifier never is.
static bool IsWithinBounds(const Campaigns::Campaign &campaign, const Dictionary &identifiers) {
    return std::ranges::all_of(campaign.bounds, [&](const Campaigns::Campaign::Bound &bound) {
        const std::optional<int64_t> value = Lenient<int64_t>(identifiers, bound.identifier);
        // Both ends are inclusive: [30, 60] admits 30 and 60 but not 61. An open end is replaced
        // by the value itself, so that its comparison holds.
        return value && *value >= bound.least.value_or(*value) && *value <= bound.most.value_or(*value);
    });
}

// Asking has an effect: a campaign that lasts for a while begins for the player when it is first
// returned here, whether or not the caller shows it. The checks come before that, so a campaign
// that is held back by its bounds, limit or cooldown loses none of its time.
std::vector<Campaigns::Offer> Campaigns::At(const std::string &trigger, const std::string &player,
                                            const Dictionary &identifiers) {
    const int64_t now = frame.Now().UnixMilliseconds();
    std::vector<Offer> offers;
    for (const auto &[name, campaign] : seeded.campaigns) {
        if (std::ranges::count(campaign.triggers, trigger) == 0 || !IsWithinBounds(campaign, identifiers))
            continue;
        // The start is inclusive and the end exclusive: with "from" 1000 and "until" 2000, the
        // campaign is open from 1000 to 1999.
        if (now < campaign.from.value_or(now) || now >= campaign.until.value_or(INT64_MAX))
            continue;

        const Dictionary progress = Progress(player, name);
        // The campaign closes once the count reaches the limit: with a limit of 2, it is still
        // offered after one completion but not after two.
        if (campaign.limit && *Lenient<int64_t>(progress, "completions") >= *campaign.limit)
            continue;
        // The cooldown runs from the last start, not from the completion. After a start at 1000
        // with a cooldown of 500, the campaign returns at 1500. A campaign that never started has
        // no cooldown to wait for.
        if (const auto started = Lenient<int64_t>(progress, "started"); started && now < *started + campaign.cooldown)
            continue;

        // The pointer leads into `seeded`, which never changes, so it is valid as long as this
        // service lives. The campaign may have only a promotion, in which case its `action` is
        // null.
        Offer offer{name, &campaign, campaign.until};
        if (campaign.lasts) {
            // The first offer sets the clock to now, and later ones keep the stored time, so Begin
            // writes the same value again. With `since` 1000 and `lasts` 500 the offer ends at
            // 1500, or at 1200 if `until` is 1200. From the end on, the campaign is skipped and
            // its clock isn't reset here.
            const int64_t since = Lenient<int64_t>(progress, "since").value_or(now);
            if (now >= since + *campaign.lasts)
                continue;
            Begin(player, name, since);
            offer.end = std::min(since + *campaign.lasts, offer.end.value_or(INT64_MAX));
        }
        offers.push_back(std::move(offer));
    }
    // The lowest order comes first. The sort is stable, so campaigns of equal order stay sorted by
    // name, as they come from the map.
    std::ranges::stable_sort(offers, {}, [](const Offer &offer) { return offer.campaign->order; });
    return offers;
}

void Campaigns::Begin(const std::string &player, const std::string &campaign, int64_t since) {
    // If the player already has a row, only "since" changes; his last start and his completions
    // stay.
    database.Run("INSERT INTO campaigns VALUES(?, ?, ?, NULL, 0) ON CONFLICT DO UPDATE SET since = excluded.since",
                 {player, campaign, since});
}

bool Campaigns::IsNewReport(const std::string &player, const std::string &report) {
    // Asking also records the report, so the same question gets true only once. All kinds of
    // reports share this table, and a caller has to put the kind into the text, as "seen/" and
    // "completed/" do.
    if (database.Row("SELECT 1 FROM campaignReports WHERE player = ? AND report = ?", {player, report}))
        return false;
    database.Run("INSERT INTO campaignReports VALUES(?, ?)", {player, report});
    return true;
}

void Campaigns::CountStart(const std::string &player, const std::string &campaign, const std::string &report) {
    // The start gets the time of this backend, not one from the report, so that At compares the
    // cooldown against the same clock.
    if (IsNewReport(player, report))
        database.Run("INSERT INTO campaigns VALUES(?, ?, NULL, ?, 0)"
                     " ON CONFLICT DO UPDATE SET started = excluded.started",
                     {player, campaign, frame.Now().UnixMilliseconds()});
}

void Campaigns::CountCompletion(const std::string &player, const std::string &campaign, const std::string &report) {
    // A completion may arrive without a start or an offer before it. It then makes the row itself,
    // with a count of 1 and no times.
    if (IsNewReport(player, report))
        database.Run("INSERT INTO campaigns VALUES(?, ?, NULL, NULL, 1)"
                     " ON CONFLICT DO UPDATE SET completions = completions + 1",
                     {player, campaign});
}

// The two names have to differ, because the last step deletes the rows of `device`. After that, a
// second call finds nothing and returns at once.
void Campaigns::HandOver(const std::string &device, const std::string &player) {
    if (!database.Row("SELECT 1 FROM campaigns WHERE player = ?", {device}))
        return;
    // SQLite's MIN and MAX give null if either value is null, hence each IFNULL falls back to the
    // other side: null and 700 give 700. The earlier "since" wins, 300 out of 500 and 300, so that
    // a new account doesn't lengthen a running campaign.
    database.Run("INSERT INTO campaigns SELECT ?, campaign, since, started, completions FROM campaigns WHERE player = ?"
                 " ON CONFLICT DO UPDATE SET since = MIN(IFNULL(since, excluded.since), IFNULL(excluded.since, since)),"
                 " started = MAX(IFNULL(started, excluded.started), IFNULL(excluded.started, started)),"
                 " completions = MAX(completions, excluded.completions)",
                 {player, device});
    // Moves the reports too, so that one sent again under the account doesn't count twice. A
    // report that the account already has would break the primary key; OR IGNORE leaves it with
    // the device.
    database.Run("UPDATE OR IGNORE campaignReports SET player = ? WHERE player = ?", {player, device});
    database.Run("DELETE FROM campaigns WHERE player = ?", {device});
}

// Goes through the tree and rebuilds each dictionary and list, so the caller may change the result
// without touching the seed. Only texts among the values are replaced, not the keys:
// "{server}/a.png" becomes the backend's address followed by "/a.png".
Value Campaigns::Fill(const Value &tree) const {
    if (tree.IsDictionary()) {
        const Dictionary filled;
        for (const auto &[key, value] : tree.AsDictionary())
            filled.Set(key, Fill(value));
        return filled;
    }
    if (tree.IsList()) {
        const Foundation::List filled;
        for (const Value &value : tree.AsList())
            filled.Add(Fill(value));
        return filled;
    }
    return tree.IsText() ? Value(Replace(std::string(tree.AsText()), "{server}", frame.Address())) : tree;
}

BACKEND_SERVICE(Campaigns)

}
