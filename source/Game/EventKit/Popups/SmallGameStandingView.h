#pragma once

#include "Game/EventKit/ISmallGame.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

class SimpleRewardHolderViewsContainer;

// Shows how the player stands in a small game: his tickets or the like, how many a won level adds, and the prize that
// he plays for. The event must be an ISmallGame. Updated every second; Refresh shows at once what a tap has changed.
class SmallGameStandingView final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    void Refresh();

    static void Describe(TypeDescription<SmallGameStandingView> type);

protected:
    void OnSecond() override { Refresh(); }

private:
    void ShowPrize(const Norvex::RewardModels &rewards);

    Ref<Label> held;
    // Plays when the label `held` gets another text.
    Ref<ClipPlayer> heldPop;
    Ref<Label> perWin;
    Ref<SceneObject> win;
    Ref<SimpleRewardHolderViewsContainer> prizes;
    Ref<SceneObject> prize;

    std::string shownHeld;
    // The rewards shown in `prizes`, as text; nullopt before the first showing.
    std::optional<std::string> shownPrize;
};

}
