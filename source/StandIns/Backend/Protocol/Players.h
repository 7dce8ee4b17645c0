#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Knows who calls. A player is named by the client id that the backend's first answer gives them.
class Players : public Service {
public:
    explicit Players(Frame &frame);

    // The player behind a request of the game-services client; a new one for a device that is not known. A request
    // without a valid identity, or with a wrong signature, is refused with 403. Once a player has proved to know the
    // shared secret, requests without this proof are refused, too.
    std::string Identify(const Request &request);

    bool Exists(std::string_view player);
    DateTime FirstSeen(std::string_view player);
    // All players, in the order of their first requests.
    std::vector<std::string> All();
    // The id of the player who was created last. Throws if there are no players.
    std::string Newest();

private:
    std::string ByCredentials(const Request &request);
    void CheckSignature(const Request &request, const std::string &player);
    void CheckProof(const Request &request, const std::string &player);
};

}
