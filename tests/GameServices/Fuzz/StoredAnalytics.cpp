// Whatever the stored queue of the analytics holds, the client starts, and what it tracks afterwards is sent. The input
// is the entry's JSON text.

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/DefaultAnalytics.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/net/OfflineNetwork.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"

#include <unistd.h>

namespace {

// Counts the requests that mention the new event. It is global because the injector creates the
// network by its type name, which leaves the test no object to ask.
int postsOfTheNewEvent = 0;

struct CollectorNetwork : gs::net::OfflineNetwork {
    static void Describe(TypeDescription<CollectorNetwork> type) { type.Constructor<>(); }

    // Answers with status 200 before it returns, so no frames need to pass between a flush and the
    // look at the counter. A request without a body adds nothing, and one that names the event
    // several times adds one.
    void Load(gs::net::NetworkRequest request) override {
        postsOfTheNewEvent += request.RawBodyString && request.RawBodyString->find("NEW_EVENT") != std::string::npos;
        gs::net::NetworkResponse response(request.RequestId);
        response.Status = 200;
        request.Callback(response);
    }
};
DESCRIBED_TYPE(CollectorNetwork, "gs.net.CollectorNetwork")

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    Dictionary stored;
    try {
        const Value tree = Json::Parse(ByteView(data, size).Text());
        // Unusable input is left before any service or folder exists, so these early returns have
        // nothing to clean up.
        if (!tree.IsDictionary())
            return 0;
        stored = tree.AsDictionary();
    } catch (const Error &) {
        return 0;
    }
    const auto folder = std::filesystem::temp_directory_path() / ("StoredAnalytics" + ToText(getpid()));
    Folders::SetRoot(folder);
    Console::AddHandler([](const ConsoleEntry &entry) {
        if (entry.kind == ConsoleKind::Exception)
            abort();
    });

    ManualClock clock;
    // Maps each service to the type that implements it. The network's value has to match the name
    // in DESCRIBED_TYPE above.
    const Dictionary services{{"gs.net.Network", "gs.net.CollectorNetwork"},
                              {"gs.store.Store", "gs.store.MemoryStore"},
                              {"gs.state.StateManager", "gs.state.NullStateManager"},
                              {"gs.crm.CustomerRelationshipManager", "gs.crm.NullCustomerRelationshipManager"},
                              {"gs.log.LogManager", "gs.log.NullLogManager"}};
    gs::GS::Init({{"gameId", "fuzz"},
                  {"appId", "1"},
                  {"version", 2},
                  {"platform", "android"},
                  {"appVersion", "1"},
                  {"locale", "en"},
                  {"store", "android"},
                  {"deviceIdentifier", "fuzz"},
                  {"di", services}},
                 [] {});
    // Ten frames of one second let the start-up work finish. The clock and the frame loop are
    // moved together so that both kinds of timer see the same time.
    for (int frame = 0; frame < 10; ++frame) {
        clock.Advance(TimeSpan::FromSeconds(1));
        FrameLoop::Current().Step(TimeSpan::FromSeconds(1));
    }
    gs::di::DefaultInjector &injector = *gs::GS::GetInjector();
    injector.GetService<gs::connection::checker::ConnectionChecker>().NotifyStatusChange(true, true);
    auto &tracker = dynamic_cast<gs::analytics::DefaultAnalytics &>(injector.GetService<gs::analytics::Analytics>());
    // Recover is given only what IsSound accepts. If the entry is refused, the tracker goes on
    // with its present queue, and the new event must be sent all the same.
    if (tracker.IsSound(stored))
        tracker.Recover("", 0, stored);
    // Drops what was counted during the start and the recovery, where a stored request may carry
    // the same text.
    postsOfTheNewEvent = 0;
    tracker.TrackEvent("NEW_EVENT", Dictionary(), false);
    tracker.Flush();
    if (postsOfTheNewEvent == 0)
        abort();
    // The services go first, while the process state and the folder that they may use still exist.
    gs::GS::Reset();
    ResetProcessState();
    std::filesystem::remove_all(folder);
    return 0;
}
