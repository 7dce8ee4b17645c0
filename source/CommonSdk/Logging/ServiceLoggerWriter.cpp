/*
 * Gathers log records and console entries into a queue and uploads them in batches. Accept brings
 * entries to the thread that created the writer, so the queue, the timers and the upload flags
 * need no lock. There EnqueueEntry merges equal entries and starts the timers, and CheckSend turns
 * the queue into a batch and opens a new directory for what follows. DoSendRequest sends this
 * batch, again after each OnFailure, until OnAnswer accepts or drops it.
 */
#include "CommonSdk/Logging/ServiceLoggerWriter.h"

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Logging/Hostside/HostsideLoggerWriter.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/BackOff.h"
#include "Hostside/Frames/Console.h"

namespace Kelvane::CommonSdk {

struct ServiceLoggerWriter::LogRequest {
    static void Describe(TypeDescription<LogRequest> type) {
        type.Field<&LogRequest::context>("context").Field<&LogRequest::logs>("logs");
    }

    Dictionary context;
    std::vector<QueueEntry> logs;
};

static Logger &UploadLog() { return LoggerManager::GetLogger("Kelvane.CommonSdk.Logging.ServiceLoggerWriter"); }

static LogLevel LevelOfConsole(ConsoleKind kind) {
    if (kind == ConsoleKind::Log)
        return LogLevel::Info;
    return kind == ConsoleKind::Warning ? LogLevel::Warn : LogLevel::Error;
}

// Returns "Game::Shop::Buy" for "  at Game::Shop::Buy(int)\n  at …".
static std::string InnermostCall(std::string_view stackTrace) {
    constexpr std::string_view lead = "  at ";
    if (!stackTrace.starts_with(lead))
        return {};
    stackTrace.remove_prefix(lead.size());
    return std::string(stackTrace.substr(0, stackTrace.find_first_of("(\n")));
}

// executor is copied rather than moved, since cache is made from the same parameter. The cache's
// limits and CacheKeyDelete must be in place before LoadCache, so that stored entries beyond
// maxQueueSize are pruned along with their files. The console handler comes last, when the queue
// is ready.
ServiceLoggerWriter::ServiceLoggerWriter(Options givenOptions, std::shared_ptr<IHttpService> httpService,
                                         std::shared_ptr<IExecutor> executor, std::shared_ptr<ICommonContext> context,
                                         ICommonAppBehavior &appBehavior)
    : options(std::move(givenOptions)), httpService(std::move(httpService)), executor(executor),
      context(std::move(context)), loggerManager(&CommonSdk::LoggerManager::Instance()), cache(executor),
      store(options.cacheDir) {
    cache.SetMaxSize(options.maxQueueSize);
    cache.SetPruneEvery(options.maxQueueSize / 4);
    cache.OnKeysDeleted.Add(Delegate(this, &ServiceLoggerWriter::CacheKeyDelete));
    appBehavior.OnPause.Add(Delegate(this, &ServiceLoggerWriter::OnPause));
    LoadCache();
    if (options.hostsideLogging)
        consoleHandler = Console::AddHandler(Delegate(this, &ServiceLoggerWriter::OnConsoleEntry));
}

ServiceLoggerWriter::~ServiceLoggerWriter() {
    if (consoleHandler)
        Console::RemoveHandler(consoleHandler);
    EndLife();
    CancelTimers();
}

bool ServiceLoggerWriter::WriteImmediate(const LogInfo &record) {
    if (record.level >= options.minLogLevel)
        Accept(QueueEntry::Of(record));
    return true;
}

Action ServiceLoggerWriter::Write(const LogInfo &record) {
    return [self = self, record] {
        if (self)
            self->WriteImmediate(record);
    };
}

void ServiceLoggerWriter::OnConsoleEntry(const ConsoleEntry &entry) {
    // Skips console entries that were made from log records, since this writer gets those records directly.
    if (entry.text.starts_with(std::string(HostsideLoggerWriter::LogTag) + ':'))
        return;
    hostsideProtect.Execute([&] {
        LogInfo captured(LevelOfConsole(entry.kind), HostsideCategory, entry.text);
        captured.methodName = InnermostCall(entry.stackTrace);
        // Console entries don't come through Dispatch, so the filter and the levels are applied
        // here. The filter may change the record, which is why its result is checked and not the
        // captured one.
        const std::optional<LogInfo> record = loggerManager->DoLogFilter(std::move(captured));
        if (!record || record->level < options.minLogLevel)
            return;
        const auto writers =
            loggerManager->ShouldLog(loggerManager->GetLogger(record->category), record->level, record->methodName);
        if (std::ranges::none_of(*writers, [&](const auto &writer) { return writer.get() == this; }))
            return;
        QueueEntry queued = QueueEntry::Of(*record);
        queued.stackTrack = entry.stackTrace;
        Accept(std::move(queued));
    });
}

// An entry from another thread is passed to the executor, which calls Accept again. This needs an
// executor that runs its work on the thread that created the writer; otherwise the entry would be
// passed on forever.
void ServiceLoggerWriter::Accept(QueueEntry entry) {
    if (std::this_thread::get_id() == ownThread)
        return protect.Execute([&] { EnqueueEntry(std::move(entry)); });
    executor->Execute([self = self, entry = std::move(entry)] {
        if (self)
            self->Accept(entry);
    });
}

void ServiceLoggerWriter::EnqueueEntry(QueueEntry entry) {
    const std::string key = entry.MergeKey();
    if (std::optional<QueueEntry> first = cache.TryGetValue(key)) {
        // The first entry stays and takes the higher level: a Warn with count 3, followed by an
        // Error with the same key, becomes an Error with count 4.
        ++first->count;
        first->level = std::max(*first->level, *entry.level);
        entry = *std::move(first);
    }
    cache.Put(key, std::move(entry));
    ResetTimers();
}

void ServiceLoggerWriter::CacheKeyDelete(const std::vector<std::string> &keys) {
    ++logsPruned;
    for (const std::string &key : keys) {
        // An entry that OnPause has stored loses its file too, or LoadCache would bring it back at
        // the next start. For a key that was never stored, extract returns an empty node.
        if (const auto persisted = persistedIds.extract(key))
            store.DeleteLogEntry(currentDir, persisted.mapped());
    }
}

// With a minLatency of 1000 and a maxLatency of 5000, records at 0, 800, 1600 and so on keep
// moving minFuture, so maxFuture sends the batch at 5000.
void ServiceLoggerWriter::ResetTimers() {
    if (inflight)
        return;
    if (minFuture)
        minFuture->Cancel();
    const Action send(this, &ServiceLoggerWriter::CheckSend);
    minFuture = executor->Execute(options.minLatency, send);
    if (!maxFuture)
        maxFuture = executor->Execute(options.maxLatency, send);
}

void ServiceLoggerWriter::CancelTimers() {
    // Both members become null, which lets ResetTimers start a new maxFuture for the next batch.
    for (const FuturePtr<> &timer : {std::exchange(minFuture, nullptr), std::exchange(maxFuture, nullptr)}) {
        if (timer)
            timer->Cancel();
    }
}

void ServiceLoggerWriter::CheckSend() {
    protect.Execute([&] {
        CancelTimers();
        // Timers started before an upload can run out during it, as those from LoadCache may.
        // OnAnswer then starts them again.
        if (inflight) {
            reflight = true;
            return;
        }
        // Reset here and not in DoSendRequest, which also serves the retries and would give each
        // of them the first wait again.
        options.retryBackoff->Reset();
        DoSendRequest(std::make_shared<LogBatch>(LogBatch{currentDir, cache.Values()}));
        CreateCache();
    });
}

void ServiceLoggerWriter::DoSendRequest(const Batch &batch) {
    inflight = true;
    store.MarkInFlight(batch->directory);
    // Messages about the upload itself would cause further uploads without end.
    loggerManager->DisableLogging();
    // The context is fetched anew for each attempt. A status that makes OnAnswer throw ends up in
    // Catch, like a failed request. Finally holds the manager instead of the writer, so that each
    // DisableLogging is matched even if the writer is gone by then.
    CompletedFuture(*executor)
        ->Then([this] { return context->GetContextFuture(); })
        ->Then([self = self, batch](const ReadOnlyDictionary<> &values) { return self->Post(*batch, values.Copy()); })
        ->Then(
            [self = self, batch](const HttpResponsePtr<> &response) { self->OnAnswer(*batch, response->StatusCode()); })
        ->Catch({this, [this, batch](const std::exception_ptr &error) { OnFailure(batch, error); }})
        ->Finally([manager = loggerManager] { manager->EnableLogging(); });
}

HttpFuture<> ServiceLoggerWriter::Post(LogBatch &batch, const Dictionary &contextValues) {
    if (logsPruned > 0)
        batch.entries.push_back({.count = logsPruned,
                                 .level = LogLevel::Error,
                                 .category = std::string(InternalLogCategoryPrefix),
                                 .message = "Cache maximum size exceeded, pruning oldest keys."});
    UriBuilder address(options.endpoint);
    return httpService.Request(HttpRequestBuilder<LogRequest>::Post(AddPathParts(address, {"logs", "submit"}).Uri())
                                   .Body(LogRequest{contextValues, batch.entries})
                                   .Timeout(options.httpTimeout)
                                   .Build());
}

void ServiceLoggerWriter::OnAnswer(const LogBatch &batch, int32_t statusCode) {
    // The same records would be refused again, so a 400 ends the batch like a success. A status
    // such as 503 throws before the lines below, so the files stay and inflight remains set for
    // the retry.
    if (statusCode == 400)
        UploadLog().Error("Log request was invalid! Dropping the {0} records in the request.", batch.entries.size());
    else if (statusCode != 200 && statusCode != 201 && statusCode != 204)
        throw HttpServiceException("HTTP request returned {0}!", statusCode);
    store.DeleteBatch(batch.directory);
    inflight = false;
    logsPruned = 0;
    if (std::exchange(reflight, false))
        ResetTimers();
}

void ServiceLoggerWriter::OnFailure(const Batch &batch, const std::exception_ptr &error) {
    UploadLog().Error("Error: " + MessageOf(error));
    // While the retry waits, inflight stays set, so new entries gather in the queue and start no
    // timers.
    executor->Execute(options.retryBackoff->NextBackOff(), Action(this, [this, batch] { DoSendRequest(batch); }));
}

void ServiceLoggerWriter::LoadCache() {
    LogBatchStore::Found found = store.Load();
    currentDir = found.open.directory.empty() ? store.CreateBatch() : found.open.directory;
    for (const QueueEntry &entry : found.open.entries) {
        persistedIds.insert_or_assign(entry.MergeKey(), *entry.id);
        cache.Put(entry.MergeKey(), entry);
    }
    // The timers are started before the uploads, since ResetTimers does nothing during an upload.
    if (!found.open.entries.empty())
        ResetTimers();
    for (LogBatch &batch : found.inFlight)
        DoSendRequest(std::make_shared<LogBatch>(std::move(batch)));
}

void ServiceLoggerWriter::CreateCache() {
    const Delegate onKeysDeleted(this, &ServiceLoggerWriter::CacheKeyDelete);
    // Otherwise emptying the queue would count as pruning, and CacheKeyDelete would delete stored
    // files of the batch that was just handed to DoSendRequest.
    cache.OnKeysDeleted.Remove(onKeysDeleted);
    cache.InvalidateAll();
    cache.OnKeysDeleted.Add(onKeysDeleted);
    persistedIds.clear();
    currentDir = store.CreateBatch();
}

void ServiceLoggerWriter::OnPause() {
    // The entries stay queued as well, so they can still be sent in this run. Their ids are kept
    // for CacheKeyDelete.
    for (const QueueEntry &entry : cache.Values()) {
        store.PersistLogEntry(currentDir, entry);
        persistedIds.insert_or_assign(entry.MergeKey(), *entry.id);
    }
}

}
