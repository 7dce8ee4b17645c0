#pragma once

#include "GameServices/log/LogRegistryManager.h"
#include "GameServices/log/TraceLogManager.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/persist/Persistence.h"

namespace gs::configurationv2 {
class ConfigurationV2;
}

namespace gs::log {

// Writes to the console, and keeps what the configuration's "logging" asks for in a saved queue, which is sent with the
// requests to the backend. Entries are numbered, and stay until the backend has acknowledged them or the queue is full.
// Any thread may log; the queue belongs to the main one.
class DefaultLogManager : public TraceLogManager, public persist::Persistable, public oob::OOBSource {
public:
    static constexpr std::string_view OOB_KEY = "l";
    static constexpr size_t MAX_ENTRIES = 256;
    static constexpr size_t BATCH_SIZE = 32;

    DefaultLogManager(debug::Debug &debug, configurationv2::ConfigurationV2 &configuration,
                      persist::Persistence &persistence, oob::OOBManager &oobManager, system::SystemServices &sys);
    static void Describe(TypeDescription<DefaultLogManager> type);
    void OnConstructed() override;

    bool IsLogEnabled(std::string_view name, LogLevel level) override;
    void Log(LogLevel level, std::string_view name, std::string_view format, LogArguments args) override;

    // The number of the oldest entry, and the one that the next entry will get.
    int32_t StartSeq() const { return startSeq; }
    int32_t CurrentSeq() const { return startSeq + int32_t(pending.size()); }
    // Returns up to `max` entries from this number on, or null if the entry with this number has been dropped.
    List GetLogSince(int32_t seq, size_t max) const;
    // Drops the entries before this number. Returns false if the entry with this number has been dropped already.
    bool Ack(int32_t seq);

    uint32_t PersistableVersion() const override { return 0; }
    Dictionary Persist(const std::string &key) override;
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;

    Value OobBuildRequest() override;
    void OobProcessResponse(const Value &data) override;

private:
    // A record that can be passed to another thread.
    struct Record {
        DateTime date;
        LogLevel level;
        std::string name;
        std::string format;
        // The text to upload. Missing if the record is not uploaded.
        std::optional<std::string> message;
        std::exception_ptr exception;
    };

    void OnDispose() override;
    void UpdateEvaluator();
    void HandOver(Record record);
    void TakeHandedOver();
    void Register(const Record &record);
    void Queue(const Record &record);
    void Drop(size_t count);
    void Save();

    configurationv2::ConfigurationV2 &configuration;
    persist::Persistence &persistence;
    oob::OOBManager &oobManager;
    system::SystemServices &sys;
    std::shared_ptr<persist::PersistenceHandle> persistenceHandle;
    LogLevelEvaluator configEvaluator;
    LogRegistryManager logRegistryManager;

    std::deque<Value> pending;
    int32_t startSeq = 0;
    // The number of the first entry that hasn't been added to a request yet.
    int32_t oobSeq = 0;
    // How many entries the full queue has dropped since the last report.
    int32_t lostCount = 0;
    bool isSaving = false;

    std::mutex mutex;
    std::vector<Record> handedOver;
    // Calls TakeHandedOver() on the main thread. Empty before OnConstructed, and after the service's end.
    Action takeHandedOver;
};

}
