#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The badge that shows a live event's progress in a level's popups, and its priority among other badges.
class EventProgressBadgeDefinition final : public DataAsset {
public:
    SceneObject *Badge() const { return badge.Get(); }
    int32_t Priority() const { return priority; }

    static void Describe(TypeDescription<EventProgressBadgeDefinition> type);

private:
    Ref<SceneObject> badge;
    int32_t priority = 0;
};

}
