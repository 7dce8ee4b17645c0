#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

namespace gs::connection {
struct Request;
}

namespace gs::backend {

class BackendDelegate {
public:
    virtual ~BackendDelegate() = default;

    // Also called for failures: the answer then has "_error".
    virtual void OnResponse(uint32_t requestId, const Dictionary &answer) = 0;
    // The connection is lost: the delegate must send unanswered requests again.
    virtual void OnDisconnect() = 0;
};

// Sends requests to the backend, and keeps the client id that the backend has given the player.
class Backend {
public:
    virtual ~Backend() = default;

    virtual OptionalText ClientId() const = 0;
    Signal<Backend> OnClientIdChange;

    BackendDelegate *Delegate() const { return delegate; }
    void SetDelegate(BackendDelegate *newDelegate) { delegate = newDelegate; }

    virtual bool IsConnected() const = 0;
    virtual void Connect(Action success, Foundation::Delegate<void(const std::string &message)> error) = 0;
    virtual void SendRequest(const connection::Request &request) = 0;
    virtual void CancelRequest(uint32_t requestId) = 0;

protected:
    void RaiseClientIdChange() { OnClientIdChange.Raise(); }

private:
    BackendDelegate *delegate = nullptr;
};

}
