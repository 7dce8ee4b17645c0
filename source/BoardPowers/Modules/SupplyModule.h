#pragma once

#include "BoardPowers/Modules/PowerModule.h"

namespace BoardPowers {

// Gives a power's actions access to its supply. Added to every power that has a supply.
class SupplyModule final : public PowerModule {
public:
    using PowerModule::PowerModule;

    void Consume(int32_t count) { Power().Supply()->Remove(count); }
    int32_t Balance() const { return Power().Supply()->Balance(); }
    void RequestResupply() { Power().Supply()->RequestResupply(); }
};

}
