#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IBingoChallengeQuestModel : public virtual Norvex::IQuestModel, public ICanShowProgress {
public:
    virtual bool OptedIn() const = 0;
    // The balls that a win at the current attempt brings, and the most that a player can have.
    virtual int32_t BallsEarnedOnWin() const = 0;
    virtual int32_t BallsCap() const = 0;
    // The balls on the card, those that still wait to go there, and how many waited when the level began.
    virtual int32_t BallsOnBoard() const = 0;
    virtual int32_t BallsInventory() const = 0;
    virtual int32_t PreLevelBallCount() const = 0;
};

class IBingoV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool IsStartPopupDue() const = 0;
    virtual bool EndAutoPopDisabled() const = 0;
    virtual bool HasInteractions() const = 0;
    virtual int32_t CoinPayout() const = 0;
    virtual int32_t SpinsPerWinFirstAttempt() const { return 0; }

    // --- For the badge's notices ---

    // True if the event is over, but the player can still play something.
    virtual bool CanShowLastChanceSlider() const { return false; }
    virtual void SetLastChanceSliderShown(bool) {}
    // True if the player has balls, and some levels have passed since he was last reminded of them.
    virtual bool CanShowDrawNowSlider() const { return false; }
    virtual void ResetDrawNowSliderLevelCount() {}
};

}
