#pragma once

namespace Tarrowby {

// A component of an event's model that tells the player, before a level begins, what a win will bring to the event.
class IWinPromise {
public:
    virtual ~IWinPromise() = default;
    virtual bool IsMade() const = 0;
    // Whether the level must be played on its usual board: prototype boards don't know what the event counts.
    virtual bool NeedsUsualBoard() const = 0;
};

}
