#pragma once

#include <memory>
#include <string>

namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

class ILevelProgression;

// An event that brings a world of levels with a screen of its own.
class IFlexibleSideContentWorld {
public:
    virtual ~IFlexibleSideContentWorld() = default;
    // The id of the user event. The functions below take it as eventId.
    virtual std::string Uuid() const = 0;
    // The Type() of the progression is FLEXIBLE_SIDE_CONTENT.
    virtual std::shared_ptr<ILevelProgression> CreateProgression() = 0;
};

// The event whose world the player is in; null in any other world.
Norvex::IEventModel *CurrentFlexibleSideContentEvent();

// Knows the running events that have a world of their own, and opens the screens of these worlds.
class IFlexibleSideContentTransitionFlowService {
public:
    virtual ~IFlexibleSideContentTransitionFlowService() = default;

    // Doesn't replace a world that is already registered.
    virtual void RegisterModel(IFlexibleSideContentWorld &gemModel) = 0;
    virtual void UnRegisterModel(const IFlexibleSideContentWorld &gemModel) = 0;
    // Null for an event that is not registered.
    virtual std::shared_ptr<ILevelProgression> GetModel(const std::string &eventId) const = 0;

    virtual void ExecuteSwitch(const std::string &eventId, int32_t oldModelType, bool showLoading) = 0;
    // Leads back to the event's screen from one of its levels.
    virtual void ReturnToFlexibleSideContent(const std::string &eventId) = 0;
};

}
