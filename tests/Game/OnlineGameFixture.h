#pragma once

#include "Game/BackendFixture.h"
#include "Game/GameFixture.h"

namespace Tarrowby {

// The running game with a backend.
class OnlineGameTest : public WithBackend, public GameTest {
public:
    class Started;
    using CopiedFrom = Started;
};

class OnlineGameTest::Started : public StartedWithBackend<OnlineGameTest> {
public:
    // The pages would come in the midst of a test, and ask the backend.
    Started() {
        MakeMapPages();
        MakeLevelScreen();
    }

private:
    std::filesystem::path Files() const override { return data; }
};

}
