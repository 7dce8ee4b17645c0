#pragma once

#include "BoardPowers/IPowerManager.h"

namespace Tarrowby {

// Holds the manager of the powers that charge up beside the board.
class IPowerManagerService {
public:
    virtual ~IPowerManagerService() = default;
    // May be null.
    virtual BoardPowers::IPowerManager *Manager() const = 0;
};

}
