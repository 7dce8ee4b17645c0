/*
 * Answers what a device has chosen and which privacy policy it has accepted, with a table for
 * each. Options and Policy serve both reading and writing, and both store a new device's defaults
 * at its first request, even if it only reads. The seed is read once, at construction, while a
 * published policy version is looked up at each request.
 */
#include "StandIns/Backend/Compliance/Compliance.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// Includes the type, so that equal ids of different types remain separate devices.
static std::string DeviceOf(const Request &request) {
    return request.arguments.at("idType") + ":" + request.arguments.at("id");
}

Compliance::Rules Compliance::Rules::From(const Seed &seed, const Value &entry) {
    constexpr Seed::Part parts[] = {
        {"privacyPolicyVersion", "a text"}, {"restrictions", "a list"}, {"restrictions/*", "a dictionary"}};
    const Dictionary tree = seed.CheckAll(entry, parts);
    Rules rules;
    // A key that is left out keeps the default of Rules, such as version "1".
    if (tree.Has("privacyPolicyVersion"))
        rules.policyVersion = RequiredText(tree, "privacyPolicyVersion");
    if (tree.Has("restrictions"))
        rules.restrictions = tree["restrictions"].AsList();
    return rules;
}

Compliance::Compliance(Frame &frame)
    : Service(frame),
      rules(frame.Seed().Read("compliance", std::bind_front(Rules::From, std::cref(frame.Seed()))).value_or(Rules())) {
    database.Define("CREATE TABLE IF NOT EXISTS complianceOptions(device TEXT PRIMARY KEY, options JSON);"
                    "CREATE TABLE IF NOT EXISTS acceptedPolicies(device TEXT, game TEXT, version TEXT,"
                    " PRIMARY KEY(device, game))");
    constexpr std::string_view options = "/compliance/v1/options/idType/{idType}/id/{id}";
    // Without choices, this returns the device's options as they are.
    frame.OnPath("POST", options, [this](const Request &request) { return Options(request, Dictionary()); });
    frame.OnPath("PUT", options, [this](const Request &request) {
        return Options(request, ValueAt(request.JsonBody(), "options").AsDictionary());
    });
    constexpr std::string_view policy = "/compliance/v1/privacy/games/{game}/idType/{idType}/id/{id}";
    frame.OnPath("GET", policy, [this](const Request &request) { return Policy(request, false); });
    frame.OnPath("PUT", policy, [this](const Request &request) { return Policy(request, true); });
    frame.OnPath("GET", "/compliance/v1/serverTime", [&frame](const Request &) {
        return Answer::OfJson(Dictionary{{"serverTime", frame.Now().UnixMilliseconds()}});
    });
    frame.OnPath("GET", "/compliance/v1/geoRestrictions/games/{game}",
                 [this](const Request &) { return Answer::OfJson(Dictionary{{"restrictions", rules.restrictions}}); });
}

Answer Compliance::Options(const Request &request, const Dictionary &choices) {
    const Value kept = database.Cell("SELECT options FROM complianceOptions WHERE device = ?", {DeviceOf(request)});
    const Dictionary options =
        kept.IsNull() ? Dictionary{{"DataSharing", true}, {"PrivacyPolicy", true}} : kept.AsDictionary();
    for (const auto &[option, choice] : choices) {
        // The options a device already has, at first the two defaults, are the only ones that can
        // be set. A refusal leaves before the REPLACE, so none of the request's choices is stored.
        if (!options.Find(option))
            throw Refusal(400, "There is no such option");
        options.Set(option, choice.Get<bool>());
    }
    database.Run("REPLACE INTO complianceOptions VALUES(?, ?)", {DeviceOf(request), options});
    return Answer::OfJson(Dictionary{{"options", options}});
}

Answer Compliance::Policy(const Request &request, bool isAccepting) {
    const std::string device = DeviceOf(request);
    const std::string &game = request.arguments.at("game");
    // Read anew each time, so a version from PublishPolicy counts from the next request on.
    const Value published = frame.Kept("privacyPolicyVersion");
    const Value current = published.IsNull() ? Value(rules.policyVersion) : published;
    Value accepted =
        database.Cell("SELECT version FROM acceptedPolicies WHERE device = ? AND game = ?", {device, game});
    // A device seen for the first time accepts the current version even by asking. If it accepted
    // "1" and "2" is then published, GET answers false with "1", until a PUT stores "2".
    if (isAccepting || accepted.IsNull()) {
        accepted = current;
        database.Run("REPLACE INTO acceptedPolicies VALUES(?, ?, ?)", {device, game, accepted});
    }
    return Answer::OfJson(
        Dictionary{{"privacyPolicyAccepted", accepted == current}, {"acceptedPrivacyPolicyVersion", accepted}});
}

BACKEND_SERVICE(Compliance)

}
