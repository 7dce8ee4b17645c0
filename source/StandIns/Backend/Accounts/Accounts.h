#pragma once

#include "Foundation/Bytes.h"
#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The account service. It knows which player an identity belongs to, and issues the tokens by which the other services
// know their caller.
//
// An identity is the id of a device or of an account elsewhere, together with its kind, such as "guest" or "facebook"
// (IDENTITY_KINDS). The player ids here are this service's own, not the client ids of the service Players.
class Accounts : public Service {
public:
    static constexpr int64_t AccessSeconds = 3600;
    static constexpr int64_t RefreshSeconds = 30 * 24 * 3600;

    explicit Accounts(Frame &frame);

    // The player whose token the request bears. Without a valid one the request is refused with 401.
    std::string Caller(const Request &request);
    // The secret with which the game signs the ids of its device, in Base64. It is chosen at random at the first start.
    std::string SharedSecret();
    void SetSharedSecret(std::string_view secret);

    bool Knows(std::string_view player);
    // Empty for an identity that is nobody's.
    std::string PlayerOf(std::string_view kind, std::string_view id);
    std::vector<std::string> IdsOf(std::string_view player, std::string_view kind);
    // Whether the player has an account elsewhere, and not only devices.
    bool IsConnected(std::string_view player);
    // Gives the identity to this player, even if it was another player's.
    void Link(std::string_view player, std::string_view kind, std::string_view id);
    std::string AccessToken(std::string_view player);

    // A way to log in, and how its requests prove the identity.
    struct Provider;

private:
    Answer Login(const Provider &provider, const Request &request);
    Answer Refresh(const Request &request);
    Answer LinkCaller(const Provider &provider, const Request &request);
    Answer Unlink(const std::string &player, std::string_view kind, std::string_view id);
    Answer LookUpAccounts(const Request &request);
    Answer LookUpPlayers(const Request &request);

    void SeedPeople();
    // The id that the credentials prove. Invalid credentials are refused with 400.
    std::string ProvenId(const Provider &provider, const Dictionary &credentials);
    std::string PlayerOfToken(std::string_view token, std::string_view audience);
    Dictionary Claims(std::string_view player, std::string_view audience, int64_t seconds);
    Bytes KeptSecret(std::string_view name);
};

}
