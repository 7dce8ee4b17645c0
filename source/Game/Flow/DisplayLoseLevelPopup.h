#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Engine/Utilities/StateActions.h"

namespace Tarrowby {

// Decides after a lost level whether the player is offered another try: then it sets "ReplayLevel" and answers
// "Affirmative". Side worlds lead back to their map, the walk with a popup of its own.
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

    // Until it has been answered.
    Ref<Animator> asker;
    Norvex::PopupWatch watch;
};

}
