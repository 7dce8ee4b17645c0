#pragma once

#include "Hostside/Frames/Routine.h"

namespace Hostside {
class Label;
class Transform;
}

namespace Tarrowby {

// A line of text that rises from its place and fades out.
class RisingMessage {
public:
    // Must be called while no message is shown. If the label stands on something that should rise too, pass that as
    // newStand.
    void SetUp(const Ref<Label> &newLabel, Transform *newStand = nullptr);

    // Shows a message. Ignored while another one is visible.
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
