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

// What designers write in seconds is in milliseconds here.
Dictionary CampaignPromotions::EventOf(const std::string &name, const Dictionary &campaign,
                                       const Dictionary &progress) const {
    const Dictionary event = campaigns.Fill(campaign["promotion"]).AsDictionary();
    const Value popup = campaigns.Fill(frame.Seed().Tree("campaigns/older/" + RequiredText(event, "popup")));
    if (!popup.IsDictionary())
        throw FormatError(Format("The campaign {0} has an unknown popup", name));
    event.Set("popup", popup);
    // Only then is every showing reported.
    event.Set("cooldown", campaign.Has("cooldown") ? Convert<int64_t>(campaign["cooldown"]) * 1000 : 0);
    for (const auto &[key, own] : {std::pair("startTime", "from"), {"endTime", "until"}, {"completes", "limit"}}) {
        if (campaign.Has(own))
            event.Set(key, campaign[own]);
    }
    if (campaign.Has("lasts")) {
        const int64_t length = Convert<int64_t>(campaign["lasts"]) * 1000;
        if (progress["since"].IsNull())
            event.Set("runTime", length);
        else
            event.Set("ts", Convert<int64_t>(progress["since"]) + length);
    }
    return event;
}

Answer CampaignPromotions::Check(const std::string &player) {
    const Dictionary events, triggers, total, cooldowns, completes;
    std::vector<std::pair<int64_t, std::string>> names;
    for (const auto &[name, campaign] : campaigns.All()) {
        if (!campaign.AsDictionary().Has("promotion"))
            continue;
        const Value order = EntryOf(campaign.AsDictionary(), "order");
        names.emplace_back(order.IsNull() ? 0 : Convert<int64_t>(order), name);
    }
    std::ranges::sort(names);
    for (const auto &[order, name] : names) {
        const Dictionary campaign = campaigns.Find(name), progress = campaigns.Progress(player, name);
        events.Set(name, EventOf(name, campaign, progress));
        for (const Value &trigger : campaign["triggers"].AsList()) {
            if (!triggers.Has(trigger.AsText()))
                triggers.Set(trigger.AsText(), Dictionary{{"type", "seq"}, {"events", List()}});
            triggers[trigger.AsText()].AsDictionary()["events"].AsList().Add(name);
        }
        const Value seen =
            database.Cell("SELECT COUNT(*) FROM promotionsSeen WHERE player = ? AND campaign = ?", {player, name});
        total.Set(name, seen);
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
    database.Run("INSERT OR IGNORE INTO promotionsSeen VALUES(?, ?, ?)", {player, campaign, ts});
    campaigns.CountStart(player, campaign, Format("seen/{0}/{1}", campaign, ts));
    if (EntryOf(body, "hasTimer") == Value(true) && campaigns.Progress(player, campaign)["since"].IsNull())
        campaigns.Begin(player, campaign, ts);
    return Answer::OfJson(Dictionary());
}

// It says nothing of when. Each showing can be completed once.
Answer CampaignPromotions::Completed(const Request &request) {
    const std::string &player = request.arguments.at("player"), campaign = RequiredText(request.JsonBody(), "id");
    const Value started = campaigns.Progress(player, campaign)["started"];
    campaigns.CountCompletion(player, campaign, Format("completed/{0}/{1}", campaign, Convert<std::string>(started)));
    return Answer::OfJson(Dictionary());
}

BACKEND_SERVICE(CampaignPromotions)

}
