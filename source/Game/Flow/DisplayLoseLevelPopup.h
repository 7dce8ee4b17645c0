#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Engine/Utilities/StateActions.h"

namespace Tarrowby {

// Sets the flow's trigger "Affirmative" if the player may try a lost level again, otherwise "Negative". In the worlds
// of most events he may not; the Biscane walk first shows a popup of its own.
class DisplayLoseLevelPopup : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<DisplayLoseLevelPopup> type);

protected:
    void PerformAction(Animator &animator) override;
    virtual void Affirmative() { Answer(true); }
    virtual void Close() { Answer(false); }

private:
    void ShowDefaultLoseLevel();
    void ShowBiscaneWalkLose();
    void ShowTierChallengeLose() { Close(); }
    void ShowFlexibleSideContentLose() { Close(); }
    void Answer(bool replays);

    // The flow's animator while it waits to hear whether the player tries again; otherwise null.
    Ref<Animator> asker;
    Norvex::PopupWatch watch;
};

}
