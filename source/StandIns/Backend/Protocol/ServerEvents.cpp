/*
 * Stores numbered events until the client confirms them. Queue() takes the next number from a
 * counter that the players share; Deliver() first deletes what the caller has acknowledged, then
 * returns what Waiting() still finds. Sending deletes nothing, so an event whose answer was lost
 * goes out again.
 */
#include "StandIns/Backend/Protocol/ServerEvents.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

ServerEvents::ServerEvents(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS events(number INTEGER PRIMARY KEY, player TEXT, record JSON)");
    frame.Get<Gateway>().OnOutOfBand("e", std::bind_front(&ServerEvents::Deliver, this));
}

// Gives each event the next number. The numbers go on after a wipe, since clients drop events whose number they have
// seen before.
int32_t ServerEvents::Queue(std::string_view player, std::string_view type, const Dictionary &data) {
    const int32_t number = TryConvert<int32_t>(frame.Kept("lastEvent")).value_or(0) + 1;
    frame.Keep("lastEvent", number);
    const Dictionary record{{"t", type}, {"d", data}, {"s", number}};
    database.Run("INSERT INTO events VALUES(?, ?, ?)", {number, player, record});
    return number;
}

List ServerEvents::Waiting(std::string_view player) {
    return database.Column("SELECT record FROM events WHERE player = ? ORDER BY number", {player});
}

Dictionary ServerEvents::Deliver(const Call &call) {
    // An acknowledgement covers all earlier numbers too: with 3, 5 and 8 waiting, an "a" of 5
    // leaves only 8.
    if (call.parameters)
        database.Run("DELETE FROM events WHERE player = ? AND number <= ?",
                     {call.player, Data::Get<int64_t>(call.parameters, "a")});
    const List waiting = Waiting(call.player);
    return waiting.IsEmpty() ? nullptr : Dictionary{{"q", waiting}};
}

BACKEND_SERVICE(ServerEvents)

}
