#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Geometry.h"
#include "Foundation/Time.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

// Whether somebody is using the open game. Sends PlayerReturned at his first sign of life after an hour without any.
class Presence final : public IUserComponent, public Norvex::IUpdateReceiver, public Target {
public:
    static constexpr TimeSpan LONGEST_REST = TimeSpan::FromTicks(TimeSpan::TicksPerHour);

    Presence();

    // The time since the player came, or last came back, even from a short absence. 0 while he is away.
    TimeSpan Duration() const;

private:
    void OnUpdate() override;
    void OnPause(Norvex::ApplicationPauseEvent &event);
    bool IsThere() const;

    // Times of the monotonic clock, because ServersTime may jump when the servers first answer.
    TimeSpan lastTouch;
    TimeSpan cameAt;
    Vector2 lastPointer;
    // Whether the window has come out of the background, which is a sign of life, too.
    bool hasOpenedWindow = false;
};

}
