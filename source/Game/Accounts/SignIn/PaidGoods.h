#pragma once

#include "Foundation/Value.h"

#include <string_view>

namespace gs {
class Client;
}

namespace Tarrowby {

// What a guest has left of the goods that he has bought with money, recorded while he switches to another player's
// saved game. The record stays on this machine until that game has loaded and got the goods, so wherever the program
// ends, the next start finds either the record or the goods.
struct PaidGoods {
    // Records which paid goods `state` contains. They go to the player `playerId` or, if that is empty, to the first
    // who logs in. `guestId` is the guest who has had them so far; empty if he can't come back. `lost` is the state of
    // a second saved game that this device gives up. Its goods are recorded, too.
    static void Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state,
                     const Dictionary &lost = nullptr);
    // Records the guest's paid goods again before he switches to the other player: he may have bought or spent some.
    static void KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state);
    static void Drop();
    // Drops any record of this guest's goods. For a guest who has not switched to another player: he still has them.
    static void DropThoseOf(std::string_view guestId);
    static bool AreKeptFor(std::string_view playerId);
    // Adds the recorded goods to the client's state, which must be that of the player who gets them.
    static void HandOver(gs::Client &client);
};

}
