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

    // Sends the stepped server (SteppedServer.h) all unanswered requests again. Called in a forked copy of the process,
    // whose own server doesn't know them.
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
