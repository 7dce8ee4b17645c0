#pragma once

#include "Game/EventKit/Level/BoardRemaps.h"
#include "MatchGame/Simulator/BoardServices.h"

namespace Tarrowby {

class IPortalInfoProvider;

// Changes the levels while an event's portal is open. The content names the subclass to create ("controllerType"). The
// event outlives its controller.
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

// Brings new pieces into the levels while the portal is open, such as bees made by squares. Boards of the second engine
// aren't used then, since they lack these pieces.
class NewPiecesOpenPortalBehaviorController final : public AbstractOpenPortalBehaviorController {
public:
    explicit NewPiecesOpenPortalBehaviorController(IPortalInfoProvider &portal);

    // The answer is the same for all modifiers.
    bool IsNewGameplayActive(MatchGame::GameplayModifierType) const { return IsOpenHere(); }

    static void Describe(TypeDescription<NewPiecesOpenPortalBehaviorController> type);
};

}
