#pragma once

#include "Application/Tours/Tour.h"

#include <set>

namespace Tarrowby {

// Looks for prizes that the player never hears of if the game ends too soon. Whenever a prize was granted but not shown
// yet, the saved files are kept. After the tour, the game starts from each of these moments, at once and a day later:
// it must then show each of these prizes once, and leave the player all minutes of the timed ones.
class UntoldPrizes {
public:
    explicit UntoldPrizes(Tour &tour) : tour(tour) {}

    // Called after each frame. If prizes were granted but not shown yet, copies the game's saved files for Check.
    void Look();
    // Called after the tour. Starts the game from the saved files that Look has kept, and reports mistakes, such as a
    // prize that is never shown. Returns false if there are any.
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
    // Sets of prizes that were granted but not shown yet. Look copies the saved files only once for each set.
    std::set<std::vector<std::string>> known;
    std::vector<std::string> prizes;
    TimeSpan since;
    bool isChecking = false;
};

}
