#pragma once

#include "Hostside/StageFixture.h"
#include "SecondEngine/BoardFromText.h"

namespace PuzzleGame {

// The base of tests with a board. Errors on the console fail a test that does not expect them.
struct BoardTest : StageTest, TestBoard {
    using TestBoard::Tick;
};

}
