#include "GameServices/companion/Socket.h"

#include "Foundation/Errors.h"

#include <arpa/inet.h>
#include <system_error>
#include <unistd.h>

namespace gs::companion {

namespace {

[[noreturn]] void ThrowSocketError() { throw Error(std::generic_category().message(errno)); }

bool WouldWait() { return errno == EAGAIN || errno == EINPROGRESS || errno == EINTR; }

sockaddr_in AddressOf(const std::string &ip, uint16_t port) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port)};
    if (inet_pton(AF_INET, ip.c_str(), &address.sin_addr) != 1)
        throw FormatError("No IP address: " + ip);
    return address;
}

}

Socket::Socket(Protocol protocol)
    : descriptor(
          socket(AF_INET, (protocol == Protocol::Udp ? SOCK_DGRAM : SOCK_STREAM) | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    if (descriptor < 0)
        ThrowSocketError();
}

Socket::~Socket() { close(descriptor); }

void Socket::Bind(const std::string &ip, uint16_t port) {
    // Shares the port, as the companion may listen on this machine, too.
    const int on = 1;
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    const sockaddr_in address = AddressOf(ip, port);
    if (bind(descriptor, reinterpret_cast<const sockaddr *>(&address), sizeof address) != 0)
        ThrowSocketError();
}

void Socket::Connect(const std::string &ip, uint16_t port) {
    const sockaddr_in address = AddressOf(ip, port);
    if (connect(descriptor, reinterpret_cast<const sockaddr *>(&address), sizeof address) != 0 && !WouldWait())
        ThrowSocketError();
}

std::optional<size_t> Socket::Receive(std::span<uint8_t> target, std::string *senderIp) {
    sockaddr_in sender{};
    socklen_t size = sizeof sender;
    const ssize_t count =
        recvfrom(descriptor, target.data(), target.size(), 0, reinterpret_cast<sockaddr *>(&sender), &size);
    if (count < 0 && !WouldWait())
        ThrowSocketError();
    if (count < 0)
        return std::nullopt;
    if (char text[INET_ADDRSTRLEN]; senderIp)
        *senderIp = inet_ntop(AF_INET, &sender.sin_addr, text, sizeof text);
    return size_t(count);
}

size_t Socket::Send(ByteView bytes) {
    const ssize_t count = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count < 0 && !WouldWait())
        ThrowSocketError();
    return size_t(std::max<ssize_t>(count, 0));
}

}
