#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// Serves the live configuration to clients that use gs::configurationv2. Each client has an archive with some version,
// the base. It gets a token for the player's version, and with it fetches only the changes since the base.
//
// The configuration's top-level keys are called roots. Only those that hold a dictionary are served.
class ConfigurationTokens : public Service {
public:
    struct Base {
        // The fingerprint of the archive. A client's API descriptor has it as "config.baseID".
        std::string id;
        std::string archive;
    };

    explicit ConfigurationTokens(Frame &frame);

    // Makes these roots the current base, and returns the archive that clients can be shipped with. If this is never
    // called, the live configuration becomes the base when a client first needs one.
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
