#pragma once

#include "Foundation/Files.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/store/Store.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

namespace gs {

// A client whose state is watched on the wire and on the backend. Texts are JSON with single quotes.
class StateSyncTest : public GSClientTest {
protected:
    StateSyncTest() { descriptor.Set("state0", Tree("{inv: {x: 1, y: 2}}")); }

    static Client &Api() { return GS::Api(); }
    static std::string Text(const Value &tree) { return Replace(Json::Stringify(tree), "\"", "'"); }

    // Waits until both sides have the first state.
    void StartInStep() {
        ASSERT_TRUE(Start());
        Api().Update();
        Wait(2);
        backend.ForgetRequests();
    }
    static void Change(std::string_view key, const Value &value) {
        Api().State().Set(key, value);
        Api().Update();
    }
    // Writes a stored entry, as an earlier run would have left it.
    void LeaveEntry(std::string_view key, std::string_view entry) {
        WriteFile(Folders::PersistentData() / (std::string(key) + ".json"), Json::Stringify(Tree(entry)));
    }

    // The parameters of the requests of that name, without the out-of-band data.
    std::vector<std::string> Sent(const std::string &name) {
        std::vector<std::string> texts;
        for (const Dictionary &body : backend.Bodies("/" + name)) {
            body.Remove("_");
            texts.push_back(Text(body));
        }
        return texts;
    }
    void Script(const std::string &name, std::string_view answer, int count = 1) {
        backend.AddFault("/" + name, StandIns::Fault::Scripted(StandIns::Answer::OfJson(Tree(answer))), count);
    }
    auto States() { return backend.Steer<StandIns::PlayerStates>(); }
    std::string BackendState() { return Text(States()->Tree(backend.Player())); }
    // Advances the time in frames of one second.
    void WaitLong(int seconds) { Step(seconds, TimeSpan::FromSeconds(1)); }

    // Notes the event's name in `heard`.
    void Listen(auto &event, std::string name) {
        event.Add([this, name](const auto &...) { heard.push_back(name); });
    }
    std::vector<std::string> heard;
};

}
