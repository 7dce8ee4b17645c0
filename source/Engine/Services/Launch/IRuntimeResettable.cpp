#include "Engine/Services/Launch/IRuntimeResettable.h"

#include <algorithm>
#include <vector>

namespace Norvex {

// The list is never destroyed, so that it outlives all members. Each member removes itself, so the list needs no reset.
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
