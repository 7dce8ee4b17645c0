/*
 * Polls a condition once a frame until it holds or the patience runs out. Either way the routine
 * simply ends, so the caller isn't told which.
 */
#include "Game/EventKit/Utilities/WaitForContent.h"

#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

static constexpr float CONTENT_PATIENCE = 10;

Routine WaitForContent(Delegate<bool()> hasCome, const char *what) {
    const float start = FrameTime::UnscaledSinceStart();
    // Checked before any wait, so a condition that already holds costs no frame.
    while (!hasCome()) {
        if (FrameTime::UnscaledSinceStart() - start > CONTENT_PATIENCE) {
            Norvex::LoggingService::GetLogger("Tarrowby.WaitForContent").Error("Waited in vain for {0}", what);
            co_return;
        }
        co_await NextFrame();
    }
}

}
