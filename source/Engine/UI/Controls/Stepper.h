#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

// A whole number between two buttons that change it. Each button is switched off at its end of the range.
class Stepper final : public Component {
public:
    Signal<Stepper, int32_t> ValueChanged;

    int32_t Value() const { return value; }
    void SetValue(int32_t wanted);
    void SetRange(int32_t lowest, int32_t highest);

    static void Describe(TypeDescription<Stepper> type);

private:
    void OnCreated() override;

    int32_t value = 1;
    int32_t minValue = 1;
    int32_t maxValue = 99;
    Ref<Label> number;
    Ref<Button> less;
    Ref<Button> more;
};

}
