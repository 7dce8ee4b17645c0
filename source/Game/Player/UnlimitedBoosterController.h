#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <set>
#include <string>

namespace Tarrowby {

struct EnableUnlimitedBooster;

// Knows the boosters that are free until the level is left, as when a tutorial teaches them.
class UnlimitedBoosterController final : public Target {
public:
    UnlimitedBoosterController();
    static void Describe(TypeDescription<UnlimitedBoosterController> type);

    bool IsActive(std::string_view key) const { return active.contains(key); }

private:
    void OnEnable(EnableUnlimitedBooster &event);
    void OnLevelUnloadComplete() { active.clear(); }

    std::set<std::string, std::less<>> active;
};

}
