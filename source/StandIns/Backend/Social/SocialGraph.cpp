#include "StandIns/Backend/Social/SocialGraph.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/Newcomers.h"
#include "StandIns/Backend/Social/SocialRequests.h"

#include "Foundation/Conversion.h"

namespace StandIns {

namespace {

std::string OwnerOf(const Dictionary &record) { return RequiredText(record, "id"); }

bool Lists(const Dictionary &record, std::string_view list, std::string_view player) {
    const List ids = record[list].AsList();
    return std::ranges::any_of(ids.Items(), [&](const Value &id) { return id.AsText() == player; });
}

void Enlist(const Dictionary &record, std::string_view list, std::string_view player) {
    if (!Lists(record, list, player))
        record[list].AsList().Add(player);
}

void Delist(const Dictionary &record, std::string_view list, std::string_view player) {
    const List ids = record[list].AsList();
    for (size_t index = ids.Count(); index-- > 0;)
        if (ids[index].AsText() == player)
            ids.RemoveAt(index);
}

bool EitherLists(const Dictionary &one, const Dictionary &other, std::string_view list) {
    return Lists(one, list, OwnerOf(other)) || Lists(other, list, OwnerOf(one));
}

bool HasRoomFor(const Dictionary &record, const Dictionary &other) {
    return record["friends"].AsList().Count() < SocialGraph::MostFriends || Lists(record, "friends", OwnerOf(other));
}

void RequireUnblocked(const Dictionary &one, const Dictionary &other) {
    if (EitherLists(one, other, "blocked"))
        throw SocialRefusal(403, "One of the two has blocked the other");
}

void Befriend(const Dictionary &one, const Dictionary &other) {
    RequireUnblocked(one, other);
    for (const auto &[record, newFriend] : {std::pair(one, other), std::pair(other, one)}) {
        if (!HasRoomFor(record, newFriend))
            throw SocialRefusal(409, "There is no room for another friend");
        Enlist(record, "friends", OwnerOf(newFriend));
        Delist(record, "unfriended", OwnerOf(newFriend));
    }
}

void Unfriend(const Dictionary &remover, const Dictionary &removed) {
    if (Lists(remover, "friends", OwnerOf(removed)))
        Enlist(remover, "unfriended", OwnerOf(removed));
    Delist(remover, "friends", OwnerOf(removed));
    Delist(removed, "friends", OwnerOf(remover));
}

Dictionary InviteIn(const Dictionary &record, std::string_view map, const Dictionary &other) {
    const Value invite = ValueAt(record[map].AsDictionary(), OwnerOf(other));
    return invite.IsNull() ? Dictionary(nullptr) : invite.AsDictionary();
}

bool WasAccepted(const Dictionary &sender, const Dictionary &receiver) {
    return bool(InviteIn(sender, "invitesAccepted", receiver));
}

// Drops the invitation unless it was accepted. An accepted one stays, since it tells how the two became friends.
void DropOpenInvite(const Dictionary &sender, const Dictionary &receiver) {
    if (WasAccepted(sender, receiver))
        return;
    sender["invitesSent"].AsDictionary().Remove(OwnerOf(receiver));
    receiver["invitesReceived"].AsDictionary().Remove(OwnerOf(sender));
}

void Block(const Dictionary &blocker, const Dictionary &blocked) {
    Unfriend(blocker, blocked);
    DropOpenInvite(blocker, blocked);
    DropOpenInvite(blocked, blocker);
    Enlist(blocker, "blocked", OwnerOf(blocked));
}

Dictionary BlankRecord(std::string_view player, int64_t now) {
    return {{"id", player},
            {"friends", List()},
            {"unfriended", List()},
            {"blocked", List()},
            {"invitesSent", Dictionary()},
            {"invitesReceived", Dictionary()},
            {"invitesAccepted", Dictionary()},
            {"rank", Dictionary()},
            {"data", Dictionary()},
            {"createdAt", now},
            {"updatedAt", now}};
}

}

SocialGraph::SocialGraph(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS socialRecords(player TEXT PRIMARY KEY, record JSON)");
    On("GET", "me", [](const std::string &, const Request &) {});
    On("PATCH", "me", std::bind_front(&SocialGraph::Replace, this));
    frame.OnPath("DELETE", "/socialgraph/v1/me", std::bind_front(&SocialGraph::Delete, this));
    On("POST", "update", std::bind_front(&SocialGraph::UpdateData, this));
    On("POST", "rank", std::bind_front(&SocialGraph::UpdateRank, this));
    On("POST", "removeFriends", std::bind_front(&SocialGraph::RemoveFriends, this));
    On("POST", "populate", std::bind_front(&SocialGraph::Populate, this));

    OnPair("PUT", "friend", [](const Pair &pair, const Request &) { Befriend(pair.mine, pair.theirs); });
    OnPair("DELETE", "friend", [](const Pair &pair, const Request &) { Unfriend(pair.mine, pair.theirs); });
    OnPair("PUT", "invite", std::bind_front(&SocialGraph::Invite, this));
    OnPair("POST", "invite", [this](const Pair &pair, const Request &request) { Accept(pair, InvitationIn(request)); });
    OnPair("DELETE", "invite", [](const Pair &pair, const Request &) { DropOpenInvite(pair.mine, pair.theirs); });
    OnPair("DELETE", "reject", [](const Pair &pair, const Request &) { DropOpenInvite(pair.theirs, pair.mine); });
    OnPair("PUT", "block", [](const Pair &pair, const Request &) { Block(pair.mine, pair.theirs); });
    OnPair("DELETE", "block",
           [](const Pair &pair, const Request &) { Delist(pair.mine, "blocked", OwnerOf(pair.theirs)); });
}

void SocialGraph::On(std::string_view method, const std::string &path, Change change) {
    frame.OnPath(method, "/socialgraph/v1/" + path, [this, change = std::move(change)](const Request &request) {
        const std::string caller = frame.Get<Accounts>().Caller(request);
        LetNewcomersIn(caller);
        change(caller, request);
        return Answer::OfJson(RecordOf(caller));
    });
}

void SocialGraph::OnPair(std::string_view method, const std::string &path, PairChange change) {
    On(method, path + "/{id}", [this, change = std::move(change)](const std::string &caller, const Request &request) {
        const std::string &other = request.arguments.at("id");
        if (other == caller)
            throw SocialRefusal(400, "That is the caller");
        if (!IsPlayer(other))
            throw SocialRefusal(404, "There is no such player");
        ChangePair(caller, other, [&](const Pair &pair) { change(pair, request); });
    });
}

// --- Records ---

bool SocialGraph::AreFriends(std::string_view player, std::string_view other) {
    return Lists(RecordOf(player), "friends", other);
}

std::vector<std::string> SocialGraph::FriendsOf(std::string_view player) {
    std::vector<std::string> friends;
    for (const Value &id : RecordOf(player)["friends"].AsList())
        friends.emplace_back(id.AsText());
    return friends;
}

Dictionary SocialGraph::RecordOf(std::string_view player) {
    const Value stored = database.Cell("SELECT record FROM socialRecords WHERE player = ?", {player});
    return stored.IsNull() ? FirstRecordOf(player) : stored.AsDictionary();
}

Dictionary SocialGraph::FirstRecordOf(std::string_view player) {
    const Dictionary record = BlankRecord(player, frame.FirstStart().UnixMilliseconds());
    for (const People::Person &person : frame.Get<People>().SignIns()) {
        for (const std::string &id : person.friends) {
            if (!person.id.empty() && (player == person.id || player == id))
                Enlist(record, "friends", player == id ? person.id : id);
        }
    }
    return record;
}

void SocialGraph::Store(const Dictionary &record) {
    record.Set("updatedAt", std::max(frame.Now().UnixMilliseconds(), Convert<int64_t>(record["updatedAt"]) + 1));
    database.Run("REPLACE INTO socialRecords VALUES(?, ?)", {OwnerOf(record), record});
}

bool SocialGraph::IsPlayer(std::string_view player) {
    return frame.Get<People>().Find(player) || frame.Get<Accounts>().Knows(player) ||
           database.Row("SELECT player FROM socialRecords WHERE player = ?", {player});
}

void SocialGraph::ChangePair(const std::string &caller, const std::string &other,
                             const std::function<void(const Pair &)> &change) {
    const Pair pair{RecordOf(caller), RecordOf(other)};
    change(pair);
    Store(pair.mine);
    Store(pair.theirs);
}

Dictionary SocialGraph::RecordAtVersion(const std::string &caller, const Dictionary &body) {
    const Dictionary record = RecordOf(caller);
    if (Convert<int64_t>(ValueAt(body, "cas")) != Convert<int64_t>(record["updatedAt"]))
        throw SocialRefusal(409, "The record has changed meanwhile");
    return record;
}

// --- Requests ---

// Replaces only those parts of the record that concern no other player.
void SocialGraph::Replace(const std::string &caller, const Request &request) {
    const Dictionary record = RecordOf(caller), given = BoundedBody(request);
    for (const std::string_view key : {"rank", "data"})
        if (const Value value = ValueAt(given, key); !value.IsNull())
            record.Set(key, value.AsDictionary());
    Store(record);
}

void SocialGraph::UpdateData(const std::string &caller, const Request &request) {
    const Dictionary body = BoundedBody(request), record = RecordAtVersion(caller, body);
    record.Set("data", ValueAt(body, "data").AsDictionary());
    Store(record);
}

void SocialGraph::UpdateRank(const std::string &caller, const Request &request) {
    const Dictionary body = BoundedBody(request), record = RecordAtVersion(caller, body);
    const std::string ranked = RequiredText(body, "playerId");
    if (!IsPlayer(ranked))
        throw SocialRefusal(404, "There is no such player");
    record["rank"].AsDictionary().Set(ranked, Convert<int64_t>(ValueAt(body, "rank")));
    Store(record);
}

void SocialGraph::RemoveFriends(const std::string &caller, const Request &request) {
    for (const std::string &other : IdsInBody(request))
        if (AreFriends(caller, other))
            ChangePair(caller, other, [](const Pair &pair) { Unfriend(pair.mine, pair.theirs); });
}

// Makes friends of the caller and the players with these ids of the social network, unless one of the two has removed
// or blocked the other.
void SocialGraph::Populate(const std::string &caller, const Request &request) {
    const std::vector<People::Person> &madeUp = frame.Get<People>().Players();
    for (const std::string &account : IdsInBody(request)) {
        std::string other = frame.Get<Accounts>().PlayerOf("facebook", account);
        if (const auto person = std::ranges::find(madeUp, account, &People::Person::account);
            other.empty() && person != madeUp.end())
            other = person->id;
        if (other.empty() || other == caller)
            continue;
        const Dictionary mine = RecordOf(caller), theirs = RecordOf(other);
        const auto isListed = [&](std::string_view list) { return EitherLists(mine, theirs, list); };
        if (isListed("friends") || isListed("unfriended") || isListed("blocked") || !HasRoomFor(mine, theirs) ||
            !HasRoomFor(theirs, mine))
            continue;
        ChangePair(caller, other, [](const Pair &pair) { Befriend(pair.mine, pair.theirs); });
    }
}

// Stores a blank record, since a player without a record gets the friends with whom he started.
Answer SocialGraph::Delete(const Request &request) {
    const std::string caller = frame.Get<Accounts>().Caller(request);
    for (const std::string &other : FriendsOf(caller))
        ChangePair(caller, other, [](const Pair &pair) { Unfriend(pair.mine, pair.theirs); });
    const Dictionary blank = BlankRecord(caller, frame.Now().UnixMilliseconds());
    blank.Set("updatedAt", RecordOf(caller)["updatedAt"]);
    Store(blank);
    return Answer::OfJson(true);
}

// --- Invitations ---

SocialGraph::Invitation SocialGraph::InvitationIn(const Request &request) {
    const Dictionary body = BoundedBody(request);
    const Invitation invitation{RequiredText(body, "inviteId"), RequiredText(body, "channel"), frame.Now()};
    if (invitation.id.size() > 100 || invitation.channel.size() > 100)
        throw SocialRefusal(400, "The id or the channel is too long");
    return invitation;
}

static Dictionary InviteRecord(const SocialGraph::Invitation &invitation, const Dictionary &other, bool isAccepted) {
    const int64_t at = invitation.at.UnixMilliseconds();
    return {{"inviteId", invitation.id}, {"playerId", OwnerOf(other)},
            {"accepted", isAccepted},    {"channel", invitation.channel},
            {"createdAt", at},           {"updatedAt", at}};
}

void SocialGraph::Invite(const Pair &pair, const Request &request) {
    RequireUnblocked(pair.mine, pair.theirs);
    if (WasAccepted(pair.mine, pair.theirs))
        return;
    const Invitation sent = InvitationIn(request);
    pair.mine["invitesSent"].AsDictionary().Set(OwnerOf(pair.theirs), InviteRecord(sent, pair.theirs, false));
    pair.theirs["invitesReceived"].AsDictionary().Set(OwnerOf(pair.mine), InviteRecord(sent, pair.mine, false));
}

// Makes friends of the two. Also records the invitation as accepted, unless an earlier one was. An invitation by link
// is recorded only now, since it names no recipient.
void SocialGraph::Accept(const Pair &pair, const Invitation &invitation) {
    Befriend(pair.mine, pair.theirs);
    if (WasAccepted(pair.theirs, pair.mine))
        return;
    pair.mine["invitesReceived"].AsDictionary().Set(OwnerOf(pair.theirs), InviteRecord(invitation, pair.theirs, true));
    pair.theirs["invitesAccepted"].AsDictionary().Set(OwnerOf(pair.mine), InviteRecord(invitation, pair.mine, true));
    pair.theirs["invitesSent"].AsDictionary().Remove(OwnerOf(pair.mine));
}

void SocialGraph::LetNewcomersIn(const std::string &inviter) {
    for (const Newcomers::Arrival &arrival : frame.Get<Newcomers>().TakeArrivals(inviter)) {
        if (FriendsOf(inviter).size() >= MostFriends)
            return;
        ChangePair(arrival.player, inviter,
                   [&](const Pair &pair) { Accept(pair, {arrival.inviteId, "deeplink_install", arrival.at}); });
    }
}

BACKEND_SERVICE(SocialGraph)

}
