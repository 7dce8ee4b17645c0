#pragma once

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Target.h"

#include <limits>
#include <vector>

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

class User;

// Stands in for levels that cannot be found or have faults. Every player gets the same substitutes in the same order.
// Winning one brings the next.
class LevelLoadingFallbackStrategy final : public Target {
public:
    explicit LevelLoadingFallbackStrategy(User &user);

    // Whether the current level is a substitute.
    bool InUse = false;
    // The asset to play in place of a missing level; empty if there are no levels at all.
    std::string CurrentLevelDefinition() const;
    // CurrentLevelDefinition first, then the other substitutes, in case the first has faults, too.
    std::vector<std::string> Substitutes() const;

private:
    static Norvex::TypedLogger &Logger();
    void GenerateFallbackLevels();
    void OnLevelPreWin();
    void DrawNext() { currentRandom = random.CreateInt(0, std::numeric_limits<int32_t>::max()); }

    User &user;
    std::vector<std::string> fallbackLevels;
    Norvex::Randomizer random;
    int32_t currentRandom = 0;
};

}
