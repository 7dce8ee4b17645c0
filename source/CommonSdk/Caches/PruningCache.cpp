/*
 * Stores a cache's limits and keeps its pruning going as a chain of waits, in which the end of
 * each one, even by cancelling, starts the next.
 */
#include "CommonSdk/Caches/PruningCache.h"

#include "CommonSdk/Executor/Executor.h"

namespace Kelvane::CommonSdk {

void PruningCache::Dispose() {
    // Must come before the reset, or the cancelled wait would start another.
    disposed = true;
    ResetPruneJob();
}

void PruningCache::SetMaxSize(int32_t entries) {
    maxSize = entries;
    OnLimitChanged();
}

void PruningCache::SetMaxUnsignedBytes(uint64_t bytes) {
    maxUnsignedBytes = bytes;
    OnLimitChanged();
}

void PruningCache::SetMaxAge(std::optional<TimeSpan> age) {
    maxAge = age;
    OnLimitChanged();
}

void PruningCache::SetPruneFrequency(TimeSpan frequency) {
    pruneFrequency = frequency;
    ResetPruneJob();
}

void PruningCache::StartPruneJob(int64_t frequency) {
    if (disposed || !executor)
        return;
    pruneFuture = executor->Execute(frequency, Action(this, &PruningCache::Prune));
    pruneFuture->Finally(Action(this, [this] { StartPruneJob(int64_t(pruneFrequency.TotalMilliseconds())); }));
}

// Clears pruneFuture before cancelling, since the callback may already store the next wait there.
void PruningCache::ResetPruneJob() {
    // Cancelling the current wait completes its future, whose Finally callback starts a new wait.
    if (const FuturePtr<> pending = std::exchange(pruneFuture, nullptr))
        pending->Cancel();
}

}
