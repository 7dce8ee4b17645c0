#pragma once

namespace Tarrowby {

// A component that slides the progress of live events into the level's screen.
class IInLevelCollectionShelf {
public:
    virtual ~IInLevelCollectionShelf() = default;
    virtual bool CanToggle() const = 0;
    virtual void Toggle() = 0;
};

}
