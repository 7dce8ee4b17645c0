#pragma once

#include <cstdint>

namespace Tarrowby {

class FomoBox;

// A component that shows one of the player's boxes, or an empty place.
class IFomoBoxSmallSlot {
public:
    virtual ~IFomoBoxSmallSlot() = default;
    virtual void Initialize() = 0;
    virtual void SetShowTimerIfBoxInactive(bool shows) = 0;
    virtual void SetupWithBox(const FomoBox *box, int32_t index) = 0;
    virtual void SetSelected() = 0;
    virtual void SetDeselected() = 0;
};

}
