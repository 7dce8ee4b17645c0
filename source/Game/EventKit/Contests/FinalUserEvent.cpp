/*
 * Has the manager of user events refresh the given model and passes both callbacks on to it. If
 * that manager can't be found, "fail" is called at once.
 */
#include "Game/EventKit/Contests/FinalUserEvent.h"

#include "Game/EventKit/Gem/EventModelInstanceManager.h"

namespace Tarrowby {

void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail) {
    const Norvex::ServiceRef<IEventModelInstanceManager> events;
    const auto *families = dynamic_cast<const EventModelInstanceManager *>(events.Get());
    auto *userEvents = families ? families->GetModelInstanceManager<GemModelInstanceManager>() : nullptr;
    if (userEvents)
        userEvents->RefreshModelInstance(&model, std::move(success), std::move(fail));
    else
        fail();
}

}
