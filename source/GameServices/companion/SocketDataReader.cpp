#include "GameServices/companion/SocketDataReader.h"

#include "Foundation/Streams.h"
#include "GameServices/companion/CompanionUtils.h"

namespace gs::companion {

void SocketDataReader::Start() {
    pending.clear();
    isReading = true;
}

void SocketDataReader::Poll(Socket &client) {
    std::optional<size_t> count;
    try {
        count = isReading ? client.Receive(buffer) : std::nullopt;
    } catch (...) {
        logger.Warn("Error getting stream {0}", std::current_exception());
        count = 0;
    }
    if (count == 0) {
        isReading = false;
        return OnClose.Raise();
    }
    try {
        pending.insert(pending.end(), buffer.begin(), buffer.begin() + ptrdiff_t(count.value_or(0)));
        while (isReading && TakeMessage())
            OnComplete.Raise();
    } catch (...) {
        logger.Warn("Error reading stream {0}", std::current_exception());
        isReading = false;
    }
}

bool SocketDataReader::TakeMessage() {
    constexpr size_t start = CompanionUtils::LENGTH_SIZE;
    if (pending.size() < start)
        return false;
    const size_t length = ViewStream(pending).Read<uint32_t>(std::endian::big);
    if (length > MAX_MESSAGE_SIZE)
        throw FormatError(Format("A message of {0} bytes is too long", length));
    if (pending.size() < start + length)
        return false;
    message = ByteView(pending).Text().substr(start, length);
    pending.erase(pending.begin(), pending.begin() + ptrdiff_t(start + length));
    return true;
}

}
