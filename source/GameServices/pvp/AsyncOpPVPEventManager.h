#pragma once

#include "GameServices/async/ConfigThrottle.h"
#include "GameServices/di/Service.h"
#include "GameServices/expr/ClientScore.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/pvp/PVPEventManager.h"

namespace gs::configurationv2 {
class ConfigurationV2;
}
namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::pvp {

class AsyncOpPVPEventManager final : public di::Service, public PVPEventManager, public persist::Persistable {
public:
    // Stands for the reported level in an expression.
    static constexpr std::string_view LEVELID_KEY = "%levelId%";
    // An event's group is forgotten this many milliseconds after its end, unless the event says otherwise.
    static constexpr int64_t DEFAULT_EXPIRES_AT_LENGTH = 1209600000;

    AsyncOpPVPEventManager(environment::Environment &env, backend::Backend &backend, async::AsyncOpManager &manager,
                           configurationv2::ConfigurationV2 &configuration, persist::DeviceOnlyPersistence &persistence,
                           system::SystemServices &sys, state::StateManager &stateMgr, expr::Parser &parser);
    void OnConstructed() override;

    OptionalText UserId() override;
    Dictionary getEvents(Success success, Failure failure) override;
    Dictionary getCachedInfo(std::string_view eventId) override;
    Dictionary getGroup(std::string_view eventId, Success success, Failure failure) override;
    Dictionary fetchGroupInfo(std::string_view eventId, Success success, Failure failure) override;
    using PVPEventManager::updateScore;
    Dictionary updateScore(std::string_view eventId, int64_t levelId, Success success, Failure failure) override;
    Dictionary claimReward(std::string_view eventId, Success success, Failure failure) override;
    Dictionary calculateReward(std::string_view eventId, Success success, Failure failure) override;
    Dictionary ackReward(std::string_view eventId, Success success, Failure failure) override;
    void migrate(std::string_view fromSocialId, Success success, Failure failure) override;

    uint32_t PersistableVersion() const override { return 2; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<AsyncOpPVPEventManager> type);

private:
    using Handler = Dictionary (AsyncOpPVPEventManager::*)(std::string_view eventId, const Dictionary &answer);

    std::shared_ptr<async::AsyncOpHelper> Helper(const Success &success, const Failure &failure) const;
    Dictionary Send(std::string_view name, const Dictionary &params, const Success &success, const Failure &failure,
                    Handler handler = &AsyncOpPVPEventManager::setCachedResponse);
    Dictionary getParams(std::string_view eventId, int64_t levelId);
    // Returns the parameters for the final score. They count all that the player won before the event's end, even
    // offline, but nothing that he won later.
    Dictionary getFinalParams(std::string_view eventId);
    void AddScore(const Dictionary &params, int64_t score);
    std::string buildHmacScoreParameter(std::string_view eventId, int64_t clientScore) const;
    void refreshUserId();

    // The functions from here to TakeEvents take the data of an answer, and return the result for the success callback.
    Dictionary setCachedResponse(std::string_view eventId, const Dictionary &answer);
    Dictionary TakeGroup(std::string_view eventId, const Dictionary &answer);
    Dictionary TakeGroupIfAny(std::string_view eventId, const Dictionary &answer);
    Dictionary TakeEvents(const Dictionary &answer);

    Dictionary Snapshot(std::string_view eventId) const;
    void RemoveExpiredEvents();

    async::AsyncOpManager &manager;
    configurationv2::ConfigurationV2 &configuration;
    persist::DeviceOnlyPersistence &persistence;
    const expr::ClientScore scores;
    const std::string appSecret;
    std::shared_ptr<persist::PersistenceHandle> handle;

    async::ConfigThrottle throttle;
    // The keys of both are the ids of events.
    Dictionary eventConfigs;
    Dictionary cachedResponses;
    // The last scores that were calculated while the event ran.
    Dictionary countedScores;
    OptionalText userId;
    // The player to whom the cached responses belong.
    OptionalText lastUserId;
};

}
