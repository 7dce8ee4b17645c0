/*
 * Waits for one popup request at a time. Closed and skipped events both lead to End, which passes
 * over events for other configs and reports the awaited one through the callback.
 */
#include "Engine/UI/Screens/PopupWatch.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/Popup.h"

namespace Norvex {

void PopupWatch::Begin(std::shared_ptr<PopupConfig> config, Callback whenEnded) {
    awaited = std::move(config);
    callback = std::move(whenEnded);
    handlers.Add<PopupClosedEvent>(this, &PopupWatch::OnClosed);
    handlers.Add<PopupSkippedEvent>(this, &PopupWatch::OnSkipped);
}

void PopupWatch::Cancel() {
    awaited = nullptr;
    callback = {};
    handlers.Remove();
}

void PopupWatch::OnClosed(PopupClosedEvent &event) { End(event.PopupConfig, true); }
void PopupWatch::OnSkipped(PopupSkippedEvent &event) { End(event.PopupConfig, false); }

void PopupWatch::End(const std::shared_ptr<PopupConfig> &config, bool wasShown) {
    if (config != awaited)
        return;
    // Copied first, since Cancel empties the member. Calling it last lets the callback begin a new
    // wait.
    const Callback whenEnded = callback;
    Cancel();
    whenEnded(wasShown);
}

}
