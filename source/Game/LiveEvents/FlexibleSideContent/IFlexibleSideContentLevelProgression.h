#pragma once

namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

// For the progression through an event's own levels.
class IFlexibleSideContentLevelProgression {
public:
    virtual ~IFlexibleSideContentLevelProgression() = default;
    virtual Norvex::IEventModel *GemModel() const = 0;
};

}
