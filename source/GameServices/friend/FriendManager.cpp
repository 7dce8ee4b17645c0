/*
 * Keeps the friends and the blocked players in memory, in step with the backend's answers. The
 * first successful fetch fills both lists, and later reads are served from them. A change needs
 * that fetch, and touches the lists only when the backend has reported success. Requests go
 * through Send, which hands the caller the one list concerned.
 */
#include "GameServices/friend/FriendManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/di/Service.h"

namespace gs::friends {

using async::Failure;
using async::Success;

void FriendManager::Describe(TypeDescription<FriendManager> type) { type.Abstract(); }
DESCRIBED_TYPE(FriendManager, "gs.friend.FriendManager")

class AsyncOpFriendManager final : public di::Service, public FriendManager {
public:
    explicit AsyncOpFriendManager(async::AsyncOpManager &manager) : manager(manager) {}

    void getPlayers(Success success, Failure failure) override { Get(FRIENDS, success, failure); }
    void getBlockedPlayers(Success success, Failure failure) override { Get(BLOCKED, success, failure); }
    void update(const Dictionary &ids, Success success, Failure failure) override {
        MoveTo(FRIENDS, "friend.update", ids, success, failure);
    }
    void remove(const List &ids, Success success, Failure failure) override {
        RemoveFrom(FRIENDS, "friend.remove", ids, success, failure);
    }
    void block(const Dictionary &ids, Success success, Failure failure) override {
        MoveTo(BLOCKED, "friend.block", ids, success, failure);
    }
    // Only takes the players out of the blocked list; it doesn't put them back among the friends.
    void unblock(const List &ids, Success success, Failure failure) override {
        RemoveFrom(BLOCKED, "friend.unblock", ids, success, failure);
    }

    static void Describe(TypeDescription<AsyncOpFriendManager> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    static constexpr std::string_view FRIENDS = "friends";
    static constexpr std::string_view BLOCKED = "blocked";

    void Get(std::string_view list, const Success &success, const Failure &failure) {
        // One fetch fills both lists, so getBlockedPlayers sends nothing once getPlayers has
        // succeeded. Until an answer arrives, each call sends its own fetch.
        if (lists)
            return success({{list, lists[list]}});
        Send("friend.fetch", Dictionary(), list, success, failure, [this](const Dictionary &response) {
            const Dictionary result = response["r"].AsDictionary();
            // Both lists are read before the assignment, so an error in reading them leaves
            // `lists` null.
            lists = Dictionary{{FRIENDS, result[FRIENDS].AsDictionary()}, {BLOCKED, result[BLOCKED].AsDictionary()}};
        });
    }

    // Sends the request `name`. Each player in the answer is removed from FRIENDS and BLOCKED, and then added to `list`
    // unless the player's record is null.
    void MoveTo(std::string_view list, std::string_view name, const Dictionary &ids, const Success &success,
                const Failure &failure) {
        Change(name, list, ids, success, failure, [this, list](const Dictionary &response) {
            for (const auto &[id, record] : response["r"].AsDictionary()[list].AsDictionary()) {
                // Clearing both lists first keeps the player in one list at most: when "7" is
                // blocked, it leaves the friends and enters the blocked players.
                for (const std::string_view each : {FRIENDS, BLOCKED})
                    lists[each].AsDictionary().Remove(id);
                if (!record.IsNull())
                    lists[list].AsDictionary().Set(id, record);
            }
        });
    }

    void RemoveFrom(std::string_view list, std::string_view name, const List &ids, const Success &success,
                    const Failure &failure) {
        // Removes the ids that were requested, not those in the answer. They are cloned because
        // the caller may change its list before the answer comes.
        Change(name, list, ids, success, failure, [this, list, gone = Value(ids).Clone()](const Dictionary &) {
            for (const Value &id : gone.AsList())
                lists[list].AsDictionary().Remove(id.AsText());
        });
    }

    void Change(std::string_view name, std::string_view list, const Value &ids, const Success &success,
                const Failure &failure, const AsyncOpCallback &apply) {
        // Without the lists there is nothing to apply the answer to, so the request isn't sent.
        if (!lists)
            return failure(APIError("Players have not been fetched yet"));
        Send(name, {{list, ids}}, list, success, failure, apply);
    }

    void Send(std::string_view name, const Dictionary &params, std::string_view list, const Success &success,
              const Failure &failure, const AsyncOpCallback &apply) {
        // Captures copies, as the answer may come after Send has returned. The view `list` stays
        // valid because it refers to one of the two constants.
        const auto onAnswer = [=, this](const Dictionary &response) {
            // A status that is missing or unreadable counts as a failure.
            if (!Lenient<bool>(response, "status").value_or(false))
                return failure(APIError(Lenient<std::string>(response, "m").value_or("Unknown Error")));
            // Only `apply` is inside the try: an answer of the wrong form goes to `failure`, but
            // an error from the caller's own `success` doesn't.
            try {
                apply(response);
            } catch (const Error &error) {
                return failure(APIError(error.what()));
            }
            success({{list, lists[list]}});
        };
        manager.AsyncOp(name, params, {this, onAnswer});
    }

    async::AsyncOpManager &manager;
    // The list of friends and that of blocked players, each under its name. Null until they are fetched.
    Dictionary lists = nullptr;
};
DESCRIBED_TYPE(AsyncOpFriendManager, "gs.friend.AsyncOpFriendManager")

}
