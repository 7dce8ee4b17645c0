#pragma once

#include "Engine/State/AbstractStoreV3.h"
#include "Engine/State/StoreFiles.h"
#include "Foundation/Types.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Frames/Routine.h"

#include <future>
#include <map>

namespace Norvex {

// The store of the app: one file for each value. Values stay in memory until they are written. A commit turns them into
// text at the end of the frame, and a worker thread writes this to the files; the next commit repeats what has failed.
// When the app goes to the background or quits, everything is written before the call returns. In the background, each
// value is written at once. OnStorageLow stays raised while the disk is full or can't be written.
class FileStoreV3 : public AbstractStoreV3 {
public:
    FileStoreV3(gs::system::SystemServices &sys, const gs::environment::Environment &env, gs::debug::Debug *debug,
                const gs::file::FileSystem &fileSys);
    // Waits for the worker thread. Values that were not committed are lost.
    ~FileStoreV3() override;
    static void Describe(TypeDescription<FileStoreV3> type);
    void OnConstructed() override;

    // Returns the folder of the store's files, below the app's data folder, whose path must not be empty.
    static std::filesystem::path FolderIn(const std::filesystem::path &persistentDataPath);

    bool HasValue(std::string_view key) override;
    // Returns the stored value. Don't change it: until it is written to its file, it is the original, not a copy.
    Value GetValue(std::string_view key) override { return GetValue(key, {}); }
    // A file that fails the check counts as damaged.
    Value GetValue(std::string_view key, const StoreFiles::Check &isSound);
    // The value is not copied, so changes of it until the next commit are stored, too. The callback is not called.
    void SetValue(std::string_view key, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view key, const Callback &callback = {}) override;
    void DelValueAndBackup(std::string_view key);

    // Writes all values at the end of the frame, if any are waiting now.
    void Commit() override;
    // Writes the current values, without waiting for the end of the frame.
    void CommitAsync();
    // Writes all waiting values before it returns. Returns whether that succeeded.
    bool WriteStoreToDocuments();
    void Clear() override;

private:
    struct Pending {
        Value value;
        // Whether the worker thread has the value's text. Setting the value again makes this false.
        bool isBeingWritten = false;
    };
    struct Text {
        std::string key;
        std::string json;
        bool isWritten = false;
    };
    using Texts = std::vector<Text>;

    bool HasUnwritten() const;
    // Makes texts of the values that the worker thread doesn't have yet.
    Texts TakeTexts();
    void WriteAll(Texts &texts);
    // Removes from `store` the values that are now in the files. The others stay there, to be written later.
    void TakeResults(const Texts &texts);

    void ContinueAtEndOfFrame();
    // Runs the worker thread until everything that was committed is written.
    void Continue();
    void FinishWorker();

    // Writes for the last time: from then on, a new store may use the files.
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
    // There is at most one worker thread at a time, so an older text never replaces a newer one.
    std::future<Texts> worker;
};

}
