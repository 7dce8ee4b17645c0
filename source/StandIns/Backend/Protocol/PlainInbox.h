#pragma once

#include "StandIns/Backend/Protocol/Gateway.h"

namespace StandIns {

// The older inbox. A message goes to a social id or a client id, and is read by whoever plays on that:
//     "_sm" {target, type, subject, params}          the sender is the caller, whatever "from" says
//     "_rm" {clear, offset, max, inboxOldSocialId}   {"messages": the oldest first}
//     "_dm" {ids, inboxOldSocialId}
// "inboxOldSocialId" only counts if its account is linked to the caller's player.
class PlainInbox : public Service {
public:
    static constexpr size_t MostTargets = 100;
    struct Gift {
        // Reads a gift from the content of the seed's inbox/NAME.json.
        static Gift From(const Seed &seed, const Value &entry);

        Value type;
        Value subject;
        Dictionary data;
    };

    explicit PlainInbox(Frame &frame);

    // For the seed and for tests, which may send as anybody. Returns the message's id.
    std::string Send(std::string_view from, std::string_view to, const Value &type, const Value &subject,
                     const Dictionary &data);

private:
    Dictionary OnSend(const Call &call);
    Dictionary OnRead(const Call &call);
    Dictionary OnDelete(const Call &call);
    void DeliverSeed(const std::string &socialId);
    // The client id, the social id and the old social id; the last two may be empty.
    std::array<std::string, 3> AddressesOf(const Call &call);

    // The gifts that every player with an account gets once from "admin", by their names.
    const std::map<std::string, Gift, std::less<>> seeded;
};

}
