#pragma once

#include "Engine/Utilities/DataId.h"
#include "Engine/Utilities/Modules.h"

#include <string>

namespace Norvex {
class View;
}

// Abilities that act on the board and are described by designers' assets alone. A PowerManager holds supplies; when a
// level begins, each usable one gives a power, which gets its modules and runs its tree of actions until that is over
// or the level ends. See content/powers/README.md for how one is made.
namespace BoardPowers {

using namespace Foundation;

class IActionablePower;
class IPowerManager;
class IPowersBoardCommunicator;
class ISupply;

// These name groups of powers, a power's views, and places in its tree that can be replaced.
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

// For those who may know of a power, but not use it.
class IReadOnlyPower {
public:
    virtual ~IReadOnlyPower() = default;
};

// A power as the level's screen sees it. Ids are compared by their names.
class IPower : public IReadOnlyPower {
public:
    // None when it shows no such view.
    virtual Norvex::View *GetActiveView(const PowerViewId &viewId) const = 0;
    virtual bool IsGroup(const PowerGroupId &id) const = 0;
};

// What keeps powers, as these see it.
class IActionablePowerManager {
public:
    virtual ~IActionablePowerManager() = default;
    virtual const PowerManagerModules &Modules() const = 0;
    // Those of games that are played beside the one on the screen, on any thread, are not, and hear nothing of it.
    virtual bool IsHeardByGame() const { return true; }
};

// A power as its modules and actions see it.
class IActionablePower : public IPower {
public:
    virtual const std::string &Name() const = 0;
    // May be none.
    virtual ISupply *Supply() const = 0;
    virtual IActionablePowerManager &Manager() const = 0;
    // None until it has been activated.
    virtual IPowersBoardCommunicator *PowersBoardCommunicator() const = 0;
    virtual const PowerModules &Modules() const = 0;
    // For a tree that can't go on: the power is over for this level, and the player has the board again.
    virtual void End() = 0;
};

}
