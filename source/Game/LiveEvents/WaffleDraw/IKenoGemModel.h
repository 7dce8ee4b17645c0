#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class MultiplierWinStreakProgressCoordinator;

class IKenoGemModel : public virtual Norvex::IEventModel {
public:
    // A card that the player has handed in, and what it has won.
    struct ScoredCard;

    // The server's time is known.
    virtual bool TimeValid() const = 0;
    // Counts its score. May be none.
    virtual MultiplierWinStreakProgressCoordinator *ProgressCoordinator() const { return nullptr; }
    // The player takes part in the drawing.
    virtual bool HasSubmittedCard() const { return false; }
    // The event has ended.
    virtual bool ReadyForDrawing() const = 0;
    // The flag "skipToRewards" of its state.
    virtual bool SkipToRewards() const = 0;

    // --- For the notices of its badge ---

    // With the tickets that the player has, the present card can be filled.
    virtual bool CanSubmitCard() const { return false; }
    // So, and some wins have passed since he was last told.
    virtual bool CanShowPickNowSlider() const { return false; }
    virtual void SetWinsSincePickNowSliderShown(int32_t) {}
    // Only until the program ends.
    virtual bool ServerErrorSliderShown() const { return false; }
    virtual void SetServerErrorSliderShown(bool) {}
};

}
