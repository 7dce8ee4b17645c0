#pragma once

#include "GameServices/store/AbstractStore.h"
#include "GameServices/system/Timer.h"

#include <filesystem>

namespace gs::file {
class FileSystem;
}

namespace gs::store {

// When a store in files is written: a while after the last change of a burst, and at once at a commit, at its end and
// in the background. Times are in milliseconds.
class AbstractFileStore : public AbstractStore {
public:
    // A burst that is this old is postponed no further.
    static constexpr int64_t FLUSH_DELAY_MAX = 5000;
    static constexpr int64_t LOW_STORAGE_THRESHOLD_MULTIPLIER = 2;

    void OnConstructed() override;

    void Commit() override { Flush(); }
    void Flush();

    void OnForeground();
    void OnBackground();

protected:
    using Path = std::filesystem::path;

    AbstractFileStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug,
                      const file::FileSystem &fileSystem, int64_t flushDelay)
        : AbstractStore(sys, env, debug), fileSystem(fileSystem), flushDelay(flushDelay), flushTimer(sys) {}

    virtual void WriteStore() = 0;
    // The app is back, and the last write has failed.
    virtual void RetryAfterFailure() = 0;

    // What cannot be looked at counts as missing.
    static bool Exists(const Path &file);
    // A byte-order mark is passed over.
    static Value ReadJson(const Path &file);
    static void WriteText(const Path &file, std::string_view text);
    // The one file of all values, which the first format has.
    Path WholeStoreFile(std::string_view extension) const;
    // Raises OnStorageLow once for each time that replacing this file becomes tight.
    void CheckDiskSpace(const Path &file);

    const file::FileSystem &fileSystem;
    bool storageFailureFlag = false;

private:
    void DidUpdateStore(const OptionalText &name) override;
    void OnDispose() override;

    const int64_t flushDelay;
    system::Timer flushTimer;
    std::optional<int64_t> flushDelayInitTimestamp;
    std::optional<int64_t> lastCheckedStorageSpaceAvailable;
    bool inBackground = false;
};

}
