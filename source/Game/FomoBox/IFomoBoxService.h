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
    virtual bool CanFitNewBoxInInventory() const = 0;

    // --- The box that the level which is played can earn, by breaking so many pieces in one move ---

    // None without one, and once the player owns it.
    virtual const FomoBox *PotentialBox() const = 0;
    // It is the last of those that the player owns.
    virtual bool PotentialBoxObtained() const = 0;
    virtual int32_t PotentialBoxMinBrokenPieces() const = 0;
    // The level has shown what came of it.
    virtual void OnInLevelFillShown() = 0;
    virtual bool CanShowInLevelFTUE() const = 0;
    virtual void OnInLevelFTUEStarted() = 0;
    virtual void OnInLevelFTUECompleted() = 0;

    virtual bool CanSurfaceMainPopupPostLose() = 0;
    virtual bool CanSurfaceMainPopupPostWin() = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;
};

}
