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
    // Whether the welcome screen may show the guide: only if the player's level has tappable pieces.
    virtual bool ShouldShowComponent() const = 0;
    // Whether the popup before the level announces the guide.
    virtual bool CanShowPreLevelPopupDecorator() const = 0;
    virtual bool CanShowFtuePopup() const = 0;
    // The names of the pieces, in the order in which they are explained.
    virtual std::vector<Value> SurfacingOrderConfig() const = 0;
    // The pieces explained in this level, as "MODE.PIECE".
    virtual const std::vector<std::string> &TutorialsShown() const = 0;
    // The piece to explain next; empty for none.
    virtual std::string GetNextFtueForSurfacing() const = 0;
    // The popup that explains the piece.
    std::shared_ptr<Norvex::PopupConfig> FtuePopup(const std::string &piece) const;

    // Called in this order when the piece's popup is about to be shown.
    virtual void SetTutorialsShown(const std::string &piece) = 0;
    virtual void ResetTappableLevelAttempt(const std::string &piece) = 0;
    virtual void CheckResurfacing(const std::string &piece) = 0;
    virtual void CheckInitialSurfacing() = 0;
    virtual void CheckAdvanceToNextFtueMode() = 0;
};

}
