#pragma once

#include "GameServices/store/AbstractStore.h"
#include "GameServices/system/Timer.h"

#include <filesystem>

namespace gs::file {
class FileSystem;
}

namespace gs::store {

// Decides when a store writes its files: some time after the last of several changes, and at once at a commit, when the
// store ends and when the app goes to the background. Times are in milliseconds.
class AbstractFileStore : public AbstractStore {
public:
    // After this time, further changes no longer postpone the write.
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
    // Called when the app comes back after a failed write.
    virtual void RetryAfterFailure() = 0;

    // Returns false for a file that can't be accessed.
    static bool Exists(const Path &file);
    // Ignores a byte-order mark.
    static Value ReadJson(const Path &file);
    static void WriteText(const Path &file, std::string_view text);
    // The path of the file in which FileStoreV1 keeps all values.
    Path WholeStoreFile(std::string_view extension) const;
    // Raises OnStorageLow when there is hardly enough space to replace this file, but only once until there is more
    // again.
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
