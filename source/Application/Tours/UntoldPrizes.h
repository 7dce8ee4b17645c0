#pragma once

#include "Application/Tours/Tour.h"

#include <set>

namespace Tarrowby {

// Looks for prizes that nobody tells the player of when the game is ended too soon. Whenever something was granted and
// not yet told, what lies on the disk is kept. When the tour has ended, the game starts from each of these moments, at
// once and a day later: it must tell each prize there, once, and leave him all its minutes.
class UntoldPrizes {
public:
    explicit UntoldPrizes(Tour &tour) : tour(tour) {}

    // After each frame.
    void Look();
    // False, after naming them, where any is missing.
    bool Check();

private:
    struct Moment {
        std::string name;
        std::string line;
        std::vector<std::string> prizes;
    };

    Objection PlayOn(const Moment &moment, TimeSpan later);

    Tour &tour;
    std::vector<Moment> moments;
    // Each once, however often it is seen.
    std::set<std::vector<std::string>> known;
    std::vector<std::string> prizes;
    TimeSpan since;
    bool isChecking = false;
};

}
