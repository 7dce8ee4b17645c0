#pragma once

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class Label;
class Transform;
}

namespace Tarrowby {

// A line that rises from its place and fades.
class RisingMessage {
public:
    // While it rests. What it stands on rises with it, if that is given.
    void SetUp(const Ref<Label> &newLabel, Transform *newStand = nullptr);

    // While one is seen, others are passed over.
    void Show(std::string_view text, float height, float seconds);
    bool IsSeen() const { return !rising.IsOver(); }
    void Cancel();

private:
    static Routine Rise(Ref<Transform> stand, float from, float height, float seconds);

    Ref<Label> label;
    Ref<Transform> stand;
    float restingHeight = 0;
    Routine rising;
};

}
