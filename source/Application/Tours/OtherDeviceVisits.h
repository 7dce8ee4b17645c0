#pragma once

#include "Application/Tours/Tour.h"

namespace Tarrowby {

// Between an end of the game and its next start, the player opens it on another device, which knows nothing of what he
// has done since the tour's first minutes. Then the tour goes on as if nothing had happened.
class OtherDeviceVisits {
public:
    // What he does there is a script in the tours' steps/visits.
    OtherDeviceVisits(Tour &tour, const std::string &script);

    // After each step.
    void Look();
    // Before each start of the game.
    void Visit();

private:
    void CopyDevice() const;
    void GiveOwnName() const;
    void Play() const;

    Tour &tour;
    const TourScript script;
    const std::filesystem::path files;
    bool isVisiting = false, hasNews = false;
};

}
