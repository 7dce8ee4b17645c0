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
    // Also false if the popup is to be shown again, because the player hasn't taken its gift.
    virtual bool StartPopupSeen() const = 0;
    virtual int64_t CurrentScore() const = 0;
    virtual bool BlockStartPopupAfterScore() const = 0;
    virtual bool PrerequisiteScoreComplete() const = 0;
    // The component that counts the score, and the icon of what it counts. Either may be null.
    virtual IProgressCoordinatorComponent *TryGetLeaderboardProgressCoordinatorComponent() const { return nullptr; }
    virtual Hostside::Sprite *ProgressSprite() const { return nullptr; }
};

// A ranking whose score comes from wins in a row.
class ILeaderboardMultiplierGemPvpModel : public virtual ILeaderboardEventGemPvpModel, public virtual IGemModel {
public:
    // Whether the banner in the out-of-moves popup animates the loss of the streak.
    virtual bool AnimateDesperateBuyBanner() const { return false; }
};

// A ranking whose score counts what rainbow cakes hit in won levels.
class IRainbowCakeLeaderboardGemPvpModel : public virtual ILeaderboardEventGemPvpModel {};

}
