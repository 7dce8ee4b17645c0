#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Tarrowby {

// The data that an event gives a coordinator before it subscribes. Some coordinators expect a subclass with more
// fields.
struct BaseProgressCoordinatorDataContext {
    explicit BaseProgressCoordinatorDataContext(Dictionary data = nullptr) : Data(std::move(data)) {}
    virtual ~BaseProgressCoordinatorDataContext() = default;

    // The settings from the event's configuration. Coordinators only read them.
    Dictionary Data;
};

// Turns what the player does into one of an event's scores. The event owns the score: it subscribes with the current
// total, and its callback gets each new total. That may also be the same as before, or less.
class IProgressCoordinatorComponent {
public:
    using ScoreUpdateCallback = Delegate<void(int32_t total)>;

    virtual ~IProgressCoordinatorComponent() = default;

    // The name by which events choose this coordinator, such as "levelWin".
    virtual std::string Id() const = 0;
    // The points that the current level, or the next thing that counts, would add.
    virtual int32_t PotentialScoreDelta() const = 0;
    virtual void SetData(const BaseProgressCoordinatorDataContext &context) = 0;
    // There is only one subscriber at a time: unsubscribe before you subscribe again.
    virtual void SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) = 0;
    virtual void UnsubscribeFromScoreUpdates() = 0;
};

}
