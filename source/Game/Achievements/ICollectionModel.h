#pragma once

#include "MatchGame/Levels/BlockGoal.h"

namespace Tarrowby {

// An achievement for which pieces are gathered in levels.
class ICollectionModel {
public:
    virtual ~ICollectionModel() = default;
    // The pieces that the achievement asks for now. Each level gets them as further goals.
    virtual std::vector<MatchGame::QuestGoal> CollectionGoals() const = 0;
};

}
