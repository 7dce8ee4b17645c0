#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The live configuration in the second form of its protocol. A client holds a base, which is an archive of roots. The
// backend tells it a token, which stands for a version of the configuration: out of band ("c2") until the client
// acknowledges the token, or when the client polls. For a token, the client fetches the transforms that lead from its
// base to that version; for a whitelist, those that lead on to what only this player has. The paths lie below /1/dev/.
// Only roots that are dictionaries take part.
class ConfigurationTokens : public Service {
public:
    struct Base {
        // The base's id, as a descriptor has it in "config.baseID".
        std::string id;
        std::string archive;
    };

    explicit ConfigurationTokens(Frame &frame);

    // Adds a base for clients to ship, and makes it the current one. Without any, the current base is the configuration
    // as it is first asked for.
    Base AddBase(const Dictionary &roots);
    // The changes are a delta, such as [["game.lives", 9]]. Null takes the player off the whitelist.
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
