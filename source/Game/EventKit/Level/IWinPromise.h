#pragma once

namespace Tarrowby {

// A component of an event's model: the card before a level says what a win will bring to the event.
class IWinPromise {
public:
    virtual ~IWinPromise() = default;
    virtual bool IsMade() const = 0;
    // Boards that play on know nothing of what it counts, so the level is played on its usual one.
    virtual bool NeedsUsualBoard() const = 0;
};

}
