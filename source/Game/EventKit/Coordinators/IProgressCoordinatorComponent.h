#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string>

namespace Tarrowby {

// What an event gives a coordinator for the coming subscription. Some coordinators look for more in a derived one.
struct BaseProgressCoordinatorDataContext {
    explicit BaseProgressCoordinatorDataContext(Dictionary data = nullptr) : Data(std::move(data)) {}
    virtual ~BaseProgressCoordinatorDataContext() = default;

    // The settings from the event's configuration. Coordinators only read them.
    Dictionary Data;
};

// Turns what the player does into one of an event's scores. The event owns the score: it subscribes with where that
// stands, and hears of each new total, which may also be the old one, or less.
class IProgressCoordinatorComponent {
public:
    using ScoreUpdateCallback = Delegate<void(int32_t total)>;

    virtual ~IProgressCoordinatorComponent() = default;

    // The key of the score.
    virtual std::string Id() const = 0;
    // What the level that is played would add, or the next thing that counts.
    virtual int32_t PotentialScoreDelta() const = 0;
    virtual void SetData(const BaseProgressCoordinatorDataContext &context) = 0;
    // There is one subscriber at a time: unsubscribe before.
    virtual void SubscribeToScoreUpdates(int32_t currentScoreProgress, ScoreUpdateCallback callback) = 0;
    virtual void UnsubscribeFromScoreUpdates() = 0;
};

}
