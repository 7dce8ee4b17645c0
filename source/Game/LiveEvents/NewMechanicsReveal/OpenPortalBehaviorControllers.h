#pragma once

#include "Game/EventKit/Level/BoardRemaps.h"
#include "MatchGame/Simulator/BoardServices.h"

namespace Tarrowby {

class IPortalInfoProvider;

// Changes the levels while a portal is open. Its event makes one, of the class that the portal's behaviour names, and
// outlives it.
class AbstractOpenPortalBehaviorController : public Target {
public:
    explicit AbstractOpenPortalBehaviorController(IPortalInfoProvider &portal) : portalInfoProvider(portal) {}

    // Whether the portal counts in the world that the player is in.
    bool IsActiveSideContent() const { return IsActiveSideContent(portalInfoProvider); }
    static bool IsActiveSideContent(const IPortalInfoProvider &portal);
    // It is open, and counts here.
    bool IsOpenHere() const;

    static void Describe(TypeDescription<AbstractOpenPortalBehaviorController> type);

protected:
    IPortalInfoProvider &portalInfoProvider;
};

// Other blocks and goals, as the event's components say: "doubleRainbowCake".
class DoubleRainbowCakeBehaviorController final : public AbstractOpenPortalBehaviorController {
public:
    explicit DoubleRainbowCakeBehaviorController(IPortalInfoProvider &portal);

    static void Describe(TypeDescription<DoubleRainbowCakeBehaviorController> type);

private:
    BoardRemaps remaps;
};

// Squares make bees, specials go off at a tap, rainbows do more; and some levels have another board.
class NewPiecesOpenPortalBehaviorController final : public AbstractOpenPortalBehaviorController {
public:
    explicit NewPiecesOpenPortalBehaviorController(IPortalInfoProvider &portal);

    // The same for all of its modifiers.
    bool IsNewGameplayActive(MatchGame::GameplayModifierType) const { return IsOpenHere(); }

    static void Describe(TypeDescription<NewPiecesOpenPortalBehaviorController> type);
};

}
