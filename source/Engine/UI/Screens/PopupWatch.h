#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Norvex {

struct PopupClosedEvent;
struct PopupConfig;
struct PopupSkippedEvent;

// For code that can't go on before a requested popup has gone. Calls back when the popup closes, or when it is skipped
// and never shown:
//
//     watch.Begin(config, {this, [this](bool wasShown) { GoOn(); }});
//     Services::Popup()->SetNextPopup(config);
class PopupWatch final : public Target {
public:
    using Callback = Delegate<void(bool wasShown)>;

    // Waits for the request with this config to end, and calls back once. Any earlier wait is cancelled.
    void Begin(std::shared_ptr<PopupConfig> config, Callback whenEnded);
    void Cancel();

private:
    void OnClosed(PopupClosedEvent &event);
    void OnSkipped(PopupSkippedEvent &event);
    void End(const std::shared_ptr<PopupConfig> &config, bool wasShown);

    std::shared_ptr<PopupConfig> awaited;
    Callback callback;
    BusHandlers handlers;
};

}
