#pragma once

#include "BoardPowers/IPowerManager.h"

namespace Tarrowby {

// Keeps the powers that charge up beside the board.
class IPowerManagerService {
public:
    virtual ~IPowerManagerService() = default;
    // May be null.
    virtual BoardPowers::IPowerManager *Manager() const = 0;
};

}
