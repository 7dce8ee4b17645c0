#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class MultiplierWinStreakProgressCoordinator;

class IKenoGemModel : public virtual Norvex::IEventModel {
public:
    // A card that the player has handed in, and what it has won.
    struct ScoredCard;

    // Whether the servers' time is known.
    virtual bool TimeValid() const = 0;
    // The component that counts the event's score. May be null.
    virtual MultiplierWinStreakProgressCoordinator *ProgressCoordinator() const { return nullptr; }
    // Whether the player takes part in the drawing.
    virtual bool HasSubmittedCard() const { return false; }
    // Whether the event has ended.
    virtual bool ReadyForDrawing() const = 0;
    // Whether the player has seen the results, so that only the rewards are left to claim.
    virtual bool SkipToRewards() const = 0;

    // --- For the notices of its badge ---

    // Whether the player has enough tickets to fill the current card.
    virtual bool CanSubmitCard() const { return false; }
    // Whether the card can be filled, and some wins have passed since the player was last told so.
    virtual bool CanShowPickNowSlider() const { return false; }
    virtual void SetWinsSincePickNowSliderShown(int32_t) {}
    // Whether the player has been shown a server error in this run of the program.
    virtual bool ServerErrorSliderShown() const { return false; }
    virtual void SetServerErrorSliderShown(bool) {}
};

}
