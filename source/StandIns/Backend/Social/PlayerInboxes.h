#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The inbox service, which keeps messages between players until they are deleted or expire. Players can send team
// rewards only within their team, and anything else only to friends.
class PlayerInboxes : public Service {
public:
    explicit PlayerInboxes(Frame &frame);

    // Checks an entry of the seed's player-inbox/, and returns it in the form that Deliver takes.
    static Dictionary GiftFrom(const Seed &seed, const Value &entry);

    // Delivers a message between any two players. It has "dataType", "ttl" in seconds and "data". Returns its id.
    std::string Deliver(std::string_view sender, std::string_view recipient, const Dictionary &message);
    // Returns the messages in the form that the game receives, the oldest first.
    List MessagesOf(std::string_view player);
    void Remove(std::string_view player, std::string_view id);

private:
    // Returns the caller. Refuses a request whose path names another player.
    std::string Owner(const Request &request);
    bool MayWrite(std::string_view sender, std::string_view recipient, std::string_view dataType);
    void DeliverSeed(std::string_view player);
    Dictionary Find(std::string_view player, std::string_view id);

    Answer Create(const Request &request);
    Answer Update(const Request &request);
    Answer DeleteBatch(const Request &request);

    // The messages that every player gets once from "admin", by their names.
    const std::map<std::string, Dictionary, std::less<>> seeded;
};

}
