/*
 * Declares a service that is at once the game's DisplayManager and the object whose state is
 * persisted. Both roles share one record: Take fills it, from stored data in Recover and from
 * answers in Send, while the getters and Persist read it. OnConstructed must run before any
 * request, as it obtains the persistence handle.
 */
#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/persist/Persistence.h"

namespace gs::backend {
class Backend;
}
namespace gs::state {
class StateManager;
}

namespace gs::display {

// Keeps the player's display name, picture and data on the device. Fetches them again when he connects or disconnects a
// social account.
class AsyncOpDisplayManager final : public di::Service, public DisplayManager, public persist::Persistable {
public:
    // Only keeps references, so the four services must outlive this object. Registering and
    // connecting to signals waits for OnConstructed.
    AsyncOpDisplayManager(async::AsyncOpManager &client, backend::Backend &backend,
                          persist::DeviceOnlyPersistence &persistence, state::StateManager &stateManager)
        : client(client), backend(backend), persistence(persistence), stateManager(stateManager) {}
    void OnConstructed() override;

    OptionalText DisplayName() const override;
    std::string DisplayImage() const override;
    Dictionary DisplayData() const override;

    void RefreshDisplay(async::Success success, async::Failure failure) override;
    void ChangeDisplay(const OptionalText &name, const OptionalText &url, const Dictionary &data,
                       async::Success success, async::Failure failure) override;
    // This and the next two methods are not part of DisplayManager, so callers need the concrete
    // class for them.
    void ChangeDisplayName(const OptionalText &name, async::Success success, async::Failure failure);
    void ChangeDisplayImage(const OptionalText &url, async::Success success, async::Failure failure);
    void ChangeDisplayData(const Dictionary &data, async::Success success, async::Failure failure);
    void GetDisplayInfo(const List &ids, async::Success success, async::Failure failure) override;

    uint32_t PersistableVersion() const override { return 2; }
    // Ignores the stored version: Take picks the known keys out of whatever was stored.
    void Recover(const std::string &, uint32_t, const Dictionary &data) override { Take(data); }
    Dictionary Persist(const std::string &) override { return record; }

    static void Describe(TypeDescription<AsyncOpDisplayManager> type);

private:
    void Send(std::string_view name, const Dictionary &params, const async::Success &success,
              const async::Failure &failure);
    // The only place that assigns the record, so a new key has to be added to its list to be kept.
    void Take(const Dictionary &given);
    void OnSocialStatusChange();

    async::AsyncOpManager &client;
    backend::Backend &backend;
    persist::DeviceOnlyPersistence &persistence;
    state::StateManager &stateManager;
    // Null until OnConstructed.
    std::shared_ptr<persist::PersistenceHandle> persistenceHandle;
    // May have "n" (the name), "i" (the image) and "d" (the data).
    Dictionary record;
};

}
