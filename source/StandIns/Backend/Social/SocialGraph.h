#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Who is whose friend. Friendship is mutual. The seed gives its people their first friends.
//
// Each player has one record, stored as clients get it. Its "updatedAt" rises with every change. Some requests must
// send it back as "cas", and are refused if the record has changed meanwhile.
class SocialGraph : public Service {
public:
    static constexpr size_t MostFriends = 500;

    struct Invitation {
        std::string id;
        std::string channel;
        DateTime at;
    };

    explicit SocialGraph(Frame &frame);

    bool AreFriends(std::string_view player, std::string_view other);
    // In the order in which they became friends.
    std::vector<std::string> FriendsOf(std::string_view player);

private:
    // The records of the caller and of the player whom he names.
    struct Pair {
        Dictionary mine;
        Dictionary theirs;
    };
    using Change = std::function<void(const std::string &caller, const Request &request)>;
    using PairChange = std::function<void(const Pair &pair, const Request &request)>;

    // Let `change` handle the requests with this method and path, and answer them with the caller's record. In requests
    // of OnPair, the id of the other player follows the path.
    void On(std::string_view method, const std::string &path, Change change);
    void OnPair(std::string_view method, const std::string &path, PairChange change);

    Dictionary RecordOf(std::string_view player);
    Dictionary FirstRecordOf(std::string_view player);
    void Store(const Dictionary &record);
    bool IsPlayer(std::string_view player);
    void ChangePair(const std::string &caller, const std::string &other,
                    const std::function<void(const Pair &)> &change);
    Dictionary RecordAtVersion(const std::string &caller, const Dictionary &body);

    void Replace(const std::string &caller, const Request &request);
    void UpdateData(const std::string &caller, const Request &request);
    void UpdateRank(const std::string &caller, const Request &request);
    void RemoveFriends(const std::string &caller, const Request &request);
    void Populate(const std::string &caller, const Request &request);
    Answer Delete(const Request &request);

    void Invite(const Pair &pair, const Request &request);
    // Makes friends of the pair: the first player accepts an invitation of the second.
    void Accept(const Pair &pair, const Invitation &invitation);
    Invitation InvitationIn(const Request &request);
    void LetNewcomersIn(const std::string &inviter);
};

}
