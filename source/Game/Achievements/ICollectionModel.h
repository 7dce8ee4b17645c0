#pragma once

#include "MatchGame/Levels/BlockGoal.h"

namespace Tarrowby {

// An achievement for which pieces are gathered in levels.
class ICollectionModel {
public:
    virtual ~ICollectionModel() = default;
    // What it wants now; each level gets these beside its own goals.
    virtual std::vector<MatchGame::QuestGoal> CollectionGoals() const = 0;
};

}
