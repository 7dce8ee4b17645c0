#pragma once

#include "Engine/Utilities/DataId.h"
#include "Engine/Utilities/Modules.h"

#include <string>

namespace Norvex {
class View;
}

// Powers: abilities that act on the board. Designers make them without code (content/powers/README.md). When a level
// begins, each usable supply of the PowerManager creates a power with its modules. The power runs its tree of actions
// until the tree or the level ends.
namespace BoardPowers {

using namespace Foundation;

class IActionablePower;
class IPowerManager;
class IPowersBoardCommunicator;
class ISupply;

// The ids of groups of powers, of a power's views, and of places in its tree that can be overridden.
class PowerGroupId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<PowerGroupId> type);
};
class PowerViewId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<PowerViewId> type);
};
class PowerActionOverrideId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<PowerActionOverrideId> type);
};

using PowerModules = Norvex::ModuleContainer<Norvex::IOwnedModule<IActionablePower>>;
using PowerManagerModules = Norvex::ModuleContainer<Norvex::IOwnedModule<IPowerManager>>;

// A power as seen by code that may know of it, but not use it.
class IReadOnlyPower {
public:
    virtual ~IReadOnlyPower() = default;
};

// The interface of a power for the level's screen. Ids with the same name count as equal, even if they are different
// assets.
class IPower : public IReadOnlyPower {
public:
    // Returns null without such a view.
    virtual Norvex::View *GetActiveView(const PowerViewId &viewId) const = 0;
    virtual bool IsGroup(const PowerGroupId &id) const = 0;
};

// The power manager, as its powers see it.
class IActionablePowerManager {
public:
    virtual ~IActionablePowerManager() = default;
    virtual const PowerManagerModules &Modules() const = 0;
    // Whether the powers send and receive game events. False for simulated games, which may run on any thread beside
    // the real game.
    virtual bool IsHeardByGame() const { return true; }
};

// The interface of a power for its modules and actions.
class IActionablePower : public IPower {
public:
    virtual const std::string &Name() const = 0;
    // May be null.
    virtual ISupply *Supply() const = 0;
    virtual IActionablePowerManager &Manager() const = 0;
    // Null before the power has been activated.
    virtual IPowersBoardCommunicator *PowersBoardCommunicator() const = 0;
    virtual const PowerModules &Modules() const = 0;
    // Called if the tree can't go on. Ends the power for this level, and lets the player use the other powers again.
    virtual void End() = 0;
};

}
