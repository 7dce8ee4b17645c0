#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::analytics {

struct MTXTrackingData;

// Tells the makers of the game what happens in it.
class Analytics {
public:
    using Callback = Delegate<void(bool isConfirmed)>;

    virtual ~Analytics() = default;

    // Events are queued. With checkFlush, a queue that has become long enough is sent.
    virtual void TrackEvent(std::string_view id, const Dictionary &values, bool checkFlush) = 0;
    // Reports a purchase for money. The callback hears whether the backend confirms the product.
    virtual void TrackMTX(const MTXTrackingData &trackingData, Callback callback) = 0;
    virtual void Flush() = 0;

    // Global parameters are sent with every event.
    virtual void PushGlobalParameter(std::string_view key, const Value &value) = 0;
    virtual void PushGlobalParameter(const Dictionary &parameters) = 0;
    virtual void EmptyGlobalParameters() = 0;

    // Called before and after a full-screen advert, so that the time in the advert doesn't end the session.
    virtual void NotifyAdStarted() = 0;
    virtual void NotifyAdCompleted() = 0;

    Signal<Analytics> OnSessionStarted;

protected:
    void RaiseSessionStarted() { OnSessionStarted.Raise(); }
};

}
