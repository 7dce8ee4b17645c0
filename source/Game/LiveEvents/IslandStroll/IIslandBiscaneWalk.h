#pragma once

namespace Tarrowby {

class IBiscaneWalkQuestModel;

// The world of the walk.
class IIslandBiscaneWalk {
public:
    virtual ~IIslandBiscaneWalk() = default;
    // None once it is over.
    virtual IBiscaneWalkQuestModel *BiscaneWalkQuestModel() const = 0;
};

}
