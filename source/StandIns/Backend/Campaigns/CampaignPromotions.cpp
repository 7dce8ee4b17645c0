/*
 * Gives a campaign manager every campaign that has a promotion, together with the player's
 * progress, and takes its reports of showings and completions. Check only reads, while Seen and
 * Completed write through Campaigns, which holds the starts, clocks and counts and drops repeated
 * reports. The table promotionsSeen adds one row for each showing, from which Check counts the
 * total. A completion is tied to the last start, so a new showing has to be counted before another
 * completion can be.
 */
#include "StandIns/Backend/Campaigns/CampaignPromotions.h"

#include "Foundation/Conversion.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>

namespace StandIns {

CampaignPromotions::CampaignPromotions(Frame &frame) : Service(frame), campaigns(frame.Get<Campaigns>()) {
    database.Define("CREATE TABLE IF NOT EXISTS promotionsSeen(player TEXT, campaign TEXT, ts INTEGER,"
                    " PRIMARY KEY(player, campaign, ts))");
    const std::string player = "/crm/v2/{game}/{player}/";
    frame.OnPath("GET", player + "check",
                 [this](const Request &request) { return Check(request.arguments.at("player")); });
    frame.OnPath("POST", player + "seen", [this](const Request &request) { return Seen(request); });
    frame.OnPath("POST", player + "completed", [this](const Request &request) { return Completed(request); });
}

Dictionary CampaignPromotions::EventOf(const Campaigns::Campaign &campaign, const Dictionary &progress) const {
    // Fill builds a new dictionary, so the fields set below don't change the promotion that
    // Campaigns holds for all players.
    const Dictionary event = campaigns.Fill(campaign.promotion).AsDictionary();
    // The search can't fail, since the seed is refused if a promotion names an older popup that
    // doesn't exist.
    event.Set("popup", campaigns.Fill(campaigns.OlderPopups().find(event["popup"].AsText())->second));
    // Every promotion gets a cooldown, since without one the client doesn't report every showing.
    event.Set("cooldown", campaign.cooldown);
    for (const auto &[key, own] :
         {std::pair("startTime", campaign.from), {"endTime", campaign.until}, {"completes", campaign.limit}})
        if (own)
            event.Set(key, *own);
    // Before the clock runs, the client gets the length, afterwards the fixed end: with `lasts`
    // 3600000 and "since" 1800000000000, "ts" becomes 1800003600000.
    if (campaign.lasts) {
        if (progress["since"].IsNull())
            event.Set("runTime", *campaign.lasts);
        else
            event.Set("ts", Convert<int64_t>(progress["since"]) + *campaign.lasts);
    }
    return event;
}

Answer CampaignPromotions::Check(const std::string &player) {
    const Dictionary events, triggers, total, cooldowns, completes;
    std::vector<std::pair<int64_t, std::string>> names;
    for (const auto &[name, campaign] : campaigns.All())
        if (campaign.promotion)
            names.emplace_back(campaign.order, name);
    // Sorts by order and, where that is equal, by name. The lists under the triggers below are
    // filled in this sequence.
    std::ranges::sort(names);
    for (const auto &[order, name] : names) {
        const Campaigns::Campaign &campaign = campaigns.All().at(name);
        const Dictionary progress = campaigns.Progress(player, name);
        events.Set(name, EventOf(campaign, progress));
        for (const std::string &trigger : campaign.triggers) {
            if (!triggers.Has(trigger))
                triggers.Set(trigger, Dictionary{{"type", "seq"}, {"events", List()}});
            triggers[trigger].AsDictionary()["events"].AsList().Add(name);
        }
        const Value seen =
            database.Cell("SELECT COUNT(*) FROM promotionsSeen WHERE player = ? AND campaign = ?", {player, name});
        total.Set(name, seen);
        // This is the number of completions so far; the field "completes" of the event is the
        // limit. Likewise "cooldowns" holds the time of the last start, and the event's "cooldown"
        // a duration.
        completes.Set(name, progress["completions"]);
        if (!progress["started"].IsNull())
            cooldowns.Set(name, progress["started"]);
    }
    const Dictionary user{{"total", total}, {"cooldowns", cooldowns}, {"completes", completes}};
    return Answer::OfJson(Dictionary{{"user", user}, {"events", events}, {"triggers", triggers}});
}

Answer CampaignPromotions::Seen(const Request &request) {
    const Dictionary body = request.JsonBody();
    const std::string &player = request.arguments.at("player"), campaign = RequiredText(body, "id");
    const auto ts = Convert<int64_t>(body["ts"]);
    // The primary key contains the time of the showing, so a report that is sent again adds no row
    // and leaves the total as it is.
    database.Run("INSERT OR IGNORE INTO promotionsSeen VALUES(?, ?, ?)", {player, campaign, ts});
    campaigns.CountStart(player, campaign, Format("seen/{0}/{1}", campaign, ts));
    // Only the first showing with a timer starts the clock; a later one must not extend it.
    // CountStart may already have made the row, but leaves "since" null in it.
    if (ValueAt(body, "hasTimer") == Value(true) && campaigns.Progress(player, campaign)["since"].IsNull())
        campaigns.Begin(player, campaign, ts);
    return Answer::OfJson(Dictionary());
}

// Counts at most one completion after each start of the campaign, since a report that is sent again looks like a new
// one.
Answer CampaignPromotions::Completed(const Request &request) {
    const std::string &player = request.arguments.at("player"), campaign = RequiredText(request.JsonBody(), "id");
    // The last start is part of the report's key. A second completion with the same start yields
    // the same key and is dropped, until CountStart stores a new time.
    const Value started = campaigns.Progress(player, campaign)["started"];
    campaigns.CountCompletion(player, campaign, Format("completed/{0}/{1}", campaign, Convert<std::string>(started)));
    return Answer::OfJson(Dictionary());
}

BACKEND_SERVICE(CampaignPromotions)

}
