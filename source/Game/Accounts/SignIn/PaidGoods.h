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
    // Of this state, for the player with the other one. The guest's own id may be empty, if nobody can be him again,
    // and the player's before the first login: then they are for whoever that brings. A device that has lost its files
    // has a second game, which doesn't go on either way.
    static void Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state,
                     const Dictionary &lost = nullptr);
    // The guest is about to become the player: until now he may have bought or spent something more.
    static void KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state);
    static void Drop();
    // He has stayed who he was.
    static void DropThoseOf(std::string_view guestId);
    static bool AreKeptFor(std::string_view playerId);
    // It is this player's state that the client has now.
    static void HandOver(gs::Client &client);
};

}
