#pragma once

#include "Foundation/Value.h"

#include <string_view>

namespace gs {
class Client;
}

namespace Tarrowby {

// What a guest has left of goods bought with money, recorded on this machine while he switches to another player's
// saved game. The record stays until that game is saved with the goods, so they aren't lost if the program ends before.
struct PaidGoods {
    // Records the paid goods in the saved games `state` and `lost` for the player `playerId`, or for whoever logs in
    // next if that is empty. `guestId` is the guest who has the goods now; if it is empty, DropThoseOf never drops the
    // record.
    static void Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state,
                     const Dictionary &lost = nullptr);
    // Updates what Keep has recorded, just before the guest switches to the player `playerId`. He may have bought or
    // spent goods meanwhile.
    static void KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state);
    static void Drop();
    // Drops the record if it is of this guest's goods. Call this when he plays on as a guest, since he still has them.
    static void DropThoseOf(std::string_view guestId);
    static bool AreKeptFor(std::string_view playerId);
    // Adds the recorded goods to the client's state, which must be that of the player who gets them.
    static void HandOver(gs::Client &client);
};

}
