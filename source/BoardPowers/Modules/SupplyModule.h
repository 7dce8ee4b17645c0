#pragma once

#include "BoardPowers/Modules/PowerModule.h"

namespace BoardPowers {

// What a power was activated from. Every power that has a supply has this.
class SupplyModule final : public PowerModule {
public:
    using PowerModule::PowerModule;

    void Consume(int32_t count) { Power().Supply()->Remove(count); }
    int32_t Balance() const { return Power().Supply()->Balance(); }
    void RequestResupply() { Power().Supply()->RequestResupply(); }
};

}
