#pragma once

#include "Foundation/Bytes.h"

#include <optional>
#include <string>

namespace gs::companion {

// A non-blocking IPv4 socket. Throws an Error for whatever the system refuses.
class Socket {
public:
    enum class Protocol { Udp, Tcp };

    explicit Socket(Protocol protocol);
    Socket(const Socket &) = delete;
    Socket &operator=(const Socket &) = delete;
    ~Socket();

    void Bind(const std::string &ip, uint16_t port);
    // Only begins to connect; a failure may show at the next use.
    void Connect(const std::string &ip, uint16_t port);

    // Returns the number of bytes received: 0 if the peer has closed the connection, nullopt if there is no data yet.
    std::optional<size_t> Receive(std::span<uint8_t> target, std::string *senderIp = nullptr);
    // Returns how many of the bytes were sent.
    size_t Send(ByteView bytes);

private:
    const int descriptor;
};

}
