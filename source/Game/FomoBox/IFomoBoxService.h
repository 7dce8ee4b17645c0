#pragma once

#include <cstdint>
#include <vector>

namespace Tarrowby {

class FomoBox;

// The boxes that open after some time.
class IFomoBoxService {
public:
    virtual ~IFomoBoxService() = default;
    // In the order of their slots.
    virtual std::vector<const FomoBox *> OwnedBoxes() const = 0;
    // The one whose time runs: else none, and -1.
    virtual const FomoBox *CurrentBox() const = 0;
    virtual int32_t CurrentBoxIndex() const = 0;

    virtual bool CanSurfaceMainPopupPostLose() = 0;
    virtual bool CanSurfaceMainPopupPostWin() = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
