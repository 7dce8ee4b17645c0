#pragma once

#include "Game/EventKit/ISmallGame.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

class SimpleRewardHolderViewsContainer;

// What the player has to play with, what a win brings, and what he plays for:
// content/events/shared/parts/Standing.json. It has its event from the driver above it, which must be an ISmallGame,
// and follows it by itself; Refresh shows at once what a tap has changed.
class SmallGameStandingView final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    void Refresh();

    static void Describe(TypeDescription<SmallGameStandingView> type);

protected:
    void OnSecond() override { Refresh(); }

private:
    void ShowPrize(const Norvex::RewardModels &rewards);

    Ref<Label> held;
    // Plays when that number changes.
    Ref<ClipPlayer> heldPop;
    Ref<Label> perWin;
    Ref<SceneObject> win;
    Ref<SimpleRewardHolderViewsContainer> prizes;
    Ref<SceneObject> prize;

    std::string shownHeld;
    // None before the first time.
    std::optional<std::string> shownPrize;
};

}
