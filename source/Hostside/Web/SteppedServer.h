#pragma once

#include <cstdint>
#include <string_view>

namespace Hostside {

// A server inside this program for tests and tours, which play stepped frames as fast as they can. Hundreds would pass
// before a socket answers, and every time-out would fire. So each frame first sends the new requests to this server,
// one by one in their order, and waits in real time until each has ended or the server holds it back.
//
// Each request carries a number, its ticket, in a header. All calls come from the main thread.
class ISteppedServer {
public:
    static constexpr std::string_view TicketHeader = "X-Stepped-Ticket";

    virtual bool Serves(std::string_view address) const = 0;
    // Whether the request has arrived, but will get no answer until it is let go.
    virtual bool IsHolding(int64_t ticket) const = 0;
    // Answers the request if it is held and its delay is over. Called once a frame for each request.
    virtual void LetGoIfDue(int64_t ticket) = 0;
    // Called when nobody waits for the answer any more.
    virtual void Abandon(int64_t ticket) = 0;

protected:
    ~ISteppedServer() = default;
};

// While this object lives, frames wait for the server's answers (see ISteppedServer), even after ResetProcessState.
// Blocking requests and those to other servers run in real time.
class SteppedServerScope {
public:
    explicit SteppedServerScope(ISteppedServer &server);
    ~SteppedServerScope();
    SteppedServerScope(const SteppedServerScope &) = delete;
    SteppedServerScope &operator=(const SteppedServerScope &) = delete;

private:
    ISteppedServer *previous;
};

}

using namespace Hostside;
