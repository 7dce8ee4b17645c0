#pragma once

namespace Tarrowby {

// The boxes that open after some time.
class IFomoBoxService {
public:
    virtual ~IFomoBoxService() = default;
    virtual bool CanSurfaceMainPopupPostLose() = 0;
    virtual bool CanSurfaceMainPopupPostWin() = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
