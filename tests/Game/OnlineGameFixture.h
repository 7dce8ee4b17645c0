#pragma once

#include "Game/GameFixture.h"
#include "StandIns/Backend/TestBackend.h"

namespace Tarrowby {

// A base class of its own, so that the backend is created before the game that uses it.
struct WithBackend {
    // The clock while the backend starts. GameTest then brings its own, which begins at the same time.
    ManualClock clockAtStart;
    TestBackend backend{"content/backend"};
};

class OnlineGameTest : public WithBackend, public GameTest {
protected:
    // Makes the map's pages now. Otherwise they would come in the middle of a test, and ask the backend.
    OnlineGameTest() { MakeMapPages(); }
};

}
