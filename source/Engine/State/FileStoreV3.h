#pragma once

#include "Engine/State/AbstractStoreV3.h"
#include "Engine/State/StoreFiles.h"
#include "Foundation/Types.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Frames/Routine.h"

#include <future>
#include <map>

namespace Norvex {

// The store of the app: one file for each value. What is set stays in memory, and is read from there, until it is
// written. A commit makes the texts at the end of the frame and leaves the writing to a worker; what has failed is
// tried again at the next one. When the app goes to the background or quits, everything is written before the call
// returns, and in the background so is each value at once. OnStorageLow holds while the disk is full or cannot be
// written.
class FileStoreV3 : public AbstractStoreV3 {
public:
    FileStoreV3(gs::system::SystemServices &sys, const gs::environment::Environment &env, gs::debug::Debug *debug,
                const gs::file::FileSystem &fileSys);
    // Waits for the worker. What was not committed is lost.
    ~FileStoreV3() override;
    static void Describe(TypeDescription<FileStoreV3> type);
    void OnConstructed() override;

    // The folder of the entries' files below the app's data folder, which must have a path.
    static std::filesystem::path FolderIn(const std::filesystem::path &persistentDataPath);

    bool HasValue(std::string_view key) override;
    // A new tree at every call, unless the value is still to be written.
    Value GetValue(std::string_view key) override { return GetValue(key, {}); }
    // A file that fails the check counts as damaged.
    Value GetValue(std::string_view key, const StoreFiles::Check &isSound);
    // The value is not copied: changes until the next commit are stored too. The callback is not called.
    void SetValue(std::string_view key, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view key, const Callback &callback = {}) override;
    void DelValueAndBackup(std::string_view key);

    // Concerns what is set until the end of the frame, if anything was set before.
    void Commit() override;
    // The same for the present values, without waiting for the end of the frame.
    void CommitAsync();
    // Writes all that is pending before it returns. Whether that succeeded.
    bool WriteStoreToDocuments();
    void Clear() override;

private:
    struct Pending {
        Value value;
        // Its text is with the worker. Setting the value again ends that.
        bool isBeingWritten = false;
    };
    struct Text {
        std::string key;
        std::string json;
        bool isWritten = false;
    };
    using Texts = std::vector<Text>;

    bool HasUnwritten() const;
    // Of all that no worker has yet.
    Texts TakeTexts();
    void WriteAll(Texts &texts);
    // Forgets what was written, and keeps the rest for another try.
    void TakeResults(const Texts &texts);

    void ContinueAtEndOfFrame();
    // Looks after the worker until it has done what it was asked for.
    void Continue();
    void FinishWorker();

    // Writes for the last time: afterwards the files are the next client's.
    void OnDispose() override;
    void OnForeground();
    void OnBackground();

    StoreFiles files;
    std::map<std::string, Pending, std::less<>> store;
    bool isCommitted = false;
    Routine delayedCommitHandle;
    bool storageFailureFlag = false;
    bool inBackground = false;
    bool isClosed = false;
    // At most one at a time, so an older text never lands after a newer one.
    std::future<Texts> worker;
};

}
