#pragma once

#include "CommonSdk/Executor/Future.h"
#include "Foundation/Time.h"

namespace Kelvane::CommonSdk {

// The limits of a cache, and the job that enforces them from time to time. In between a cache may be beyond them.
class PruningCache : public Target {
public:
    PruningCache(const PruningCache &) = delete;
    PruningCache &operator=(const PruningCache &) = delete;
    ~PruningCache() override { Dispose(); }

    // Drops what has expired, and the oldest entries as far as the limits ask.
    virtual void Prune() = 0;
    // Ends the job for good. The entries stay.
    void Dispose();

    // The number of entries; 0 or less for any.
    int32_t MaxSize() const { return maxSize; }
    void SetMaxSize(int32_t entries);
    // 0 for any.
    uint64_t MaxUnsignedBytes() const { return maxUnsignedBytes; }
    void SetMaxUnsignedBytes(uint64_t bytes);
    int64_t MaxBytes() const { return int64_t(maxUnsignedBytes); }
    void SetMaxBytes(int64_t bytes) { SetMaxUnsignedBytes(uint64_t(bytes)); }
    // None for entries that never expire.
    std::optional<TimeSpan> MaxAge() const { return maxAge; }
    void SetMaxAge(std::optional<TimeSpan> age);

    TimeSpan PruneFrequency() const { return pruneFrequency; }
    // A job that runs waits that long from now.
    void SetPruneFrequency(TimeSpan frequency);
    // Without one there is no job; setting one later starts none.
    const std::shared_ptr<IExecutor> &Executor() const { return executor; }
    void SetExecutor(std::shared_ptr<IExecutor> newExecutor) { executor = std::move(newExecutor); }

protected:
    explicit PruningCache(std::shared_ptr<IExecutor> executor) : executor(std::move(executor)) {}

    // Prunes after so many milliseconds, and from then on at the frequency, whatever came of the last time.
    void StartPruneJob(int64_t frequency);
    // Lets a job that runs wait a whole interval from now.
    void ResetPruneJob();
    virtual void OnLimitChanged() {}

    bool IsOverMaxSize(size_t entries) const { return maxSize > 0 && entries > size_t(maxSize); }
    bool IsOverMaxBytes(uint64_t bytes) const { return maxUnsignedBytes != 0 && bytes > maxUnsignedBytes; }

private:
    std::shared_ptr<IExecutor> executor;
    TimeSpan pruneFrequency = TimeSpan::FromMinutes(5);
    FuturePtr<> pruneFuture;
    bool disposed = false;

    int32_t maxSize = 0;
    uint64_t maxUnsignedBytes = 0;
    std::optional<TimeSpan> maxAge;
};

}
