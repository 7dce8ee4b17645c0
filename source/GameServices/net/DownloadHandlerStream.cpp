/*
 * Writes the pieces of a body to a stream and counts down from the announced length. The plain
 * handler writes within ReceiveData; the async one starts a write and waits for it before the
 * next, so at most one is in progress. Errors of the stream are kept in `failure` instead of being
 * thrown to the sender.
 */
#include "GameServices/net/DownloadHandlerStream.h"

namespace gs::net {

// The stream is not resized to the announced length: half a download must not look like a whole one.
void AbstractDownloadHandlerStream::ReceiveContentLength(int64_t length) {
    logger.Debug("ReceiveContentLength(): contentLength={0}", length);
    pendingWriteCount = length;
}

void AbstractDownloadHandlerStream::CountWritten(size_t count, std::string_view completedMessage) {
    // With 20000 bytes announced, a piece of 16384 leaves 3616, and one of 3616 then completes the
    // download. Without an announced length, CompleteContent decides.
    if (!pendingWriteCount || (*pendingWriteCount -= int64_t(count)) > 0)
        return;
    logger.Debug(completedMessage, pendingWriteCount);
    isCompleted = true;
}

bool DownloadHandlerStream::ReceiveData(ByteView piece) {
    logger.Debug("DownloadHandlerStream.ReceiveData: count={0}", piece.size());
    try {
        stream->Write(piece);
    } catch (...) {
        failure = std::current_exception();
        logger.Error("Error downloading stream", failure);
        return false;
    }
    CountWritten(piece.size(), "DownloadHandlerStream.ReceiveData: remainingLength={0}");
    return true;
}

void DownloadHandlerStream::CompleteContent() {
    logger.Debug("DownloadHandlerStream.CompleteContent");
    // Must come before the position is read, since an async write may still be moving it.
    FinishWriting();
    if (failure)
        return;
    try {
        // Cuts off the rest of an older content that was longer.
        if (stream->CanSeek() && stream->Length() > stream->Position())
            stream->SetLength(stream->Position());
        stream->Flush();
    } catch (...) {
        failure = std::current_exception();
        logger.Error("Error downloading stream", failure);
    }
    if (!pendingWriteCount)
        logger.Debug("No pendingWriteCount - setting IsCompleted");
    isCompleted = !failure && pendingWriteCount.value_or(0) <= 0;
}

bool DownloadHandlerAsyncStream::ReceiveData(ByteView piece) {
    logger.Debug("DownloadHandlerAsyncStream.ReceiveData: count={0}", piece.size());
    FinishWriting();
    if (failure)
        return false;
    // The bytes are copied because the view needn't outlive this call. The plain stream pointer
    // stays valid: destroying `write` waits for the task, and happens before the base class
    // releases the stream.
    write = std::async(std::launch::async, [target = stream.get(), bytes = piece.Copy()] {
        target->Write(bytes);
        return bytes.size();
    });
    return true;
}

void DownloadHandlerAsyncStream::FinishWriting() {
    if (!write.valid())
        return;
    logger.Debug("DownloadHandlerAsyncStream.endWrite");
    try {
        // Rethrows an error of the write, and leaves the future invalid, so a repeated call
        // returns at once.
        CountWritten(write.get(), "pendingWriteCount = {0} - setting IsCompleted");
    } catch (...) {
        failure = std::current_exception();
        logger.Error("Error downloading stream: {0}", MessageOf(failure));
    }
}

}
