#pragma once

#include "Foundation/Signal.h"
#include "GameServices/companion/Socket.h"
#include "GameServices/log/Logger.h"

namespace gs::companion {

// Splits the data of a connection into messages. Any failure ends the reading, even one of a handler.
class SocketDataReader {
public:
    static constexpr size_t TRUNK_SIZE = 65535;
    static constexpr size_t MAX_MESSAGE_SIZE = 16 << 20;

    // Begins to read a new connection, and drops what the last one has left over.
    void Start();
    // Reads the data that has arrived.
    void Poll(Socket &client);

    Signal<SocketDataReader> OnComplete;
    // The message that has just been completed.
    const std::string &Data() const { return message; }
    // Raised when the peer has closed the connection, or when it has broken.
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
