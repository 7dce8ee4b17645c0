#pragma once

#include "Foundation/Object.h"
#include "GameServices/clan/ClanManager.h"
#include "GameServices/util/ExponentialBackOff.h"

namespace gs::clan {

// A clan whose operations are sent to the backend. Can't be used after the end of its manager.
class AsyncOpClan final : public Target, public Clan {
public:
    static constexpr int32_t MAX_RETRIES = 5;

    // Takes the clan's data from clan["d"] and its version from clan["v"], or fetches them if either is missing.
    AsyncOpClan(ClanManager &cm, async::AsyncOpManager &manager, system::SystemServices &sys, std::string userId,
                std::string clanId, const Dictionary &clan);

    void SetUserId(const std::string &id);
    // Fetches what has changed since the version `from`. Does nothing during another fetch.
    void fetchFromVersion(int64_t from);
    // Applies the delta to the clan's data if newVersion is newer. If versions are missing in between, fetches them.
    void applyDelta(const List &delta, int64_t newVersion);
    Dictionary toObj() const;

    const std::string &id() const override { return clanId; }
    bool connected() const override;

    void join(const Dictionary &data, Success success, Failure failure) override;
    void leave(Success success, Failure failure) override;
    void accept(Id id, const Dictionary &data, Success success, Failure failure) override;
    void invite(Id id, const Dictionary &data, Success success, Failure failure) override;
    void uninvite(Id id, Success success, Failure failure) override;
    void decline(Id id, Success success, Failure failure) override;
    void promote(Id id, Rank rank, Success success, Failure failure) override;
    void demote(Id id, Rank rank, Success success, Failure failure) override;
    void kick(Id id, Success success, Failure failure) override;
    void ban(Id id, int64_t duration, const Dictionary &data, Success success, Failure failure) override;
    void unban(Id id, Success success, Failure failure) override;
    void update(const OptionalText &id, const Dictionary &data, Success success, Failure failure) override;
    void updateData(const Dictionary &data, Success success, Failure failure) override;
    void change(const Dictionary &data, Success success, Failure failure) override;

private:
    class Helper;
    static constexpr int64_t UNKNOWN_VERSION = -1;

    // Begins an operation. BeginAsMember first checks that the user is a member.
    std::shared_ptr<Helper> Begin(const Success &success, const Failure &failure);
    std::shared_ptr<Helper> BeginAsMember(const Success &success, const Failure &failure);
    void fetchData(int64_t from, int32_t retries);
    void OnFetched(const Dictionary &answer, int32_t retries);
    void RetryFetch(int64_t from, int32_t retries);
    void OnChanged();

    const Ref<ClanManager> cm;
    async::AsyncOpManager &manager;
    system::SystemServices &sys;
    std::string userId;
    const std::string clanId;
    int64_t version = UNKNOWN_VERSION;
    bool fetching = false;
    util::ExponentialBackOff backOff{sys, 1000, 300000};
};

}
