#pragma once

#include "Foundation/Value.h"

#include <string_view>

namespace gs {
class Client;
}

namespace Tarrowby {

// What a guest has left of the goods that he has bought with money, recorded for the game that he switches to. The
// record stays on this machine until that game's state has come, so wherever the program ends, the next start finds
// either the record or the goods.
struct PaidGoods {
    // Records the goods in `state` for the player who goes on with another game. The guest's id is empty if nobody can
    // be that guest again. The player's id is empty before the first login: then whoever logs in gets the goods. `lost`
    // is for a device with two games: it is the state of the one that ends, whose goods are recorded, too.
    static void Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state,
                     const Dictionary &lost = nullptr);
    // Updates the record when the guest becomes the player: he may have bought or spent something since.
    static void KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state);
    static void Drop();
    // Drops the record of a guest who has not switched to another player after all.
    static void DropThoseOf(std::string_view guestId);
    static bool AreKeptFor(std::string_view playerId);
    // The client must have this player's state by now.
    static void HandOver(gs::Client &client);
};

}
