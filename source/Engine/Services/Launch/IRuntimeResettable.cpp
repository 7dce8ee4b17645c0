#include "Engine/Services/Launch/IRuntimeResettable.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// Each takes itself off the list, so this is no state that would need a reset; and it outlives them all.
static std::vector<IRuntimeResettable *> &LivingResettables() {
    static auto &living = *new std::vector<IRuntimeResettable *>;
    return living;
}

IRuntimeResettable::IRuntimeResettable() { LivingResettables().push_back(this); }

IRuntimeResettable::~IRuntimeResettable() { std::erase(LivingResettables(), this); }

void IRuntimeResettable::RuntimeResetAll() {
    for (IRuntimeResettable *asset : std::vector(LivingResettables())) {
        if (std::ranges::count(LivingResettables(), asset) > 0)
            asset->RuntimeReset();
    }
}

}
