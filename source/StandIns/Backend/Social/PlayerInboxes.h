#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The inbox service: messages from one player to another, until they are deleted or expire. Rewards of a team pass
// within that team; all else, such as lives, between friends.
class PlayerInboxes : public Service {
public:
    explicit PlayerInboxes(Frame &frame);

    // The seed's player-inbox/NAME.json, as Deliver takes it.
    static Dictionary GiftFrom(const Seed &seed, const Value &entry);

    // Delivers a message between any two players. It has "dataType", "ttl" in seconds and "data". Returns its id.
    std::string Deliver(std::string_view sender, std::string_view recipient, const Dictionary &message);
    // The oldest first, as they go over the wire.
    List MessagesOf(std::string_view player);
    void Remove(std::string_view player, std::string_view id);

private:
    // The caller, who must be the one of the path.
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
