#pragma once

#include <string>
#include <string_view>

namespace Hostside {

// The address of the game's servers: the program is started with it, and all other addresses are made from it. It
// outlives a reset of the process-wide state.
class ServerRoot {
public:
    // An address such as "http://127.0.0.1:8480", without a slash at the end. If none was set, it is a closed port of
    // this machine.
    static std::string Address();
    // Replaces every "{server}" in the text with the address: for content and settings.
    static std::string Fill(std::string_view text);

    // Makes the address the current one, for all threads, until the object is destroyed, which restores the previous
    // address. Such objects must be destroyed in reverse order.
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
