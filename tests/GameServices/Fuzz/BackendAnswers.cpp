// Whatever a backend answers, the client throws nothing, ends every operation once, and can start again from what it
// has saved. Each line of the input is one answer: a character that picks the status, then the body.

#include "Foundation/Describe.h"
#include "Foundation/Fuzzing.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "GameServices/GS.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/net/OfflineNetwork.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"

#include <deque>
#include <unistd.h>

namespace {

// Global, since the injector creates the network and the input can't be handed to it. Both runs of
// Play draw from it, so the second client gets what the first has left.
std::deque<std::string> answers;

struct ScriptedNetwork : gs::net::OfflineNetwork {
    explicit ScriptedNetwork(gs::system::SystemServices &sys) : sys(sys) {}
    static void Describe(TypeDescription<ScriptedNetwork> type) { type.Constructor<gs::system::SystemServices &>(); }

    // Takes one answer for each request, whatever its address, and acts as an offline network when
    // none is left.
    void Load(gs::net::NetworkRequest request) override {
        if (answers.empty())
            return OfflineNetwork::Load(std::move(request));
        gs::net::NetworkResponse response(request.RequestId);
        // A line "5{}" gives status 500 with the body "{}". Lines are never empty, so the first
        // character exists, and a line of one character gives an empty body.
        response.Status = answers.front()[0] == '3' ? 403 : answers.front()[0] == '5' ? 500 : 200;
        response.Body = ByteView(answers.front().substr(1)).Copy();
        // The id includes the character of the status, so it can change from one answer to the
        // next.
        response.SetHeaders({{"Content-Type", "application/json"}, {"x-gs-clientid", answers.front().substr(0, 2)}});
        answers.pop_front();
        // Answers later through the system services and not within Load. The response is captured
        // by value, as the local is gone by then.
        sys.DelayedExecution(0, [callback = request.Callback, response] { callback(response); });
    }

    gs::system::SystemServices &sys;
};
DESCRIBED_TYPE(ScriptedNetwork, "gs.net.ScriptedNetwork")

void Play(ManualClock &clock) {
    const Dictionary services{{"gs.net.Network", "gs.net.ScriptedNetwork"},
                              {"gs.crm.CustomerRelationshipManager", "gs.crm.NullCustomerRelationshipManager"},
                              {"gs.log.LogManager", "gs.log.NullLogManager"}};
    gs::GS::Init({{"gameId", "fuzz"},
                  {"version", 2},
                  {"platform", "android"},
                  {"appVersion", "1"},
                  {"locale", "en"},
                  {"store", "android"},
                  {"deviceIdentifier", "fuzz"},
                  {"di", services}},
                 [] {});
    const auto injector = gs::GS::GetInjector();
    auto &ops = injector->GetService<gs::async::AsyncOpManager>();
    auto &state = injector->GetService<gs::state::StateManager>();
    int open = 0;
    for (int frame = 0; frame < 40; ++frame) {
        // Holds at frames 1, 7, 13, 19 and 25, which makes five operations and leaves the last one
        // 15 steps to end.
        if (frame % 6 == 1 && frame < 30) {
            ++open;
            ops.AsyncOp("op", nullptr, [&open](const Dictionary &) { --open; });
            // A new value each time, so that Update has a change to handle.
            state.UserState().Set("frame", frame);
            state.Update();
        }
        // The clock and the frame loop advance together, so waits measured by either come due.
        clock.Advance(TimeSpan::FromSeconds(1));
        FrameLoop::Current().Step(TimeSpan::FromSeconds(1));
    }
    // Each operation adds one and each callback takes one away, so a lost or a repeated callback
    // leaves a count other than 0.
    Expect(open == 0);
    // The pause makes the client save, so it must come before Reset. The next Play starts from
    // these files.
    Stage::Current().SetPaused(true);
    gs::GS::Reset();
    Stage::Current().SetPaused(false);
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    // The process id keeps fuzzers that run side by side out of each other's folders.
    const auto folder = std::filesystem::temp_directory_path() / ("BackendAnswers" + ToText(getpid()));
    Folders::SetRoot(folder);
    // Exceptions that are caught and only logged on the way count as failures too.
    Console::AddHandler([](const ConsoleEntry &entry) { Expect(entry.kind != ConsoleKind::Exception); });
    const std::vector<std::string> lines = SplitNonEmpty(ByteView(data, size).Text(), "\n");
    answers.assign(lines.begin(), lines.end());

    // Shared by both runs, so the second client starts 40 seconds after the first and finds its
    // saved data older.
    ManualClock clock;
    Play(clock);
    Play(clock);
    ResetProcessState();
    std::filesystem::remove_all(folder);
    return 0;
}
