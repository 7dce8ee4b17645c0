#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/store/AbstractStore.h"
#include "GameServices/system/Timer.h"

namespace gs::connection {
class Connection;
}

namespace gs::store {

// Keeps the values on the backend, for clients without files. They come with the bootstrap, and "rsc" requests send
// deltas from the last confirmed values. A key with dots is stored as four digits; the entry "k" maps such keys to
// their digits. Times are in milliseconds.
class RemoteStore : public AbstractStore, public bootstrap::Bootstrappable {
public:
    static constexpr int32_t DEFAULT_FLUSH_DELAY = 500;
    static constexpr int32_t DEFAULT_CONFIRMATION_DELAY = 500;

    RemoteStore(const environment::Environment &env, system::SystemServices &sys, connection::Connection &conn,
                debug::Debug *debug);
    static void Describe(TypeDescription<RemoteStore> type);

    std::string_view BootstrapKey() const override { return "p"; }
    Dictionary BootstrapRequest() override { return {{"k", remoteKey}, {"V", 1}}; }
    void OnBootstrap(const Dictionary &answer) override;

    void Commit() override { ScheduleFlush(0); }

protected:
    // Replaces a key that has dots by four digits. Throws an APIError if another key has the same digits.
    OptionalText MapKey(std::string_view key, bool writeAccess) override;
    void DidUpdateStore(const OptionalText &) override { ScheduleFlush(DEFAULT_FLUSH_DELAY); }

private:
    void ScheduleFlush(int32_t delay);
    void Flush();
    // `data` is a delta, all values, an empty list for a keep-alive, or null for a confirmation.
    void Send(const Value &data);
    // `sentState` is the whole store with the sent changes; null for a keep-alive or a confirmation.
    void OnAnswer(const Dictionary &envelope, const std::string &version, const Dictionary &sentState);
    void Confirm(const Dictionary &sentState, const Value &changes);
    void ScheduleConfirmation();

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.store.RemoteStore");
    connection::Connection &conn;
    const std::string remoteKey;
    std::string agentId;
    int32_t pingPeriod = 0;
    int32_t confirmationDelay = DEFAULT_CONFIRMATION_DELAY;

    // The version and the values that the backend has confirmed.
    std::string storeVersion;
    Dictionary storePersisted = nullptr;
    // The values that are being sent, or null.
    Dictionary storeForFlush = nullptr;
    bool isChangedMeanwhile = false;

    system::Timer currentFlush;
    system::Timer confirmation;
    system::Timer ping;
};

}
