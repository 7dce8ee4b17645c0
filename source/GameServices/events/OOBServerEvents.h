#pragma once

#include "GameServices/events/ServerEvents.h"
#include "GameServices/log/Logger.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/persist/Persistence.h"

namespace gs::system {
class SystemServices;
}

namespace gs::events {

// Server events, with the out-of-band key "e". The backend sends {"q": [{"t": type, "d": data, "s": number}]}, and
// {"a": number} acknowledges all events up to that number. Events are raised in the frame after their arrival, but not
// before the client has started.
class OOBServerEvents : public di::Service,
                        public ServerEvents,
                        public oob::OOBSource,
                        public di::Lifecycle,
                        public persist::Persistable {
public:
    OOBServerEvents(oob::OOBManager &oob, persist::Persistence &persistence, system::SystemServices &sys)
        : oob(oob), persistence(persistence), sys(sys) {}
    static void Describe(TypeDescription<OOBServerEvents> type);
    void OnConstructed() override;
    void OnStartup() override;

    Value OobBuildRequest() override;
    void OobProcessResponse(const Value &data) override;

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &) override { return {{"ack", seqAck}}; }

private:
    struct Numbered {
        GSServerEvent event;
        int32_t sequence;
    };

    void AddEvent(const Value &record);
    void Flush();
    void RunEvents();
    void Run(const GSServerEvent &event);

    const log::DefaultLogger logger = LoggerFactory::GetLogger<OOBServerEvents>();
    oob::OOBManager &oob;
    persist::Persistence &persistence;
    system::SystemServices &sys;
    std::shared_ptr<persist::PersistenceHandle> handle;
    std::vector<Numbered> queue;
    // The number of the last event that was received (seqSeen), raised (seqAck), or acknowledged to the backend
    // (seqSent).
    int32_t seqSeen = 0;
    int32_t seqAck = 0;
    int32_t seqSent = 0;
    bool bootstrapped = false;
};

}
