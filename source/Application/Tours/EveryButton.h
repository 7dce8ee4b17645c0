#pragma once

namespace Tarrowby {

class Tour;

// Carries out --every-button: wherever a tour taps, copies of the process tap every other button within reach. The tour
// itself isn't affected.
//
// Reports a button if the screen doesn't change within two seconds, or if the tap leaves a trigger pending in an
// animator, where it may act later. tests/tours/silent-buttons.txt lists the buttons for which that is intended.
class EveryButton {
public:
    static void Try(Tour &tour);
    // Throws a TourFailure if Try has found a faulty button. Called at the tour's end.
    static void RequireAnswers(const Tour &tour);
};

}
