#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Hostside {
class Sprite;
}

namespace Tarrowby {

class IProgressCoordinatorComponent;

class ILeaderboardEventGemPvpModel : public virtual Norvex::IEventModel {
public:
    virtual bool IsForceClaimActive() const = 0;
    // The flag "startPopupSeen" of its state.
    virtual bool StartPopupSeen() const = 0;
    virtual int64_t CurrentScore() const = 0;
    virtual bool BlockStartPopupAfterScore() const = 0;
    virtual bool PrerequisiteScoreComplete() const = 0;
    // Counts its score. Either may be none.
    virtual IProgressCoordinatorComponent *TryGetLeaderboardProgressCoordinatorComponent() const { return nullptr; }
    virtual Hostside::Sprite *ProgressSprite() const { return nullptr; }
};

// Its score comes from wins in a row.
class ILeaderboardMultiplierGemPvpModel : public virtual ILeaderboardEventGemPvpModel, public virtual IGemModel {
public:
    // The out-of-moves popup shows how the streak would be lost.
    virtual bool AnimateDesperateBuyBanner() const { return false; }
};

// The one that belongs to the portal of the super rainbow cake.
class IRainbowCakeLeaderboardGemPvpModel : public virtual ILeaderboardEventGemPvpModel {};

}
