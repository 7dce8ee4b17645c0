/*
 * Carries log records from any thread to the console and into an upload queue. Log runs on the
 * calling thread and writes to the console there; HandOver then brings the record to the main
 * thread, where Register counts it and Queue stores it. The mutex guards only handedOver and
 * takeHandedOver, so the queue and its numbers must be touched on the main thread alone. The entry
 * at index i of the queue has the number startSeq + i, and saving, sending and acknowledging all
 * build on that.
 */
#include "GameServices/log/DefaultLogManager.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "Foundation/Lenient.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/system/SystemServices.h"
#include "GameServices/util/ErrorUtils.h"
#include "Hostside/Frames/Console.h"

namespace gs::log {

using data::Data;

DefaultLogManager::DefaultLogManager(debug::Debug &debug, configurationv2::ConfigurationV2 &configuration,
                                     persist::Persistence &persistence, oob::OOBManager &oobManager,
                                     system::SystemServices &sys)
    : TraceLogManager(&debug), configuration(configuration), persistence(persistence), oobManager(oobManager), sys(sys),
      logRegistryManager(sys) {}

void DefaultLogManager::OnConstructed() {
    // Must come first, since HandOver discards records while this is empty. The warning at the end
    // of this method needs it, and the evaluator too, to be uploaded.
    takeHandedOver = Action(this, &DefaultLogManager::TakeHandedOver);
    configuration.ConfigChanged.Add({this, [this](const auto &) { UpdateEvaluator(); }});
    UpdateEvaluator();
    persistenceHandle = persistence.Register(*this);
    oobManager.Register(OOB_KEY, *this);
    if (Kelvane::CommonSdk::HostCommonService::LogServiceEnabled() == true)
        Log(LogLevel::Warn, "DefaultLogManager",
            "Both GS Backend and Common logging are enabled, don’t double-send logs.Disable GS Backend logging by "
            "adding this to the gs dependency injector: {\"log.LogManager\", \"CommonServiceLogManager\"}",
            {});
}

void DefaultLogManager::OnDispose() {
    // The lock makes sure that no thread is testing or copying the action while it is cleared.
    // Later records still reach the console but are not queued.
    const std::lock_guard lock(mutex);
    takeHandedOver = nullptr;
}

void DefaultLogManager::UpdateEvaluator() {
    const Dictionary settings = configuration.Gs();
    // A missing or unsuitable table is replaced by an empty one, so settings that disappear from
    // the configuration don't stay in force.
    const auto table = [&](std::string_view key) { return Lenient<Dictionary>(settings, key).value_or(Dictionary()); };
    configEvaluator.SetConfiguration(ConvertConfiguration(table("logging")));
    configEvaluator.SetFilter(table("logging_filter"));
}

bool DefaultLogManager::IsLogEnabled(std::string_view name, LogLevel level) {
    return TraceLogManager::IsLogEnabled(name, level) || configEvaluator.IsLogEnabled(name, level);
}

void DefaultLogManager::Log(LogLevel level, std::string_view name, std::string_view format, LogArguments args) {
    const bool console = TraceLogManager::IsLogEnabled(name, level);
    const bool upload = configEvaluator.IsLogEnabled(name, level);
    // The filter blocks console and upload alike. Its hash covers the format and not the
    // arguments, so "Took {0} ms" is one hash for 5 and for 900.
    if ((!console && !upload) ||
        configEvaluator.IsLogFiltered(name, LogRegistryManager::GetLogHash(level, name, format)))
        return;
    Record record{DateTime::Now(), level, std::string(name), std::string(format), std::nullopt, FindError(args)};
    if (console)
        Emit(record.date, level, name, format, args, record.exception);
    // The text is made here because the record doesn't carry the arguments to the other thread. A
    // record for the console only is handed over without a text, so that Register still counts it.
    if (upload)
        record.message = SafeFormat(format, args);
    HandOver(std::move(record));
}

void DefaultLogManager::HandOver(Record record) {
    {
        const std::lock_guard lock(mutex);
        if (!takeHandedOver)
            return;
        handedOver.push_back(std::move(record));
        if (!sys.IsMainThread()) {
            // Only the first waiting record schedules the transfer. If three arrive before the
            // main thread gets to it, the sizes are 1, 2 and 3, and one call takes them all.
            if (handedOver.size() == 1)
                sys.DelayedExecution(0, takeHandedOver);
            return;
        }
    }
    // Called after the lock's scope has ended, because TakeHandedOver locks the same mutex, which
    // is not recursive.
    TakeHandedOver();
}

void DefaultLogManager::TakeHandedOver() {
    std::unique_lock lock(mutex);
    const std::vector<Record> records = std::exchange(handedOver, {});
    // Registering can save, and saving can log, which leads back to HandOver. With the mutex still
    // held, that would deadlock.
    lock.unlock();
    for (const Record &record : records)
        Register(record);
}

void DefaultLogManager::Register(const Record &record) {
    const auto &[date, level, name, format, message, exception] = record;
    // The extra entry goes straight to Queue, so neither the levels nor the spam count apply to
    // it. It is queued even if the record itself was meant only for the console, and it shows the
    // format without arguments.
    if (logRegistryManager.RegisterLog(level, name, format) == LogRegistryManager::LogStatus::FirstSpam)
        Queue({.date = date,
               .level = LogLevel::Error,
               .name = "__internal",
               .message = Format("({0}) spammy error found in {1}.\n\n({2}) {3}",
                                 LogRegistryManager::GetLogHash(level, name, format), name, NameOf(level), format)});
    if (message)
        Queue(record);
}

void DefaultLogManager::Queue(const Record &record) {
    // The record must have a message, since it is dereferenced here. Register makes sure of that
    // for both of its calls.
    const Dictionary entry{{"t", record.date.UnixMilliseconds()},
                           {"l", int32_t(record.level)},
                           {"n", record.name},
                           {"f", *record.message}};
    if (record.exception)
        entry.Set("e", util::ErrorUtils::ErrorAsData(record.exception));
    pending.emplace_back(entry);
    // With 256 entries waiting, one more drops the oldest, and startSeq and lostCount each rise by
    // one.
    if (pending.size() > MAX_ENTRIES) {
        Drop(pending.size() - MAX_ENTRIES);
        ++lostCount;
    }
    Save();
}

void DefaultLogManager::Drop(size_t count) {
    pending.erase(pending.begin(), pending.begin() + ptrdiff_t(count));
    // Moving the start along keeps the numbers of the remaining entries: after dropping 2 of 5
    // entries from 10 on, the first one left is still number 12.
    startSeq += int32_t(count);
}

// Whatever is logged during the saving is queued, and saved with the next entry.
void DefaultLogManager::Save() {
    // The exchange has to be the last condition. If it ran before a check that fails, isSaving
    // would stay true and block every later save.
    if (!persistenceHandle || !IsAlive() || std::exchange(isSaving, true))
        return;
    Guarded([&] { persistenceHandle->Persist(); });
    isSaving = false;
}

List DefaultLogManager::GetLogSince(int32_t seq, size_t max) const {
    if (seq < startSeq)
        return nullptr;
    List entries;
    // With startSeq 10, number 12 begins at index 2. A number at or past the end adds nothing.
    for (size_t i = size_t(int64_t(seq) - startSeq); i < pending.size() && entries.Count() < max; ++i)
        entries.Add(pending[i]);
    return entries;
}

bool DefaultLogManager::Ack(int32_t seq) {
    if (seq < startSeq)
        return false;
    // The limit keeps Drop within the queue: with entries 10 to 14, Ack(12) drops two, and Ack(99)
    // drops all five.
    Drop(size_t(std::min(seq, CurrentSeq()) - startSeq));
    Save();
    return true;
}

Dictionary DefaultLogManager::Persist(const std::string &) {
    return {{"s", startSeq}, {"q", GetLogSince(startSeq, pending.size())}, {"l", lostCount}};
}

void DefaultLogManager::Recover(const std::string &, uint32_t, const Dictionary &data) {
    const List entries = Data::Get<List>(data, "q");
    // What was already added to a request is not saved, so all recovered entries count as unsent
    // and are offered again.
    startSeq = oobSeq = Data::Get<int32_t>(data, "s");
    lostCount = data.Has("l") ? Data::Get<int32_t>(data, "l") : 0;
    pending.assign(entries.Items().begin(), entries.Items().end());
}

Value DefaultLogManager::OobBuildRequest() {
    if (oobSeq >= CurrentSeq())
        return {};
    // Marks everything as sent, although a request holds at most 32 entries; the response moves
    // the mark back. With entries 0 to 39, the request has 0 to 31 and oobSeq becomes 40. An
    // answer of 32 sets it to 32, and the next request has the other eight. The max skips numbers
    // that a full queue has dropped.
    const int32_t first = std::max(std::exchange(oobSeq, CurrentSeq()), startSeq);
    const Dictionary request{{"s", first}, {"e", GetLogSince(first, BATCH_SIZE)}};
    if (lostCount != 0)
        request.Set("l", std::exchange(lostCount, 0));
    return request;
}

void DefaultLogManager::OobProcessResponse(const Value &data) {
    // The backend's number is kept between the oldest entry and the end of the queue, so the Ack
    // below can't be refused.
    oobSeq = std::min(std::max(Data::Get<int32_t>(data.AsDictionary(), "s"), startSeq), CurrentSeq());
    Ack(oobSeq);
}

void DefaultLogManager::Describe(TypeDescription<DefaultLogManager> type) {
    type.Base<TraceLogManager>()
        .Constructor<debug::Debug &, configurationv2::ConfigurationV2 &, persist::Persistence &, oob::OOBManager &,
                     system::SystemServices &>();
}
DESCRIBED_TYPE(DefaultLogManager, "gs.log.DefaultLogManager")

}
