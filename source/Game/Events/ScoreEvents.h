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

// A level's score and stars, and what is collected and counted in it.
namespace Tarrowby {

struct IncrementScoreEvent : FlowEvent<IncrementScoreEvent> {
    int32_t Value = 0;
};
// The same for what is shown.
struct IncrementScoreUIEvent : FlowEvent<IncrementScoreUIEvent> {
    int32_t Value = 0;
};
// From here on the level's score stays as it is set.
struct ForceScoreEvent : FlowEvent<ForceScoreEvent> {
    int32_t Value = 0;
};
// More stars than before. There is a place for each star, from which the doober may fly.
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
