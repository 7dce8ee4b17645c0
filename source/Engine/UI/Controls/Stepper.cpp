/*
 * Sends button clicks, range changes and the initial value through SetValue, which clamps the
 * number, refreshes the text and both buttons, and raises the event only if the number has
 * changed.
 */
#include "Engine/UI/Controls/Stepper.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Norvex {

void Stepper::Describe(TypeDescription<Stepper> type) {
    type.Base<Component>()
        .Fields<&Stepper::value, &Stepper::minValue, &Stepper::maxValue, &Stepper::number, &Stepper::less,
                &Stepper::more>();
}
DESCRIBED_TYPE(Stepper, "Norvex.Stepper")

void Stepper::OnCreated() {
    less->Clicked.Add({this, [this] { SetValue(value - 1); }});
    more->Clicked.Add({this, [this] { SetValue(value + 1); }});
    SetValue(value);
}

void Stepper::SetValue(int32_t wanted) {
    // In a range of 1 to 99, a wanted 100 becomes 99. The lower bound is applied last, so it wins
    // if the bounds cross.
    const int32_t before = std::exchange(value, std::max(minValue, std::min(wanted, maxValue)));
    number->SetText(std::to_string(value));
    less->SetInteractable(value > minValue);
    more->SetInteractable(value < maxValue);
    if (value != before)
        ValueChanged.Raise(value);
}

void Stepper::SetRange(int32_t lowest, int32_t highest) {
    minValue = lowest;
    maxValue = highest;
    SetValue(value);
}

}
