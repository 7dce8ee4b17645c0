#pragma once

#include "Foundation/Value.h"

#include <string_view>

namespace gs {
class Client;
}

namespace Tarrowby {

// What a guest has left of what he has paid for with money goes over to the game that he goes on with, once. It waits
// on this machine until that game's state has come: wherever the program is ended, the next start finds either this or
// the goods.
struct PaidGoods {
    // Of the guest's state, for the player with the other one.
    static void Keep(std::string_view playerId, const Dictionary &state, const Dictionary &other);
    static void Drop();
    static bool AreKeptFor(std::string_view playerId);
    // It is this player's state that the client has now.
    static void HandOver(gs::Client &client);
};

}
