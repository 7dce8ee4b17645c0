#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Norvex {

struct PopupClosedEvent;
struct PopupConfig;
struct PopupSkippedEvent;

// Waits for the end of one request to the popup service: either the popup closes, or it is skipped and never shown.
// Code that can't go on before the popup has gone must handle both.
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
