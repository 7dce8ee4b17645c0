/*
 * Tells devices which campaign actions to show at a trigger, and counts what they report about
 * them. Check() asks Campaigns for the fitting offers and turns each into an action with its id,
 * end and popup filled in. The device later sends that id back to Report(), which derives the
 * campaign's name from it, so both must agree on how ids are formed. Both go through
 * PlayerBehind(), so that offers and counts belong to the same player.
 */
#include "StandIns/Backend/Campaigns/CampaignActions.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// The end of a linked action's id. A map badge is an action, too, and a tap on it starts its linked action. The
// campaign counts only the linked action's starts and completions.
static constexpr std::string_view linkedSuffix = ".linked";

CampaignActions::CampaignActions(Frame &frame) : Service(frame), campaigns(frame.Get<Campaigns>()) {
    const std::string device = "/crm/devices/{device}";
    // Neither this handler nor the one for assets looks at the request: there is one set of files
    // for all devices.
    frame.OnPath("POST", device + "/init", [this](const Request &) {
        return Answer::OfJson(Dictionary{{"assetBundleId", campaigns.FilesId()}});
    });
    frame.OnPath("POST", device + "/triggers/{trigger}/check",
                 [this](const Request &request) { return Check(request); });
    frame.OnPath("POST", device + "/events/{event}/{word}", [this](const Request &request) { return Report(request); });
    frame.OnPath("GET", "/crm/assets/{bundle}",
                 [this](const Request &) { return Answer::OfJson(Dictionary{{"assets", campaigns.Files()}}); });
}

// Returns the popup of an action. Its countdowns run to the campaign's end, and its prices are those of the action's
// product.
Dictionary CampaignActions::PopupOf(const std::string &name, const Dictionary &action,
                                    const Campaigns::Offer &offer) const {
    const Dictionary popup = campaigns.Fill(campaigns.Popups().at(name)).AsDictionary();
    // Needs the action's "data", which Complete() makes sure of before it calls this.
    const Value words = ValueAt(action, "words"), sku = ValueAt(action["data"].AsDictionary(), "sku");
    for (const Value &each : popup["assets"].AsList()) {
        // The element refers to the dictionary within the popup, so setting its members changes
        // the popup that is returned.
        const Dictionary element = each.AsDictionary();
        // Only an element that already has a timestamp gets the new one. It is a thousandth of the
        // end, whereas the action's "endTs" takes the end as it is: 1700000000000 becomes
        // 1700000000.
        if (offer.end && element.Has("timestamp"))
            element.Set("timestamp", *offer.end / 1000);
        if (sku.IsText() && element["type"] == Value("price"))
            element.Set("sku", sku);
        // The action's words replace texts by element id: {"title": "Hello"} changes only the
        // element with the id "title".
        const Value text = words.IsDictionary() ? ValueAt(words.AsDictionary(), element["id"].AsText()) : Value();
        if (!text.IsNull())
            element.Set("text", text);
    }
    return popup;
}

// Changes the given action itself, even though the reference is const. Data and analytics that the
// campaign brings along are kept; only missing ones are filled in.
void CampaignActions::Complete(const Dictionary &action, const std::string &id, const Campaigns::Offer &offer) const {
    action.Set("id", id);
    if (!action.Has("data"))
        action.Set("data", Dictionary());
    if (!action.Has("analytics"))
        action.Set("analytics", Dictionary{{"campaign", offer.name}});
    if (offer.end)
        action.Set("endTs", *offer.end);
    // Lets the key for going back close the popup. A badge on the map has no popup.
    if (action["type"] != Value("mapBadge"))
        action.Set("hidden_close_enabled", true);
    // Up to here "popup" is just a name, which must be found in Popups(). The whole popup takes
    // its place.
    if (const Value popup = ValueAt(action, "popup"); popup.IsText())
        action.Set("popup", PopupOf(std::string(popup.AsText()), action, offer));
}

Dictionary CampaignActions::ActionOf(const Campaigns::Offer &offer) const {
    const Dictionary action = campaigns.Fill(offer.campaign->action).AsDictionary();
    // For an offer named "spring" the action gets the id "spring" and its linked action
    // "spring.linked". Both carry the same end and, unless they have their own analytics, the same
    // campaign name.
    Complete(action, offer.name, offer);
    if (const Value linked = ValueAt(action, "linkedAction"); linked.IsDictionary())
        Complete(linked.AsDictionary(), offer.name + std::string(linkedSuffix), offer);
    return action;
}

std::string CampaignActions::PlayerBehind(const Request &request) const {
    // The "&" belongs to `device` only; `player` is a string of its own.
    const std::string &device = request.arguments.at("device"),
                      player = frame.Get<Accounts>().PlayerOf("guest", device);
    // Until a guest account is known for the device, the device's id stands in for the player.
    // Afterwards each request hands over from the device to the player before the player is used.
    if (player.empty())
        return device;
    campaigns.HandOver(device, player);
    return player;
}

Answer CampaignActions::Check(const Request &request) {
    const Value identifiers = ValueAt(request.JsonBody(), "identifiers");
    const List actions;
    for (const Campaigns::Offer &offer :
         campaigns.At(request.arguments.at("trigger"), PlayerBehind(request), identifiers.AsDictionary())) {
        // ActionOf() needs an action, so a campaign without one is left out.
        if (offer.campaign->action)
            actions.Add(ActionOf(offer));
    }
    return Answer::OfJson(Dictionary{{"assetBundleId", campaigns.FilesId()}, {"actions", actions}});
}

Answer CampaignActions::Report(const Request &request) {
    const Dictionary body = request.JsonBody();
    const std::string action = RequiredText(body, "actionId"), player = PlayerBehind(request);
    const std::string &word = request.arguments.at("word");
    // The same report sent again gives the same text, such as "e1/start/spring/1700000000000",
    // while another time or word gives a different one.
    const std::string report =
        Format("{0}/{1}/{2}/{3}", request.arguments.at("event"), word, action, Convert<int64_t>(body["ts"]));
    const bool isLinked = action.ends_with(linkedSuffix);
    const std::string campaign = action.substr(0, action.size() - (isLinked ? linkedSuffix.size() : 0));
    const auto seeded = campaigns.All().find(campaign);
    const bool isBadge =
        seeded != campaigns.All().end() && ValueAt(seeded->second.action, "linkedAction").IsDictionary();
    // A campaign with a linked action counts only ids that end in ".linked", the others only ids
    // without it. For a badge "spring", the report for "spring" is ignored and the one for
    // "spring.linked" counts for "spring". Words other than start and complete are answered but
    // not counted.
    if (isLinked == isBadge) {
        if (word == "start")
            campaigns.CountStart(player, campaign, report);
        else if (word == "complete")
            campaigns.CountCompletion(player, campaign, report);
    }
    return Answer::OfJson(Dictionary{{"assetBundleId", campaigns.FilesId()}});
}

BACKEND_SERVICE(CampaignActions)

}
