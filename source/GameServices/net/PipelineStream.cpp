/*
 * Hands bytes from a writing to a reading thread through `fifo`. One mutex guards the state, and
 * both sides wait on one condition variable, so a change wakes all waiters and each tests its own
 * condition again.
 */
#include "GameServices/net/PipelineStream.h"

#include "Foundation/Format.h"

namespace gs::net {

// With a capacity of 0, Write would wait for room forever.
PipelineStream::PipelineStream(int32_t maxBufferLength) : fifo(std::max(maxBufferLength, 1)) {}

template <typename F>
void PipelineStream::Change(F change) {
    const std::lock_guard lock(mutex);
    change();
    changed.notify_all();
}

size_t PipelineStream::Read(std::span<uint8_t> target) {
    std::unique_lock lock(mutex);
    // Such a read needs one byte more than it takes: with a capacity of 4096, a target of 4096
    // would wait for 4097 bytes, which never fit.
    if (blockLastRead && target.size() >= size_t(fifo.Capacity()))
        throw ArgumentError(Format("count({0}) > mMaxBufferLength({1})", target.size(), fifo.Capacity()));
    if (target.empty())
        return 0;

    const auto count = int32_t(std::min<size_t>(target.size(), fifo.Capacity()));
    changed.wait(lock, [&] {
        // For a target of 10, 10 bytes are enough, or fewer after a flush. With `blockLastRead` it
        // takes 11, and a flush does not end the wait.
        return closed || failure || (blockLastRead ? fifo.Length() > count : fifo.Length() >= count || flushed);
    });
    // A failure comes before any bytes still in the pipe.
    if (failure)
        std::rethrow_exception(failure);
    // May come before the bytes are taken, since the lock is held until the return.
    changed.notify_all();
    return size_t(fifo.Read(target, 0, count));
}

void PipelineStream::Write(ByteView bytes) {
    std::unique_lock lock(mutex);
    // Writes in pieces: if it waited until there is room for all bytes, the reader might at the same time wait for more
    // bytes.
    while (!bytes.empty()) {
        changed.wait(lock, [&] { return closed || fifo.Length() < fifo.Capacity(); });
        if (closed)
            throw InvalidOperationError("Nobody reads the pipe any more");
        const size_t count = std::min<size_t>(bytes.size(), fifo.Capacity() - fifo.Length());
        fifo.Write(bytes.first(count));
        bytes = bytes.subspan(count);
        // Bytes written after a flush make reads wait for a full target again.
        flushed = false;
        changed.notify_all();
    }
}

void PipelineStream::Flush() {
    Change([this] { flushed = true; });
}

void PipelineStream::Fail(std::exception_ptr error) {
    Change([&] { failure = std::move(error); });
}

void PipelineStream::Close() {
    Change([this] {
        closed = true;
        fifo.Clear();
    });
}

bool PipelineStream::BlockLastReadBuffer() const {
    const std::lock_guard lock(mutex);
    return blockLastRead;
}

void PipelineStream::SetBlockLastReadBuffer(bool block) {
    Change([&] { blockLastRead = block; });
}

size_t PipelineStream::Length() const {
    const std::lock_guard lock(mutex);
    return size_t(fifo.Length());
}

}
