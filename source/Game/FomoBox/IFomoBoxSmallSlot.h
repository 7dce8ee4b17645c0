#pragma once

#include <cstdint>

namespace Tarrowby {

class FomoBox;

// A component that shows one of the player's boxes, or an empty place.
class IFomoBoxBaseSlot {
public:
    virtual ~IFomoBoxBaseSlot() = default;
    virtual void SetupWithBox(const FomoBox *box, int32_t index) = 0;
};

class IFomoBoxSmallSlot : public virtual IFomoBoxBaseSlot {
public:
    virtual void Initialize() = 0;
    virtual void SetShowTimerIfBoxInactive(bool shows) = 0;
    virtual void SetSelected() = 0;
    virtual void SetDeselected() = 0;
};

}
