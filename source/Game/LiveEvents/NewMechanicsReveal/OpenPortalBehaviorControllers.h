#pragma once

#include "Game/EventKit/Level/BoardRemaps.h"
#include "MatchGame/Simulator/BoardServices.h"

namespace Tarrowby {

class IPortalInfoProvider;

// Changes the levels while an event's portal is open. The event's settings name the subclass to create
// ("controllerType"). The event lives longer than its controller.
class AbstractOpenPortalBehaviorController : public Target {
public:
    explicit AbstractOpenPortalBehaviorController(IPortalInfoProvider &portal) : portalInfoProvider(portal) {}

    // Whether the portal applies to the world that the player is in.
    bool IsActiveSideContent() const { return IsActiveSideContent(portalInfoProvider); }
    static bool IsActiveSideContent(const IPortalInfoProvider &portal);
    // Whether the portal is open, and applies to the world that the player is in.
    bool IsOpenHere() const;

    static void Describe(TypeDescription<AbstractOpenPortalBehaviorController> type);

protected:
    IPortalInfoProvider &portalInfoProvider;
};

// The controller of the behaviour "doubleRainbowCake": replaces blocks and goals as the event's components say.
class DoubleRainbowCakeBehaviorController final : public AbstractOpenPortalBehaviorController {
public:
    explicit DoubleRainbowCakeBehaviorController(IPortalInfoProvider &portal);

    static void Describe(TypeDescription<DoubleRainbowCakeBehaviorController> type);

private:
    BoardRemaps remaps;
};

// The controller for new pieces: squares make bees, specials go off at a tap, and rainbows also hit what lies beside
// the pieces that they break. Levels with a board for the second engine get their usual one.
class NewPiecesOpenPortalBehaviorController final : public AbstractOpenPortalBehaviorController {
public:
    explicit NewPiecesOpenPortalBehaviorController(IPortalInfoProvider &portal);

    // The answer is the same for all modifiers.
    bool IsNewGameplayActive(MatchGame::GameplayModifierType) const { return IsOpenHere(); }

    static void Describe(TypeDescription<NewPiecesOpenPortalBehaviorController> type);
};

}
