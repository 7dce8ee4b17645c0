#pragma once

#include "CommonSdk/Executor/ExecutorExtensions.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// The disk that the client libraries write to.
class IStorage {
public:
    virtual ~IStorage() = default;
    // The size and the free space of the disk with the persistent data, in bytes; 0 if unknown.
    virtual int64_t Total() const = 0;
    virtual int64_t Free() const = 0;
    // Whether the disk records when a file was last read.
    virtual FuturePtr<bool> AccessTimeSupport() = 0;
};

class Storage : public IStorage {
public:
    Storage(std::filesystem::path dataPath, std::shared_ptr<IExecutor> executor)
        : dataPath(std::move(dataPath)), executor(std::move(executor)) {}

    int64_t Total() const override;
    int64_t Free() const override;
    // Tests with a file whether the disk records when a file was last read. The first test takes a while. After a
    // failure, the next call tests again.
    FuturePtr<bool> AccessTimeSupport() override;

private:
    FuturePtr<bool> Probe() const;

    const std::filesystem::path dataPath;
    const std::shared_ptr<IExecutor> executor;
    std::mutex mutex;
    // Whether the disk records when a file was last read. Null before the first Probe.
    FuturePtr<bool> accessTimeFuture;
};

}
