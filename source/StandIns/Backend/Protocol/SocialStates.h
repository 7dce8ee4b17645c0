#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The requests that settle which of two states a player goes on with:
//     "mvcc.get" {socialId}                {"state": the social id's tree}
//     "mvcc.set" {socialId}                copies that tree over the caller's
//     "mvcc.disconnect" {socialId}         removes that tree; its players go on with copies of their own
//     "mvcc.get.fb.social.id" {clientId}   {"socialId": the social id of this player}
//     POST /gs/<game id>/migration/social  moves a social id's tree to another id that has none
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
