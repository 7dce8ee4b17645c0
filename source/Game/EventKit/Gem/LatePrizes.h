#pragma once

namespace Tarrowby {

// What an event pays by itself, once its time is over or the servers have answered. By then the player may be on the
// map, which has shown him his other prizes.
struct LatePrizes {
    // As soon as he rests there. If he is somewhere else, his next arrival shows them.
    static void Show();
};

}
