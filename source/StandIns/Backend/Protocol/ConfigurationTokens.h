#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The live configuration in the second form of its protocol. A client holds a base, an archive of roots, and is told a
// token, which stands for a version of the configuration: out of band ("c2") until it acknowledges it, or when it
// polls. For the token it fetches the transforms that lead there from its base, and for a whitelist those that lead on
// to what only this player has. The paths lie below /1/dev/. Only roots that are dictionaries take part.
class ConfigurationTokens : public Service {
public:
    struct Base {
        // As a descriptor's "config.baseID" names it.
        std::string id;
        std::string archive;
    };

    explicit ConfigurationTokens(Frame &frame);

    // For a client to ship. It becomes the current one; without any, that is the configuration as it is first asked
    // for.
    Base AddBase(const Dictionary &roots);
    // The changes are a delta, such as [["game.lives", 9]]. None takes the player off the whitelist.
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
