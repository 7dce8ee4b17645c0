#pragma once

#include "Foundation/Streams.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Web/WebRequest.h"

#include <future>

namespace gs::net {

// Puts the body of an answer into a stream as it arrives.
class AbstractDownloadHandlerStream : public DownloadHandler {
public:
    // No answer may take more of the device than this.
    static constexpr int64_t MaxLength = 512 << 20;
    // In bytes: the pieces in which a body is handed over, and a buffer that suits a file behind the stream.
    static constexpr size_t DownloadBufferSize = 16384;
    static constexpr size_t FileBufferSize = 4096;

    explicit AbstractDownloadHandlerStream(std::shared_ptr<Stream> stream) : stream(std::move(stream)) {}

    void ReceiveContentLength(int64_t length) override;
    // Every byte is in the stream.
    bool IsCompleted() const { return isCompleted; }
    // Why the stream has refused something, if it has.
    const std::exception_ptr &Failure() const { return failure; }
    // From its return on, nothing touches the stream.
    virtual void FinishWriting() {}

protected:
    // The message is logged with what remains, when that is nothing.
    void CountWritten(size_t count, std::string_view completedMessage);

    const log::DefaultLogger logger = LoggerFactory::GetLogger<AbstractDownloadHandlerStream>();
    const std::shared_ptr<Stream> stream;
    // None unless a length was announced.
    std::optional<int64_t> pendingWriteCount;
    std::exception_ptr failure;
    bool isCompleted = false;
};

class DownloadHandlerStream : public AbstractDownloadHandlerStream {
public:
    using AbstractDownloadHandlerStream::AbstractDownloadHandlerStream;

    bool ReceiveData(ByteView piece) override;
    void CompleteContent() override;
};

// Writes each piece on another thread while the next one comes.
class DownloadHandlerAsyncStream : public DownloadHandlerStream {
public:
    using DownloadHandlerStream::DownloadHandlerStream;

    bool ReceiveData(ByteView piece) override;
    void FinishWriting() override;

private:
    // Yields how many bytes it has written.
    std::future<size_t> write;
};

}
