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
    // That of the player's event.
    virtual std::string Uuid() const = 0;
    // Of the type FLEXIBLE_SIDE_CONTENT.
    virtual std::shared_ptr<ILevelProgression> CreateProgression() = 0;
};

// The event whose world the player is in; none in any other world.
Norvex::IEventModel *CurrentFlexibleSideContentEvent();

// Keeps these worlds while their events run, and brings up their screen.
class IFlexibleSideContentTransitionFlowService {
public:
    virtual ~IFlexibleSideContentTransitionFlowService() = default;

    // One that is there already stays.
    virtual void RegisterModel(IFlexibleSideContentWorld &gemModel) = 0;
    virtual void UnRegisterModel(const IFlexibleSideContentWorld &gemModel) = 0;
    // None for an event that is not there.
    virtual std::shared_ptr<ILevelProgression> GetModel(const std::string &eventId) const = 0;

    virtual void ExecuteSwitch(const std::string &eventId, int32_t oldModelType, bool showLoading) = 0;
    // From one of its levels.
    virtual void ReturnToFlexibleSideContent(const std::string &eventId) = 0;
};

}
