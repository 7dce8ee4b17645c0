#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Executor/Future.h"
#include "Foundation/Time.h"

namespace Kelvane::CommonSdk {

// The limits of a cache, and the job that enforces them from time to time. In between, the cache may exceed them.
class PruningCache : public Target, public virtual ICacheLimits, public IUnsignedCache {
public:
    PruningCache(const PruningCache &) = delete;
    PruningCache &operator=(const PruningCache &) = delete;
    ~PruningCache() override { Dispose(); }

    // Drops entries that have expired, and then the oldest ones until the limits are met.
    virtual void Prune() = 0;
    // Stops the regular pruning for good. The entries stay.
    void Dispose();

    int32_t MaxSize() const final { return maxSize; }
    void SetMaxSize(int32_t entries) final;
    uint64_t MaxUnsignedBytes() const final { return maxUnsignedBytes; }
    void SetMaxUnsignedBytes(uint64_t bytes) final;
    int64_t MaxBytes() const final { return int64_t(maxUnsignedBytes); }
    void SetMaxBytes(int64_t bytes) final { SetMaxUnsignedBytes(uint64_t(bytes)); }
    std::optional<TimeSpan> MaxAge() const final { return maxAge; }
    void SetMaxAge(std::optional<TimeSpan> age) final;

    TimeSpan PruneFrequency() const { return pruneFrequency; }
    // Sets the interval between prunings. A running job then waits for the whole new interval.
    void SetPruneFrequency(TimeSpan frequency);
    // The executor that runs the pruning job; without an executor there is no such job. SetExecutor doesn't start it.
    const std::shared_ptr<IExecutor> &Executor() const { return executor; }
    void SetExecutor(std::shared_ptr<IExecutor> newExecutor) { executor = std::move(newExecutor); }

protected:
    explicit PruningCache(std::shared_ptr<IExecutor> executor) : executor(std::move(executor)) {}

    // Prunes the cache after `frequency` milliseconds, and then again after every PruneFrequency, even if pruning
    // fails.
    void StartPruneJob(int64_t frequency);
    // Makes a running job wait for a whole interval from now.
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
