#pragma once

#include <string>
#include <string_view>

namespace Hostside {

// Where the game's servers are: the one address that the program is started with, and that all others are made from.
// It outlives a reset of the process-wide state.
class ServerRoot {
public:
    // Such as "http://127.0.0.1:8480", without a slash at the end. Outside any scope a closed port of this machine.
    static std::string Address();
    // For addresses in content and settings: the text with the address in place of every "{server}".
    static std::string Fill(std::string_view text);

    // Makes the address the current one, for all threads, until the object ends. They end in reverse order.
    explicit ServerRoot(std::string_view address);
    ~ServerRoot();
    ServerRoot(const ServerRoot &) = delete;
    ServerRoot &operator=(const ServerRoot &) = delete;

private:
    const std::string address;
    const ServerRoot *const previous;
};

}

using namespace Hostside;
