#pragma once

#include "Game/EventKit/ISmallGame.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

class SimpleRewardHolderViewsContainer;

// Shows the player's supply for a small game, what a win adds to it, and the prize that he plays for:
// content/events/shared/parts/Standing.json. The event comes from the component driver above, and must be an
// ISmallGame. The view is updated every second; Refresh shows at once what a tap has changed.
class SmallGameStandingView final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    void Refresh();

    static void Describe(TypeDescription<SmallGameStandingView> type);

protected:
    void OnSecond() override { Refresh(); }

private:
    void ShowPrize(const Norvex::RewardModels &rewards);

    Ref<Label> held;
    // Plays when the text of "held" changes.
    Ref<ClipPlayer> heldPop;
    Ref<Label> perWin;
    Ref<SceneObject> win;
    Ref<SimpleRewardHolderViewsContainer> prizes;
    Ref<SceneObject> prize;

    std::string shownHeld;
    // nullopt until a prize was shown.
    std::optional<std::string> shownPrize;
};

}
