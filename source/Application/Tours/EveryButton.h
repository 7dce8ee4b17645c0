#pragma once

namespace Tarrowby {

class Tour;

// Does what --every-button asks for: wherever a tour taps, copies of the process tap every other button within reach,
// and watch the screen for two seconds. The tour itself goes on as if nothing had happened.
//
// A button is reported if the screen doesn't change, or if the tap leaves a trigger pending in an animator, where it
// may act later. tests/tours/silent-buttons.txt lists the buttons for which that is intended.
class EveryButton {
public:
    static void Try(Tour &tour);
    // Throws a TourFailure if Try has found a faulty button. Called at the tour's end.
    static void RequireAnswers(const Tour &tour);
};

}
