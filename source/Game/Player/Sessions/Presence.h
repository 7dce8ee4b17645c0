#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Geometry.h"
#include "Foundation/Time.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

// Whether somebody sits before the open game. His first sign of life after an hour without any is a PlayerReturned.
class Presence final : public IUserComponent, public Norvex::IUpdateReceiver, public Target {
public:
    static constexpr TimeSpan LONGEST_REST = TimeSpan::FromTicks(TimeSpan::TicksPerHour);

    Presence();

    // How long he has been there since he came or came back, however short he was away. None while he is not.
    TimeSpan Duration() const;

private:
    void OnUpdate() override;
    void OnPause(Norvex::ApplicationPauseEvent &event);
    bool IsThere() const;

    // By the monotonic clock: the servers' first answer moves the other one.
    TimeSpan lastTouch;
    TimeSpan cameAt;
    Vector2 lastPointer;
    // Out of the background, which is a sign of life, too.
    bool hasOpenedWindow = false;
};

}
