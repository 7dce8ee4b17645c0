#pragma once

#include "Application/Tours/Tour.h"

namespace Tarrowby {

// Lets the player use a second device before each restart of the game in a tour, to find what gets lost between the two
// devices. The second one begins with the state of the tour's first minutes.
class OtherDeviceVisits {
public:
    // The script tells what the player does on the other device. It is in the tours' folder steps/visits.
    OtherDeviceVisits(Tour &tour, const std::string &script);

    // Must be called after each step of the tour. As soon as the backend has the player's current state, copies this
    // device's saved files for the other device.
    void Look();
    // Called before each start of the game.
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
