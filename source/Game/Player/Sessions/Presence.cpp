/*
 * Watches the input in each update to tell whether somebody is at the game, and notices a return
 * after a long rest. OnUpdate() renews lastTouch at a sign of life, IsThere() compares it with the
 * clock, and cameAt marks where the present stay began. OnPause() restarts the stay on resuming
 * and leaves a flag that the next update treats like input.
 */
#include "Game/Player/Sessions/Presence.h"

#include "Game/Events/PresenceEvents.h"
#include "Game/Player/FreshState.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using Norvex::Services;

Presence::Presence() : lastTouch(Clock::Current().Monotonic()), cameAt(lastTouch) {
    Services::Event()->AddEventHandler<Norvex::ApplicationPauseEvent>(this, &Presence::OnPause);
    Services::Async()->AddUpdateReceiver(*this);
}

bool Presence::IsThere() const { return Clock::Current().Monotonic() - lastTouch < LONGEST_REST; }

TimeSpan Presence::Duration() const { return IsThere() ? Clock::Current().Monotonic() - cameAt : TimeSpan(); }

void Presence::OnUpdate() {
    const Vector2 pointer = Hostside::Input::PointerPosition();
    const bool hasMoved = std::exchange(lastPointer, pointer) != pointer;
    // The exchange stands first so that the flag is cleared whatever the other tests give.
    if (!std::exchange(hasOpenedWindow, false) && !hasMoved && Hostside::Input::Touches().empty() &&
        !Hostside::Input::AnyWentDown() && Hostside::Input::ScrollDelta() == Vector2())
        return;
    // Must be asked before lastTouch is renewed, since IsThere() would then be true.
    const bool wasThere = IsThere();
    lastTouch = Clock::Current().Monotonic();
    if (wasThere)
        return;
    cameAt = lastTouch;
    // Comes first, so that no handler of the event takes the old state for fresh: another device may have changed it.
    AskForFreshState();
    Services::Event()->Dispatch<PlayerReturned>();
}

void Presence::OnPause(Norvex::ApplicationPauseEvent &event) {
    if (event.paused)
        return;
    cameAt = Clock::Current().Monotonic();
    hasOpenedWindow = true;
}

}
