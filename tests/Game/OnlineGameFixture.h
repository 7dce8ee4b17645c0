#pragma once

#include "Game/GameFixture.h"
#include "StandIns/Backend/TestBackend.h"

namespace Tarrowby {

// Before the game that knows it.
struct WithBackend {
    // For the backend's first start: the game's own clock comes later, and begins at the same time.
    ManualClock clockAtStart;
    TestBackend backend{"content/backend"};
};

// The running game with a backend.
class OnlineGameTest : public WithBackend, public GameTest {
protected:
    // The pages would come in the midst of a test, and ask the backend.
    OnlineGameTest() { MakeMapPages(); }
};

}
