#pragma once

#include "Game/Achievements/IAchievementModel.h"

#include "Foundation/Value.h"

namespace Norvex {
class PopupConfig;
}

namespace Tarrowby {

// Decides when the pieces that go off at a tap are explained to the player, and explained again.
class IFtueModPieceGameplayModel : public virtual IConfiguredAchievementModel {
public:
    // Whether it has a place on the welcome screen: special pieces can be tapped in the player's level.
    virtual bool ShouldShowComponent() const = 0;
    // Whether the popup before the level announces it.
    virtual bool CanShowPreLevelPopupDecorator() const = 0;
    virtual bool CanShowFtuePopup() const = 0;
    // The names of the pieces, in the order in which they are explained.
    virtual std::vector<Value> SurfacingOrderConfig() const = 0;
    // Those that have been explained.
    virtual const std::vector<std::string> &TutorialsShown() const = 0;
    // The piece whose turn it is; empty for none.
    virtual std::string GetNextFtueForSurfacing() const = 0;
    // The popup that explains it.
    std::shared_ptr<Norvex::PopupConfig> FtuePopup(const std::string &piece) const;

    // What it is told when that one is shown, in this order.
    virtual void SetTutorialsShown(const std::string &piece) = 0;
    virtual void ResetTappableLevelAttempt(const std::string &piece) = 0;
    virtual void CheckResurfacing(const std::string &piece) = 0;
    virtual void CheckInitialSurfacing() = 0;
    virtual void CheckAdvanceToNextFtueMode() = 0;
};

}
