/*
 * Keeps values in the map `store` until their texts are in the files. SetValue fills the map,
 * Commit schedules Continue for the end of the frame, and Continue has TakeTexts make the texts
 * and starts a worker that runs WriteAll on them. A later Continue collects the outcome through
 * TakeResults, which alters the map on the calling thread, so the worker itself never touches it.
 * Deleting, clearing and writing at once call FinishWorker first, so that no older text reaches a
 * file afterwards.
 */
#include "Engine/State/FileStoreV3.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Utils/APIError.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/DeviceOnlySave.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/SteppedTime.h"

namespace Norvex {

using namespace Kelvane::CommonSdk;

namespace {

// In bytes.
constexpr int64_t LOW_STORAGE_THRESHOLD = 5000;

const gs::log::Logger &Log() {
    static const gs::log::DefaultLogger logger = gs::LoggerFactory::GetLogger<FileStoreV3>();
    return logger;
}

std::filesystem::path FolderOf(const gs::system::SystemServices &sys) {
    if (!sys.CanStoreFiles())
        throw APIError("FileStore class can only be used on non-web platforms");
    return FileStoreV3::FolderIn(sys.PersistentDataPath());
}

// Files of older versions were in the data folder itself.
std::vector<std::filesystem::path> OlderFolders(const gs::system::SystemServices &sys) {
    std::vector<std::filesystem::path> folders{sys.PersistentDataPath()};
    std::ranges::copy(sys.AlternativePersistentDataPaths(), std::back_inserter(folders));
    return folders;
}

}

std::filesystem::path FileStoreV3::FolderIn(const std::filesystem::path &persistentDataPath) {
    // An empty path would give the relative folder "store", which depends on the working
    // directory.
    if (persistentDataPath.empty())
        throw APIError("The store needs a data folder");
    return persistentDataPath / "store";
}

FileStoreV3::FileStoreV3(gs::system::SystemServices &sys, const gs::environment::Environment &env,
                         gs::debug::Debug *debug, const gs::file::FileSystem &fileSys)
    : AbstractStoreV3(env, debug, Log()), files(FolderOf(sys), OlderFolders(sys), fileSys, Log()) {
    sys.OnForeground.Add(Delegate(this, &FileStoreV3::OnForeground));
    sys.OnBackground.Add(Delegate(this, &FileStoreV3::OnBackground));
    sys.OnQuit.Add(Delegate(this, &FileStoreV3::OnBackground));
    InitStore();
    if (fileSys.SpaceAvailable() <= LOW_STORAGE_THRESHOLD || !files.IsWritable())
        Raise(OnStorageLow);
    files.ReportEarlierFailures();
}

FileStoreV3::~FileStoreV3() { EndLife(); }

void FileStoreV3::OnConstructed() { TakeOverDeviceOnlySave(*this, env.StartupInfo()); }

void FileStoreV3::OnDispose() {
    WriteStoreToDocuments();
    // Set only after the last write, because WriteStoreToDocuments does nothing once the store is
    // closed.
    isClosed = true;
}

bool FileStoreV3::HasValue(std::string_view key) {
    StoreFiles::CheckKey(key);
    return store.contains(key) || files.Has(std::string(key));
}

Value FileStoreV3::GetValue(std::string_view key, const StoreFiles::Check &isSound) {
    StoreFiles::CheckKey(key);
    // A waiting value wins over its file, which may still hold an older one. The check is applied
    // only to what is read from a file.
    if (const auto pending = store.find(key); pending != store.end())
        return pending->second.value;
    const Dictionary entry = files.Read(std::string(key), isSound);
    return entry ? Value(entry) : Value();
}

void FileStoreV3::SetValue(std::string_view key, Value value, const Callback &) {
    StoreFiles::CheckKey(key);
    // Replaces the whole entry, so isBeingWritten is false again. TakeResults then knows that the
    // text the worker may hold is out of date.
    store.insert_or_assign(std::string(key), Pending{std::move(value)});
    if (inBackground)
        WriteStoreToDocuments();
}

void FileStoreV3::DelValue(std::string_view key, const Callback &callback) {
    StoreFiles::CheckKey(key);
    // Must come before the search: the worker could otherwise write the file again after its
    // deletion, and TakeResults may erase the entry that was found.
    FinishWorker();
    if (const auto pending = store.find(key); pending != store.end())
        store.erase(pending);
    const bool isDeleted = files.Delete(std::string(key));
    if (callback)
        callback(isDeleted);
}

void FileStoreV3::DelValueAndBackup(std::string_view key) {
    StoreFiles::CheckKey(key);
    FinishWorker();
    // Unless the backup's deletion succeeds, the value stays too, so that a later call can try
    // again.
    if (files.DeleteBackup(std::string(key)))
        DelValue(key);
}

void FileStoreV3::Clear() {
    FinishWorker();
    store.clear();
    files.Clear();
}

void FileStoreV3::Commit() {
    if (!HasUnwritten())
        return;
    // Stays set while a worker is busy, so a commit made during a write isn't lost: Continue picks
    // it up when that worker is done.
    isCommitted = true;
    ContinueAtEndOfFrame();
}

void FileStoreV3::CommitAsync() {
    isCommitted = true;
    Continue();
}

bool FileStoreV3::WriteStoreToDocuments() {
    if (isClosed)
        return false;
    // Brings back the texts that the worker failed to write, so that TakeTexts includes their
    // values again.
    FinishWorker();
    Texts texts = TakeTexts();
    WriteAll(texts);
    TakeResults(texts);
    // Also false if a value couldn't be turned into JSON, since such a value stays in the map.
    return store.empty();
}

void FileStoreV3::ContinueAtEndOfFrame() {
    // One scheduled call is enough, however many commits a frame has.
    if (!delayedCommitHandle.IsOver())
        return;
    if (const auto async = Services::Async())
        delayedCommitHandle = async->AtEndOfFrame(Delegate(this, &FileStoreV3::Continue));
    else
        WriteStoreToDocuments();
}

void FileStoreV3::Continue() {
    if (isClosed)
        return;
    // Must be cleared before ContinueAtEndOfFrame is called below, which schedules nothing while
    // the handle isn't over.
    delayedCommitHandle = nullptr;
    // A deferred task reports neither ready nor timeout but deferred, so it gets past this test
    // and runs inside FinishWorker, on this thread. In stepped time, a worker created at the end
    // of frame 1 therefore writes at the end of frame 2.
    if (worker.valid() && worker.wait_for(std::chrono::seconds(0)) != std::future_status::timeout)
        FinishWorker();
    // In stepped time, writing takes exactly one frame, however slow the disk is.
    const std::launch policy = SteppedTime::IsOn() ? std::launch::deferred : std::launch::async | std::launch::deferred;
    // The order of the tests matters: the commit flag is cleared only when no worker is left. The
    // texts are made in the capture, thus on this thread, before the worker starts. Values whose
    // writing failed don't start a new worker by themselves, but wait for the next commit.
    if (!worker.valid() && std::exchange(isCommitted, false) && HasUnwritten())
        worker = std::async(policy, [this, texts = TakeTexts()]() mutable {
            WriteAll(texts);
            return std::move(texts);
        });
    if (worker.valid())
        ContinueAtEndOfFrame();
}

void FileStoreV3::FinishWorker() {
    // Blocks until the worker is done. Afterwards the future is no longer valid, which allows the
    // next worker to start.
    if (worker.valid())
        TakeResults(worker.get());
}

bool FileStoreV3::HasUnwritten() const {
    return std::ranges::any_of(store, [](const auto &entry) { return !entry.second.isBeingWritten; });
}

FileStoreV3::Texts FileStoreV3::TakeTexts() {
    // Only warns. The attempt still goes ahead, since a successful write is what ends the failure.
    if (storageFailureFlag)
        Log().Warn("Attempting to save when our store is in failure (no write) mode, player should have been warned");
    Texts texts;
    for (auto &[key, pending] : store) {
        if (pending.isBeingWritten)
            continue;
        try {
            texts.push_back({key, JSON::Stringify(pending.value)});
            // Set only once the text exists, so a value that fails to become JSON still counts as
            // unwritten and is tried again.
            pending.isBeingWritten = true;
        } catch (const Error &) {
            Log().Error("The value of {0} can't be written as JSON", key, std::current_exception());
        }
    }
    return texts;
}

void FileStoreV3::WriteAll(Texts &texts) {
    for (Text &text : texts)
        text.isWritten = files.Write(text.key, text.json);
}

void FileStoreV3::TakeResults(const Texts &texts) {
    // Without this, an empty list would count as a success below and end a storage failure
    // although nothing was written.
    if (texts.empty())
        return;
    for (const Text &text : texts) {
        const auto pending = store.find(text.key);
        // The value was set again during the write. If 5 was being written when 7 was set, the 7
        // has to stay in the map for the next commit.
        if (pending == store.end() || !pending->second.isBeingWritten)
            continue;
        if (text.isWritten)
            store.erase(pending);
        else
            pending->second.isBeingWritten = false;
    }
    // One failure is enough: if two of three texts are written, those two leave the map, the third
    // stays, and OnStorageLow is raised.
    storageFailureFlag = !std::ranges::all_of(texts, &Text::isWritten);
    if (storageFailureFlag)
        return Raise(OnStorageLow);
    End(OnStorageLow);
    files.EndFailure();
}

void FileStoreV3::OnForeground() {
    if (std::exchange(inBackground, false))
        WriteStoreToDocuments();
}

void FileStoreV3::OnBackground() {
    // Set before writing, so that SetValue writes at once from here on.
    inBackground = true;
    WriteStoreToDocuments();
}

void FileStoreV3::Describe(TypeDescription<FileStoreV3> type) {
    type.Interface<gs::store::Store>()
        .Constructor<gs::system::SystemServices &, const gs::environment::Environment &, gs::debug::Debug *,
                     const gs::file::FileSystem &>();
}
DESCRIBED_TYPE(FileStoreV3, "Norvex.State.FileStoreV3")

}
