/*
 * Holds one description and one cohort per player, both as JSON trees, and exchanges them with the
 * client out of band, alongside other requests. What comes in under "h" overwrites the stored
 * description. Under "i" the client gets facts built afresh from the cohort and from Players, with
 * a version by which it can show what it already has.
 */
#include "StandIns/Backend/Protocol/ClientFacts.h"

#include "StandIns/Backend/Protocol/Players.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

ClientFacts::ClientFacts(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS descriptions(player TEXT PRIMARY KEY, tree JSON);"
                    "CREATE TABLE IF NOT EXISTS cohorts(player TEXT PRIMARY KEY, tree JSON)");
    frame.Get<Gateway>().OnOutOfBand("h", std::bind_front(&ClientFacts::TakeDescription, this));
    frame.Get<Gateway>().OnOutOfBand("i", std::bind_front(&ClientFacts::Inform, this));
}

Dictionary ClientFacts::Description(std::string_view player) {
    return database.Cell("SELECT tree FROM descriptions WHERE player = ?", {player}).AsDictionary();
}

void ClientFacts::Describe(std::string_view player, const Dictionary &description) {
    database.Run("REPLACE INTO descriptions VALUES(?, ?)", {player, description});
}

void ClientFacts::SetCohort(std::string_view player, const Dictionary &cohort) {
    database.Run("REPLACE INTO cohorts VALUES(?, ?)", {player, cohort});
}

Dictionary ClientFacts::TakeDescription(const Call &call) {
    if (!call.parameters)
        return nullptr;
    Describe(call.player, call.parameters);
    return {};
}

Dictionary ClientFacts::Inform(const Call &call) {
    if (!call.parameters)
        return nullptr;
    const Value cohort = database.Cell("SELECT tree FROM cohorts WHERE player = ?", {call.player});
    const Dictionary facts{{"clientId", call.player},
                           {"cohort", cohort.IsNull() ? Dictionary() : cohort},
                           {"installTs", frame.Get<Players>().FirstSeen(call.player).UnixMilliseconds()}};
    const int32_t version = VersionOf(facts);
    // Stays silent if "a" already names this version, unless "force" is set; a missing "a" counts
    // as 0. The version is computed from the facts themselves, so SetCohort has no counter to
    // raise.
    if (!Data::Opt<bool>(call.parameters, "force", false) && Data::Opt<int64_t>(call.parameters, "a", 0) == version)
        return nullptr;
    return {{"d", facts}, {"v", version}};
}

BACKEND_SERVICE(ClientFacts)

}
