#include "StandIns/Backend/Campaigns/Campaigns.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>

namespace StandIns {

static std::optional<int64_t> NumberAt(const Dictionary &tree, std::string_view key) {
    const Value value = EntryOf(tree, key);
    return value.IsNull() ? std::nullopt : TryConvert<int64_t>(value);
}

Campaigns::Campaigns(Frame &frame)
    : Service(frame), campaigns(frame.Seed().Trees("campaigns")), files(frame.Seed().Files("pages/campaigns")) {
    database.Define(
        "CREATE TABLE IF NOT EXISTS campaigns(player TEXT, campaign TEXT, since INTEGER, started INTEGER,"
        " completions INTEGER, PRIMARY KEY(player, campaign));"
        "CREATE TABLE IF NOT EXISTS campaignReports(player TEXT, report TEXT, PRIMARY KEY(player, report))");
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

Dictionary Campaigns::Find(std::string_view campaign) const {
    const Value found = EntryOf(campaigns, campaign);
    return found.IsDictionary() ? found.AsDictionary() : nullptr;
}

Dictionary Campaigns::Progress(const std::string &player, const std::string &campaign) {
    const Dictionary row =
        database.Row("SELECT * FROM campaigns WHERE player = ? AND campaign = ?", {player, campaign});
    return row ? row : Dictionary{{"since", nullptr}, {"started", nullptr}, {"completions", 0}};
}

// {"unlockedLevelId": [30, 60]}; a bound may be null, and a missing identifier fits none.
static bool IsWithinBounds(const Dictionary &campaign, const Dictionary &identifiers) {
    const Value bounds = EntryOf(campaign, "bounds");
    if (bounds.IsNull())
        return true;
    for (const auto &[identifier, range] : bounds.AsDictionary()) {
        const std::optional<int64_t> value = NumberAt(identifiers, identifier);
        const List ends = range.AsList();
        if (!value || (!ends[0].IsNull() && *value < Convert<int64_t>(ends[0])) ||
            (!ends[1].IsNull() && *value > Convert<int64_t>(ends[1])))
            return false;
    }
    return true;
}

std::vector<Campaigns::Offer> Campaigns::At(const std::string &trigger, const std::string &player,
                                            const Dictionary &identifiers) {
    const int64_t now = frame.Now().UnixMilliseconds();
    std::vector<Offer> offers;
    for (const auto &[name, tree] : campaigns) {
        const Dictionary campaign = tree.AsDictionary();
        const List triggers = campaign["triggers"].AsList();
        const auto isTrigger = [&](const Value &each) { return each.AsText() == trigger; };
        if (std::none_of(triggers.begin(), triggers.end(), isTrigger) || !IsWithinBounds(campaign, identifiers))
            continue;
        if (now < NumberAt(campaign, "from").value_or(now) || now >= NumberAt(campaign, "until").value_or(INT64_MAX))
            continue;

        const Dictionary progress = Progress(player, std::string(name));
        if (const auto limit = NumberAt(campaign, "limit"); limit && *NumberAt(progress, "completions") >= *limit)
            continue;
        const int64_t cooldown = NumberAt(campaign, "cooldown").value_or(0) * 1000;
        if (const auto started = NumberAt(progress, "started"); started && now < *started + cooldown)
            continue;

        Offer offer{std::string(name), campaign, NumberAt(campaign, "until")};
        if (const auto lasts = NumberAt(campaign, "lasts")) {
            const int64_t since = NumberAt(progress, "since").value_or(now), length = *lasts * 1000;
            if (now >= since + length)
                continue;
            Begin(player, std::string(name), since);
            offer.end = std::min(since + length, offer.end.value_or(INT64_MAX));
        }
        offers.push_back(std::move(offer));
    }
    std::ranges::stable_sort(offers, {},
                             [](const Offer &offer) { return NumberAt(offer.campaign, "order").value_or(0); });
    return offers;
}

void Campaigns::Begin(const std::string &player, const std::string &campaign, int64_t since) {
    database.Run("INSERT INTO campaigns VALUES(?, ?, ?, NULL, 0) ON CONFLICT DO UPDATE SET since = excluded.since",
                 {player, campaign, since});
}

bool Campaigns::IsNewReport(const std::string &player, const std::string &report) {
    if (database.Row("SELECT 1 FROM campaignReports WHERE player = ? AND report = ?", {player, report}))
        return false;
    database.Run("INSERT INTO campaignReports VALUES(?, ?)", {player, report});
    return true;
}

void Campaigns::CountStart(const std::string &player, const std::string &campaign, const std::string &report) {
    if (IsNewReport(player, report))
        database.Run("INSERT INTO campaigns VALUES(?, ?, NULL, ?, 0)"
                     " ON CONFLICT DO UPDATE SET started = excluded.started",
                     {player, campaign, frame.Now().UnixMilliseconds()});
}

void Campaigns::CountCompletion(const std::string &player, const std::string &campaign, const std::string &report) {
    if (IsNewReport(player, report))
        database.Run("INSERT INTO campaigns VALUES(?, ?, NULL, NULL, 1)"
                     " ON CONFLICT DO UPDATE SET completions = completions + 1",
                     {player, campaign});
}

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
