#pragma once

#include "Foundation/Json.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "StandIns/Backend/TestBackend.h"

#include <unistd.h>

// A real client against a running backend, with a data folder of its own. Change the descriptor, then Start():
//
//     Use("gs.store.Store", "gs.store.MemoryStore");
//     descriptor.Set("state0", Tree("{coins: 5}"));
//     Start();
//     Service<gs::state::StateManager>().Update();
//     Wait(1);
//     EXPECT_EQ(backend.Bodies("/dsu").size(), 1);
class GSClientTest : public StageTest {
protected:
    explicit GSClientTest(const std::filesystem::path &seedFolder = {}) : backend(seedFolder) {
        std::filesystem::remove_all(folder);
        Folders::SetRoot(folder);
    }
    ~GSClientTest() override {
        ResetProcessState();
        std::filesystem::remove_all(folder);
    }

    // Reads relaxed JSON. Whole numbers have 64 bits.
    static Dictionary Tree(std::string_view json) { return Json::Parse(Json::ToStrict(json)).AsDictionary(); }
    void Use(std::string_view service, std::string_view className) {
        descriptor["di"].AsDictionary().Set(service, className);
    }

    // Returns when the bootstrap is over, and says whether the client has come up.
    bool Start() {
        const auto isOver = std::make_shared<bool>(false);
        gs::GS::Init(descriptor, [isOver] { *isOver = true; });
        for (int frames = 0; !*isOver && frames < 3000; ++frames)
            Step(1, frame);
        return *isOver && gs::GS::GetAPI();
    }
    // Restarts as the app does: with a pause, which saves, and a new client on the same files.
    bool Restart() {
        Stage::Current().SetPaused(true);
        gs::GS::Reset();
        Stage::Current().SetPaused(false);
        return Start();
    }
    // Advances the time in frames of 10 ms.
    void Wait(double seconds) { Step(int(seconds * 100 + 0.5), frame); }

    template <typename T>
    T &Service() {
        return Require(gs::GS::GetInjector(), "client").GetService<T>();
    }

    const TimeSpan frame = TimeSpan::FromMilliseconds(10);
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("GSClient" + ToText(getpid()));
    TestBackend backend;
    const Dictionary descriptor{
        {"gameId", "tarrowby"},
        {"version", 2},
        {"platform", "android"},
        {"appVersion", "1.0"},
        {"locale", "en_US"},
        {"store", "android"},
        {"deviceIdentifier", "device-1"},
        {"http", Dictionary{{"url", backend.Address() + "/gs/"}}},
        {"di", Dictionary{{"gs.log.LogManager", "gs.log.TraceLogManager"},
                          {"gs.crm.CustomerRelationshipManager", "gs.crm.NullCustomerRelationshipManager"}}},
    };
};
