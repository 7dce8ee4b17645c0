#pragma once

#include "Foundation/Bytes.h"

#include <optional>
#include <string>

namespace gs::companion {

// An IPv4 socket that never waits. Whatever the system refuses is an Error.
class Socket {
public:
    enum class Protocol { Udp, Tcp };

    explicit Socket(Protocol protocol);
    Socket(const Socket &) = delete;
    Socket &operator=(const Socket &) = delete;
    ~Socket();

    void Bind(const std::string &ip, uint16_t port);
    // Only begins it; a failure may show at the next use.
    void Connect(const std::string &ip, uint16_t port);

    // How many bytes came, 0 when the peer has closed, and none while nothing is there.
    std::optional<size_t> Receive(std::span<uint8_t> target, std::string *senderIp = nullptr);
    // How many bytes it has taken.
    size_t Send(ByteView bytes);

private:
    const int descriptor;
};

}
