#pragma once

#include "Foundation/Target.h"

#include <vector>

namespace Hostside {

class WebRequest;

// Keeps all requests moving, once a frame.
class WebLoop final : public Target {
public:
    static WebLoop &Current();
    WebLoop();
    ~WebLoop() override;

    void Add(WebRequest &request);
    void Remove(WebRequest &request);

    // Called in a forked copy of the process, which has a stepped server of its own: that server doesn't know the
    // requests that are under way, so they are sent again.
    void SendAnewAfterFork();

private:
    void Run();
    // Waits in real time until the request has ended, or until the stepped server (SteppedServer.h) holds it back.
    void RunStepped(WebRequest &request);

    // The object with which the HTTP library runs several transfers at once.
    void *const transfers;
    std::vector<WebRequest *> requests;
};

}

using namespace Hostside;
