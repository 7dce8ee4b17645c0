#pragma once

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Makes the rows of a long list: those that are seen at once, and the others a few in each frame, so that the game goes
// on smoothly.
struct RowsInTurn {
    static constexpr size_t First = 6;
    static constexpr size_t PerFrame = 2;

    template <typename MakeRow>
    static Routine Make(size_t count, MakeRow makeRow) {
        for (size_t i = 0; i < count; ++i) {
            if (i >= First && (i - First) % PerFrame == 0)
                co_await NextFrame();
            makeRow(i);
        }
    }
};

}
