/*
 * Keeps a local copy of one clan's data with its version, and sends operations on that clan to the
 * backend. An operation goes through Begin or BeginAsMember to a Helper, which tests the local
 * copy for membership, rank, invitations and bans. Operations don't change the local copy
 * themselves. It changes through applyDelta when a delta follows directly on the held version, and
 * through a fetch when data is missing, versions are skipped or a delta doesn't fit. While
 * `fetching` is set, deltas and further fetches are dropped.
 */
#include "GameServices/clan/AsyncOpClan.h"

#include "Foundation/Lenient.h"
#include "Foundation/Time.h"
#include "GameServices/system/SystemServices.h"

namespace gs::clan {

using gs::data::Data;

// One operation on the clan, with the checks that come before it. The first failed check ends the operation.
class AsyncOpClan::Helper final : public async::AsyncOpHelper {
public:
    Helper(const AsyncOpClan &clan, const Success &success, const Failure &failure)
        : AsyncOpHelper(clan.manager, success, failure), cm(clan.cm), clanId(clan.clanId), copy(clan.dataObj),
          ts(ServersTime::Now().UnixMilliseconds()) {}

    // Adds the clan's id to the caller's dictionary itself, as Set works on a const Dictionary.
    // Pass one made for this call.
    void Send(std::string_view name, const Dictionary &params = Dictionary()) {
        params.Set("id", clanId);
        CallAsyncOp(name, params);
    }

    bool IsPlayer(Id user) const { return bool(Entry("players", user)); }
    bool IsLeader(Id user) const { return RankOf(user) == Rank::Leader; }
    bool IsOnlyPlayer(Id user) const { return IsPlayer(user) && DictionaryAt(copy, "players").Count() == 1; }
    bool IsInvited(Id user) const { return IsPendingWith(user, "invitedAt"); }
    bool Is(JoinPermission permission) const { return Lenient<int32_t>(copy, "joinPermission") == int32_t(permission); }

    void ensureConnected(Id user) { Ensure<NotConnectedError>(IsPlayer(user)); }
    void ensureNotConnected(Id user) { Ensure<AlreadyConnectedError>(!IsPlayer(user)); }
    void ensureNotSameUser(Id user, Id other) { Ensure<NotAllowedError>(user != other); }
    // A greater rank has a lower number.
    template <typename Refusal = NotAuthorizedError>
    void ensureGreaterOrEqualRank(Id user, Rank rank) {
        // RankOf gives Recruit for strangers as well, so membership must be tested too. For a rank
        // numbered 2, players at 1 and 2 pass and one at 3 doesn't.
        Ensure<Refusal>(IsPlayer(user) && RankOf(user) <= rank);
    }
    template <typename Refusal = NotAuthorizedError>
    void ensureLesserOrEqualRank(Id user, Rank rank) {
        Ensure<Refusal>(IsPlayer(user) && RankOf(user) >= rank);
    }
    // Equal ranks are refused. Only `user` is tested for membership: a stranger as `other` counts
    // as Recruit, so callers check that one first.
    void ensureGreaterRank(Id user, Id other) {
        Ensure<NotAllowedError>(IsPlayer(user) && RankOf(user) < RankOf(other));
    }
    void ensureOtherLeader(Id user) {
        bool isThereOne = false;
        if (const Dictionary players = DictionaryAt(copy, "players"))
            for (const auto &player : players)
                isThereOne |= player.key != user && IsLeader(player.key);
        Ensure<NotAllowedError>(isThereOne);
    }
    void ensureJoinPermission(JoinPermission permission) { Ensure<InvalidJoinPermissionError>(Is(permission)); }
    void ensureInvited(Id user) { Ensure<NotInvitedError>(IsInvited(user)); }
    void ensureNotInvited(Id user) { Ensure<AlreadyInvitedError>(!IsInvited(user)); }
    void ensureRequested(Id user) { Ensure<NotRequestedError>(IsPendingWith(user, "requestedAt")); }
    void ensureNotRequested(Id user) { Ensure<AlreadyRequestedError>(!IsPendingWith(user, "requestedAt")); }
    void ensureBanned(Id user) { Ensure<NotBannedError>(Entry("banned", user) && BannedTo(user).value_or(ts) >= ts); }
    // Without an entry the end counts as 0, which lies before ts, so the user passes. With ts
    // 1000, a ban to 1500 fails, while one to 900 has run out and passes, though its entry is
    // still in the data.
    void ensureNotBanned(Id user) { Ensure<AlreadyBannedError>(BannedTo(user).value_or(0) <= ts); }

private:
    async::APIErrorPtr MapErrorCode(const async::AsyncOpError &error) const override {
        // The manager also starts a sync for ALREADY_IN_CLAN. An answer can come after the
        // manager's end, hence the test of cm and the plain mapping as a fallback.
        return cm ? cm->mapErrorCode(error) : AsyncOpHelper::MapErrorCode(error);
    }

