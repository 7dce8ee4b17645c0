#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The badge with which an event tells on the cards around a level how far it has come, and its place among others.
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
