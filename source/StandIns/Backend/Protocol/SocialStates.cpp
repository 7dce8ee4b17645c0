/*
 * Answers requests to read, copy, remove or move the state kept under a social id. It holds no
 * data itself: the handlers check the request against PlayerStates and then make the change there.
 * The operations signal failure by throwing OperationRefusal, while Migrate() has a path and an
 * answer format of its own.
 */
#include "StandIns/Backend/Protocol/SocialStates.h"

#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// "s" is true even if nothing was moved; only "migrationResult" tells the two cases apart.
static Answer MigrationAnswer(bool hasMigrated, std::string_view message) {
    return Answer::OfJson(Dictionary{{"s", true}, {"r", Dictionary{{"migrationResult", hasMigrated}, {"m", message}}}});
}

SocialStates::SocialStates(Frame &frame) : Service(frame) {
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnOperation("mvcc.get", [this](const Call &call) { return Dictionary{{"state", TreeAskedFor(call)}}; });
    gateway.OnOperation("mvcc.set", [this, &frame](const Call &call) {
        // TreeAskedFor() throws before Replace() is called, so the caller's tree stays as it is if
        // the social id has no state.
        frame.Get<PlayerStates>().Replace(call.player, TreeAskedFor(call));
        return Dictionary();
    });
    gateway.OnOperation("mvcc.disconnect", std::bind_front(&SocialStates::Disconnect, this));
    gateway.OnOperation("mvcc.get.fb.social.id", std::bind_front(&SocialStates::SocialIdOfClient, this));
    frame.OnPath("POST", "/gs/{game}/migration/social", std::bind_front(&SocialStates::Migrate, this));
}

Dictionary SocialStates::TreeAskedFor(const Call &call) {
    const Dictionary tree = frame.Get<PlayerStates>().SocialTree(RequiredText(call.parameters, "socialId"));
    if (!tree)
        throw OperationRefusal(404, "The social id has no state");
    return tree;
}

// Removes the social id's state, if there is one. The players who used it go on with copies of their own.
Dictionary SocialStates::Disconnect(const Call &call) {
    PlayerStates &states = frame.Get<PlayerStates>();
    const std::string socialId = RequiredText(call.parameters, "socialId");
    // The caller is checked only if there is a state to lose; otherwise the request succeeds for
    // anybody.
    if (states.SocialTree(socialId) && states.SocialIdOf(call.player) != socialId)
        throw OperationRefusal(403, "The social id is another player's");
    states.RemoveSocial(socialId);
    return {};
}

Dictionary SocialStates::SocialIdOfClient(const Call &call) {
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(RequiredText(call.parameters, "clientId"));
    if (socialId.empty())
        throw OperationRefusal(404, "The player has no social id");
    return {{"socialId", socialId}};
}

// Moves a social id's state, but never over another one: the request names no caller, so it may not cost anybody their
// progress.
Answer SocialStates::Migrate(const Request &request) {
    std::string from, to;
    try {
        const Dictionary body = request.JsonBody();
        from = RequiredText(body, "socialIdFrom");
        to = RequiredText(body, "playerIdTo");
    } catch (const Error &error) {
        throw Refusal(Answer::OfJson(Dictionary{{"e", Dictionary{{"s", false}, {"m", error.Message()}}}}, 400));
    }
    PlayerStates &states = frame.Get<PlayerStates>();
    const Dictionary tree = states.SocialTree(from);
    if (!tree)
        return MigrationAnswer(false, "The social id has no state");
    // This also catches equal ids, for which the removal below would delete the state just stored.
    if (states.SocialTree(to))
        return MigrationAnswer(false, "The player has a state already");
    // Storing comes first, so that an error between the two steps leaves the state under both ids
    // rather than under none.
    states.StoreSocial(to, tree);
    states.RemoveSocial(from);
    return MigrationAnswer(true, "Migrated");
}

BACKEND_SERVICE(SocialStates)

}
