#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"

#include <optional>

namespace LevelEditor {

// For each abstract blocker one form, which is one of the blocks that it can become. The form's abdOwnerId is the
// blocker's id.
using BlockCombo = std::vector<MatchGame::AbstractsBlockInfo>;

// All combinations of the blocks that a level's abstract blockers can become. There can be very many, so each call of
// Next makes one. The last blocker changes fastest.
class BlockCombos {
public:
    // The blockers in use, each with its id.
    using Definitions = std::vector<std::pair<int32_t, Ref<MatchGame::AbstractsBlockerDefinition>>>;

    // With includePartialCombos some blockers may also be left out: their cells stay empty.
    BlockCombos(const Definitions &definitions, bool includePartialCombos);

    // The number of all choices. If it is too large for an int64_t, the largest int64_t.
    int64_t Count() const;
    // Returns the next choice; nullopt after the last one.
    std::optional<BlockCombo> Next();

private:
    struct Blocker {
        std::vector<MatchGame::AbstractsBlockInfo> forms;
        size_t place = 0;
        bool isChosen = true;
    };
    bool Advance();

    std::vector<Blocker> blockers;
    const bool includesPartial;
    bool isOver;
};

}
