#pragma once

namespace Tarrowby {

class Tour;

// With --every-button: wherever a tour taps, copies of the process tap each other button that can be reached there, and
// watch for two seconds. The tour itself goes on as if nothing had been.
//
// A button is named if nothing on the screen has changed, or if it has left a trigger behind, which may act on a later
// page. tests/tours/silent-buttons.txt lists what is meant to be so.
class EveryButton {
public:
    static void Try(Tour &tour);
    // At the tour's end: a TourFailure if there was any.
    static void RequireAnswers(const Tour &tour);
};

}
