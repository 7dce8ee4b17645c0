#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Requests for choosing between a player's own state and the one shared under a social id:
//     "mvcc.get" {socialId}                {"state": the shared state}
//     "mvcc.set" {socialId}                copies the shared state over the caller's
//     "mvcc.disconnect" {socialId}         removes the shared state; its players go on with copies of their own
//     "mvcc.get.fb.social.id" {clientId}   {"socialId": the social id of this player}
//     POST /gs/<game id>/migration/social  moves the shared state to another social id that has none
class SocialStates : public Service {
public:
    explicit SocialStates(Frame &frame);

private:
    Dictionary TreeAskedFor(const Call &call);
    Dictionary Disconnect(const Call &call);
    Dictionary SocialIdOfClient(const Call &call);
    Answer Migrate(const Request &request);
};

}
