#pragma once

#include "Foundation/Streams.h"
#include "GameServices/util/FIFOBuffer.h"

#include <condition_variable>
#include <mutex>

namespace gs::net {

// A pipe of limited capacity from one thread to another. The writer must end with Flush or Fail, and a reader that
// gives up early with Close; otherwise the other side may wait forever.
class PipelineStream : public Stream {
public:
    static constexpr int32_t KB = 1024;
    static constexpr int32_t MB = KB * KB;

    explicit PipelineStream(int32_t maxBufferLength = 4 * KB);

    using Stream::Read;
    using Stream::Write;
    // Waits for enough bytes to fill the target, or for a full pipe if the target is larger than the pipe. After a
    // Flush it reads what is left without waiting, and then returns 0.
    size_t Read(std::span<uint8_t> target) override;
    // Waits for room. Throws an InvalidOperationError if the pipe is closed.
    void Write(ByteView bytes) override;
    void Flush() override;
    // The consumer's reads throw this from now on.
    void Fail(std::exception_ptr error);
    // Drops the bytes in the pipe.
    void Close() override;

    // While this is set, a read waits until it can leave at least one byte in the pipe. A read as large as the pipe's
    // capacity throws an ArgumentError.
    bool BlockLastReadBuffer() const;
    void SetBlockLastReadBuffer(bool block);

    bool CanWrite() const override { return true; }
    // The number of bytes that wait to be read.
    size_t Length() const override;
    size_t Position() const override { return 0; }
    int32_t MaxBufferLength() const { return fifo.Capacity(); }

private:
    template <typename F>
    void Change(F change);

    mutable std::mutex mutex;
    std::condition_variable changed;
    util::FIFOBuffer fifo;
    std::exception_ptr failure;
    // Whether nothing was written since the last flush.
    bool flushed = false;
    bool blockLastRead = false;
    bool closed = false;
};

}
