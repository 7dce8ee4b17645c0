#pragma once

#include "CommonSdk/Caches/MemoryCache.h"
#include "CommonSdk/Http/JsonHttpService.h"
#include "CommonSdk/Logging/LogBatchStore.h"
#include "CommonSdk/Logging/LogWriter.h"
#include "CommonSdk/Utils/ReentranceProtect.h"

namespace Hostside {
struct ConsoleEntry;
}

namespace Kelvane::CommonSdk {

class IBackOff;
class ICommonAppBehavior;
class ICommonContext;

// Sends log records to the log service in batches. A batch that fails is sent again, unless the service calls it
// invalid. Equal messages become one entry with a count. Entries that are queued when the app pauses are stored on the
// disk for the next start.
//
// Must be created on the executor's thread. Any thread may write to it.
class ServiceLoggerWriter : public ILogWriter, public Target {
public:
    using QueueEntry = LogQueueEntry;

    static constexpr std::string_view InternalLogCategoryPrefix = "Kelvane.ServiceLoggerWriter";
    static constexpr std::string_view HostsideCategory = "Hostside";

    // Times are in milliseconds.
    struct Options {
        // Batches are sent to "logs/submit" below this address.
        Uri endpoint;
        std::shared_ptr<IBackOff> retryBackoff;
        int32_t httpTimeout;
        // A batch is sent minLatency after its last record, but at most maxLatency after its first.
        int32_t minLatency;
        int32_t maxLatency;
        int32_t maxQueueSize;
        // The folder for entries that wait to be sent. If it is empty, nothing is stored on the disk.
        std::filesystem::path cacheDir;
        LogLevel minLogLevel;
        // Whether messages that other code writes to the console of the engine layer are sent, too.
        bool hostsideLogging;
    };

    ServiceLoggerWriter(Options options, std::shared_ptr<IHttpService> httpService, std::shared_ptr<IExecutor> executor,
                        std::shared_ptr<ICommonContext> context, ICommonAppBehavior &appBehavior);
    ~ServiceLoggerWriter() override;

    std::string_view Id() const override { return LogWriter::ServiceLogWriter; }
    LoggerManagerImpl &LoggerManager() const { return *loggerManager; }
    void SetLoggerManager(LoggerManagerImpl &manager) override { loggerManager = &manager; }
    bool WriteImmediate(const LogInfo &record) override;
    Action Write(const LogInfo &record) override;

    // Cancels the next scheduled upload.
    void Dispose() { CancelTimers(); }

private:
    struct LogRequest;
    using Batch = std::shared_ptr<LogBatch>;

    void OnConsoleEntry(const Hostside::ConsoleEntry &entry);
    // May be called on any thread.
    void Accept(QueueEntry entry);
    void EnqueueEntry(QueueEntry entry);
    void CacheKeyDelete(const std::vector<std::string> &keys);

    void ResetTimers();
    void CancelTimers();
    void CheckSend();
    void DoSendRequest(const Batch &batch);
    HttpFuture<> Post(LogBatch &batch, const Dictionary &contextValues);
    void OnAnswer(const LogBatch &batch, int32_t statusCode);
    void OnFailure(const Batch &batch, const std::exception_ptr &error);

    void LoadCache();
    void CreateCache();
    void OnPause();

    const Options options;
    JsonHttpService httpService;
    const std::shared_ptr<IExecutor> executor;
    const std::shared_ptr<ICommonContext> context;
    LoggerManagerImpl *loggerManager;
    // A member, since other threads may only copy a Ref, not make one.
    const Ref<ServiceLoggerWriter> self = this;
    const std::thread::id ownThread = std::this_thread::get_id();
    Connection consoleHandler;

    MemoryCache<std::string, QueueEntry> cache;
    LogBatchStore store;
    std::filesystem::path currentDir;
    // The ids of the queued entries that are stored on the disk, by their merge keys.
    std::map<std::string, std::string> persistedIds;
    int32_t logsPruned = 0;

    FuturePtr<> minFuture;
    FuturePtr<> maxFuture;
    ReentranceProtect protect;
    ReentranceProtect hostsideProtect;
    // inflight: a batch is still being sent. reflight: another one was due in the meantime.
    bool inflight = false;
    bool reflight = false;
};

}
