#pragma once

#include "Foundation/Streams.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Web/WebRequest.h"

#include <future>

namespace gs::net {

// Puts the body of an answer into a stream as it arrives.
class AbstractDownloadHandlerStream : public DownloadHandler {
public:
    // The largest answer that is accepted, in bytes.
    static constexpr int64_t MaxLength = 512 << 20;
    // In bytes: the size of the pieces in which a body is handed over, and of the buffer for a file.
    static constexpr size_t DownloadBufferSize = 16384;
    static constexpr size_t FileBufferSize = 4096;

    explicit AbstractDownloadHandlerStream(std::shared_ptr<Stream> stream) : stream(std::move(stream)) {}

    void ReceiveContentLength(int64_t length) override;
    // Whether all bytes have been written to the stream.
    bool IsCompleted() const { return isCompleted; }
    // The error with which the stream has refused data, or null.
    const std::exception_ptr &Failure() const { return failure; }
    // Ends all writing: afterwards, nothing uses the stream any more.
    virtual void FinishWriting() {}

protected:
    // Counts bytes as written. After the last one, logs the message, in which {0} is the number of bytes still to come:
    // 0, or negative if more came than announced.
    void CountWritten(size_t count, std::string_view completedMessage);

    const log::DefaultLogger logger = LoggerFactory::GetLogger<AbstractDownloadHandlerStream>();
    const std::shared_ptr<Stream> stream;
    // How many bytes are still to come; missing if no length was announced.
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
    // The write in progress. Its result is the number of bytes written.
    std::future<size_t> write;
};

}
