#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace MatchGame {
class IBoardController;
}

// What others may know of the powers that charge up beside the board.
namespace Tarrowby {

class IChargingModule {
public:
    virtual ~IChargingModule() = default;
    virtual void Set(int32_t amount, bool updateViews) = 0;
    // From 0 to 1.
    virtual void Set(float fraction, bool updateViews) = 0;
    // The pieces that are still to be collected.
    virtual int32_t Count() const = 0;
    // Begins anew, with so many to collect.
    virtual void CounterOverride(int32_t count) = 0;
};

class IGameStateModule {
public:
    virtual ~IGameStateModule() = default;
    virtual void SetBlockAllInput(bool block) = 0;
};

class IActionablePower {
public:
    virtual ~IActionablePower() = default;
    // The asset of the pet that supplies it; empty where it comes from elsewhere.
    virtual std::string AvatarName() const = 0;
    // It may have none.
    virtual IChargingModule *ChargingModule() = 0;
};

class IPowerManager {
public:
    virtual ~IPowerManager() = default;
    // Those that the player can use start on this board, with the manager's custom modules.
    virtual void ActivateUsablePowers(MatchGame::IBoardController &board) = 0;
    virtual void DeactivateActivePowers() = 0;
    // On the board that is played.
    virtual std::vector<IActionablePower *> ActivePowers() const = 0;
    // How often one was used there.
    virtual int32_t PowersUsed() const = 0;
    // It may have none.
    virtual IGameStateModule *GameStateModule() = 0;
};

class IPowerManagerService {
public:
    virtual ~IPowerManagerService() = default;
    // May be none.
    virtual IPowerManager *Manager() const = 0;
};

}
