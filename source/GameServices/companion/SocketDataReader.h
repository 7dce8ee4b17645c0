#pragma once

#include "Foundation/Signal.h"
#include "GameServices/companion/Socket.h"
#include "GameServices/log/Logger.h"

namespace gs::companion {

// Cuts what comes over a connection into its messages. A failure, also one of a handler, ends the reading.
class SocketDataReader {
public:
    static constexpr size_t TRUNK_SIZE = 65535;
    static constexpr size_t MAX_MESSAGE_SIZE = 16 << 20;

    // For a new connection.
    void Start();
    // Takes what has come.
    void Poll(Socket &client);

    Signal<SocketDataReader> OnComplete;
    // The message that is complete.
    const std::string &Data() const { return message; }
    // The peer has closed, or the connection has broken.
    Signal<SocketDataReader> OnClose;

private:
    bool TakeMessage();

    const log::DefaultLogger logger = LoggerFactory::GetLogger<SocketDataReader>();
    Bytes buffer = Bytes(TRUNK_SIZE);
    Bytes pending;
    std::string message;
    bool isReading = false;
};

}
