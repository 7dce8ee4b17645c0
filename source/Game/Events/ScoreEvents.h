#pragma once

#include "Foundation/Object.h"
#include "Game/Events/FlowEvent.h"

#include <vector>

namespace Hostside {
class Transform;
}

namespace Norvex {
class View;
}

// Events about a level's score and stars, and about what is collected and counted in it.
namespace Tarrowby {

struct IncrementScoreEvent : FlowEvent<IncrementScoreEvent> {
    int32_t Value = 0;
};
// Adds to the score that is shown.
struct IncrementScoreUIEvent : FlowEvent<IncrementScoreUIEvent> {
    int32_t Value = 0;
};
// Sets the level's final score: nothing is added to it any more.
struct ForceScoreEvent : FlowEvent<ForceScoreEvent> {
    int32_t Value = 0;
};
// The player has more stars than before. Each star has a transform from which the doober may fly.
struct StarCountChanged : FlowEvent<StarCountChanged> {
    int32_t OldValue = 0;
    int32_t NewValue = 0;
    std::vector<Ref<Hostside::Transform>> Transforms;
    Ref<Norvex::View> Doober;
};
struct InLevelCollection : FlowEvent<InLevelCollection> {
    int32_t Count = 0;
};

struct BoardStatsUpdated : FlowEvent<BoardStatsUpdated> {};
struct BoardStatsSaved : FlowEvent<BoardStatsSaved> {
    bool wonLevel = false;
    bool levelingUp = false;
};

}