    Dictionary Entry(std::string_view list, Id user) const { return DictionaryAt(DictionaryAt(copy, list), user); }
    Rank RankOf(Id user) const {
        return Rank(Lenient<int32_t>(Entry("players", user), "rank").value_or(int32_t(Rank::Recruit)));
    }
    bool IsPendingWith(Id user, std::string_view key) const { return !ValueAt(Entry("pending", user), key).IsNull(); }
    std::optional<int64_t> BannedTo(Id user) const { return Lenient<int64_t>(Entry("banned", user), "bannedTo"); }

    const Ref<ClanManager> cm;
    const std::string clanId;
    const Dictionary copy;
    // When the operation began, in milliseconds of Unix time.
    const int64_t ts;
};

AsyncOpClan::AsyncOpClan(ClanManager &cm, async::AsyncOpManager &manager, system::SystemServices &sys,
                         std::string userId, std::string clanId, const Dictionary &clan)
    : cm(&cm), manager(manager), sys(sys), userId(std::move(userId)), clanId(std::move(clanId)) {
    const std::optional<int64_t> given = Lenient<int64_t>(clan, "v");
    // Both parts are needed: a version without data, as toObj writes it for a clan that has none,
    // leads to a fetch from UNKNOWN_VERSION.
    if (given && (dataObj = DictionaryAt(clan, "d")))
        version = *given;
    else
        fetchFromVersion(UNKNOWN_VERSION);
}

// --- Keeping the local copy up to date ---

void AsyncOpClan::SetUserId(const std::string &id) {
    if (std::exchange(userId, id) != id)
        RaiseChange();
}

void AsyncOpClan::fetchFromVersion(int64_t from) {
    // The flag stays set through all retries, so there is one series at a time. backOff is reset
    // here and not per retry, so that the waits grow within a series.
    if (std::exchange(fetching, true))
        return;
    backOff.Reset();
    fetchData(from, 0);
}

void AsyncOpClan::fetchData(int64_t from, int32_t retries) {
    Begin({this, [=, this](const Dictionary &answer) { OnFetched(answer, retries); }},
          {this, [=, this](const APIError &) { RetryFetch(from, retries); }})
        ->Send("clan.fetch", {{"v", from}});
}

void AsyncOpClan::OnFetched(const Dictionary &answer, int32_t retries) {
    try {
        const auto newVersion = Data::Get<int64_t>(answer, "v");
        const Value given = ValueAt(answer, "d");
        if (given.IsList())
            dataObj = Data::ApplyDelta(Value(dataObj).AsDictionary(), given.AsList());
        else
            dataObj = given.IsNull() ? nullptr : given.AsDictionary();
        version = newVersion;
    } catch (const Error &) {
        // The held data may be no fit base for the answer, so the next attempt starts from
        // UNKNOWN_VERSION. This attempt still counts towards MAX_RETRIES, so bad answers can't
        // keep it going for ever.
        return RetryFetch(UNKNOWN_VERSION, retries);
    }
    // Cleared before OnChanged, because a listener may ask for another fetch or hand in a delta,
    // and both are ignored while it is set.
    fetching = false;
    OnChanged();
}

void AsyncOpClan::RetryFetch(int64_t from, int32_t retries) {
    // With MAX_RETRIES at 5, retries 0 to 4 schedule another attempt and 5 gives up, so there are
    // six requests at most. The old data and version then stay, and a later delta that leaves a
    // gap starts a new series.
    fetching = retries < MAX_RETRIES && cm;
    if (fetching)
        sys.DelayedExecution(backOff.NextBackOff(), {this, [=, this] { fetchData(from, retries + 1); }});
}

void AsyncOpClan::applyDelta(const List &delta, int64_t newVersion) {
    // At version 7 with data loaded, a delta to 7 is ignored, one to 8 is applied, and one to 10
    // makes a fetch from 7. A delta dropped during a fetch shows up later as such a gap if the
    // answer didn't include it.
    if (fetching || version >= newVersion)
        return;
    if (!dataObj || newVersion != version + 1)
        return fetchFromVersion(version);
    try {
        dataObj = Data::ApplyDelta(dataObj, delta);
    } catch (const Error &) {
        return fetchFromVersion(UNKNOWN_VERSION);
    }
    version = newVersion;
    OnChanged();
}

void AsyncOpClan::OnChanged() {
    if (cm)
        cm->flush();
    RaiseChange();
}

Dictionary AsyncOpClan::toObj() const {
    return dataObj ? Dictionary{{"v", version}, {"d", dataObj}} : Dictionary{{"v", version}};
}

bool AsyncOpClan::connected() const { return bool(DictionaryAt(DictionaryAt(dataObj, "players"), userId)); }

// --- Operations ---

std::shared_ptr<AsyncOpClan::Helper> AsyncOpClan::Begin(const Success &success, const Failure &failure) {
    if (!cm)
        throw APIError("The clan has outlived its manager");
    return std::make_shared<Helper>(*this, success, failure);
}

std::shared_ptr<AsyncOpClan::Helper> AsyncOpClan::BeginAsMember(const Success &success, const Failure &failure) {
    const auto call = Begin(success, failure);
    call->ensureConnected(userId);
    return call;
}

void AsyncOpClan::join(const Dictionary &data, Success success, Failure failure) {
    const auto call = Begin(success, failure);
    call->ensureNotConnected(userId);
    call->ensureNotBanned(userId);
    // An invitation opens a Private clan. On a Protected one it spares the user the request;
    // without it, a request that is already pending refuses a second join.
    if (call->Is(JoinPermission::Private))
        call->ensureInvited(userId);
    if (call->Is(JoinPermission::Protected) && !call->IsInvited(userId))
        call->ensureNotRequested(userId);
    call->Send("clan.join", {{"data", data}});
}

void AsyncOpClan::leave(Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    if (!call->IsOnlyPlayer(userId) && call->IsLeader(userId))
        call->ensureOtherLeader(userId);
    call->Send("clan.leave");
}

void AsyncOpClan::accept(Id id, const Dictionary &data, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureJoinPermission(JoinPermission::Protected);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->ensureNotConnected(id);
    call->ensureRequested(id);
    call->Send("clan.accept", {{"player", id}, {"data", data}});
}

void AsyncOpClan::invite(Id id, const Dictionary &data, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->ensureNotConnected(id);
    call->ensureNotBanned(id);
    call->ensureNotInvited(id);
    call->Send("clan.invite", {{"player", id}, {"data", data}});
}

void AsyncOpClan::uninvite(Id id, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->ensureNotConnected(id);
    call->ensureInvited(id);
    call->Send("clan.uninvite", {{"player", id}});
}

void AsyncOpClan::decline(Id id, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureJoinPermission(JoinPermission::Protected);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->ensureNotConnected(id);
    call->ensureNotInvited(id);
    call->ensureRequested(id);
    call->Send("clan.decline", {{"player", id}});
}

void AsyncOpClan::promote(Id id, Rank rank, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureConnected(id);
    call->ensureNotSameUser(userId, id);
    // With ranks as numbers, a user at 1 can move a player from 3 to 2, as 3 >= 2, 1 < 3 and 1 <=
    // 2. A user at 2 can't raise that player to 1, as 2 <= 1 fails.
    call->ensureLesserOrEqualRank<NotAllowedError>(id, rank);
    call->ensureGreaterRank(userId, id);
    call->ensureGreaterOrEqualRank(userId, rank);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->Send("clan.promote", {{"player", id}, {"rank", int32_t(rank)}});
}

void AsyncOpClan::demote(Id id, Rank rank, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureConnected(id);
    call->ensureGreaterOrEqualRank<NotAllowedError>(id, rank);
    // Users may demote themselves, where outranking makes no sense, but a leader must leave
    // another leader behind. The Admin check below holds for them too.
    if (id != userId)
        call->ensureGreaterRank(userId, id);
    else if (call->IsLeader(userId))
        call->ensureOtherLeader(userId);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->Send("clan.demote", {{"player", id}, {"rank", int32_t(rank)}});
}

void AsyncOpClan::kick(Id id, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureNotSameUser(userId, id);
    call->ensureConnected(id);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->ensureGreaterRank(userId, id);
    call->Send("clan.kick", {{"player", id}});
}

void AsyncOpClan::ban(Id id, int64_t duration, const Dictionary &data, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureNotSameUser(userId, id);
    call->ensureGreaterOrEqualRank(userId, Rank::Master);
    // Strangers can be banned as well. For a player the rank decides, while for a stranger a ban
    // that still runs refuses a second one.
    if (call->IsPlayer(id))
        call->ensureGreaterRank(userId, id);
    else
        call->ensureNotBanned(id);
    call->Send("clan.ban", {{"player", id}, {"duration", duration}, {"data", data}});
}

void AsyncOpClan::unban(Id id, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    call->ensureGreaterOrEqualRank(userId, Rank::Master);
    call->ensureBanned(id);
    call->Send("clan.unban", {{"player", id}});
}

void AsyncOpClan::update(const OptionalText &id, const Dictionary &data, Success success, Failure failure) {
    const auto call = BeginAsMember(success, failure);
    // Without an id, or with the user's own, membership is enough. Another player's data takes
    // Admin rank and a strictly greater rank than that player's.
    if (id && id != userId) {
        call->ensureConnected(*id);
        call->ensureGreaterOrEqualRank(userId, Rank::Admin);
        call->ensureGreaterRank(userId, *id);
    }
    call->Send("clan.updatePlayer", {{"player", id.value_or(userId)}, {"data", data}});
}

void AsyncOpClan::updateData(const Dictionary &data, Success success, Failure failure) {
    // Only the difference from the local copy is sent. Without "data" in that copy, it is taken
    // against an empty dictionary. No rank is required, unlike in change.
    const Dictionary present = DictionaryAt(dataObj, "data");
    BeginAsMember(success, failure)
        ->Send("clan.updateData", {{"delta", Data::GetDelta(present ? present : Dictionary(), data)}});
}

void AsyncOpClan::change(const Dictionary &data, Success success, Failure failure) {
    const auto call = Begin(success, failure);
    // "data" has its own way through updateData. Testing this before membership, hence Begin,
    // reports the wrong argument to non-members too.
    call->Ensure<NotAllowedError>(!data.Has("data"));
    call->ensureConnected(userId);
    call->ensureGreaterOrEqualRank(userId, Rank::Admin);
    call->Send("clan.updateClan", {{"data", data}});
}

}
