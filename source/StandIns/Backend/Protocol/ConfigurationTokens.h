#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Serves the live configuration in the second form of its protocol, as named documents (roots). A client holds an
// archive of roots, its base, and gets a token, which stands for the player's version of the configuration. With both,
// it fetches the changes (transforms) that lead from its base to that version; if the player is on a whitelist, it also
// fetches his own changes.
//
// The client can poll for the token. Answers to its other requests have it, too, under the key "c2", until the client
// acknowledges it. All paths begin with /1/dev/. Only roots that are dictionaries take part.
class ConfigurationTokens : public Service {
public:
    struct Base {
        // The fingerprint of the archive. A client's API descriptor has it as "config.baseID".
        std::string id;
        std::string archive;
    };

    explicit ConfigurationTokens(Frame &frame);

    // Packs the roots into a base, an archive that clients can be shipped with, and makes it the current base. If there
    // is none yet, the first request that needs one makes it from the live configuration.
    Base AddBase(const Dictionary &roots);
    // Sets the configuration changes that only this player gets: a delta, such as [["game.lives", 9]]. Null removes
    // them.
    void SetWhitelist(std::string_view player, const List &changes);

private:
    std::string CurrentBaseId();
    std::string CurrentToken(const std::string &player);
    std::string WhitelistOf(std::string_view player, const std::string &token);
    Dictionary RootsOfBase(const std::string &id);
    Dictionary RootsOfToken(const std::string &token);

    Dictionary Announce(const Call &call);
    Answer Poll(const Request &request);
    Answer ServeBase(const std::string &id);
    Answer ServeTransforms(const Request &request);
    Answer ServeWhitelist(const Request &request);
};

}
