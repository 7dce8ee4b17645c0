/*
 * Walks through popups one at a time, using the closed and skipped events as the signal to fetch
 * the next. Begin stores the callback, lets the subclass prepare its popups in Setup, and enters a
 * cycle of ProcessNext, ProcessView and GoOnAfter. The cycle leaves through Exit, which resets the
 * flow before it reports completion. The queued variant supplies GetNext from a list that it reads
 * only when a popup is due, so late additions are still found.
 */
#include "Game/UI/Sequences/PopupUIFlow.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

AbstractPopupUIFlow::~AbstractPopupUIFlow() {
    if (!currentPopupConfig)
        return;
    // The popup's actions hold copies of the callback, which therefore outlive the flow.
    currentPopupConfig->closeActions.push_back(completeCallback);
    currentPopupConfig->affirmativeActions.push_back(completeCallback);
}

void AbstractPopupUIFlow::Begin(Action onComplete, std::string source) {
    if (currentPopupConfig)
        return onComplete();
    completeCallback = std::move(onComplete);
    analyticsSource = std::move(source);
    Setup();
    ProcessNext();
}

void AbstractPopupUIFlow::ProcessNext() {
    const Config config = GetNext();
    if (!config || !config->Valid())
        return Exit();
    config->AnalyticsSource = analyticsSource;
    // Set before the popup is handed over, since GoOnAfter ignores events for any other
    // configuration.
    currentPopupConfig = config;
    ProcessView(config);
}

void AbstractPopupUIFlow::ProcessView(const Config &config) {
    handlers.Add<PopupClosedEvent>(this, &AbstractPopupUIFlow::OnPopupClosed);
    handlers.Add<PopupSkippedEvent>(this, &AbstractPopupUIFlow::OnPopupSkipped);
    SetNextPopup(config);
}

void AbstractPopupUIFlow::OnPopupClosed(PopupClosedEvent &event) { GoOnAfter(event.PopupConfig); }

void AbstractPopupUIFlow::GoOnAfter(const Config &ended) {
    if (ended != currentPopupConfig)
        return;
    // ProcessView registers the handlers anew for the next popup, so without this they would pile
    // up.
    handlers.Remove();
    ProcessNext();
}

// Copies the callback before the reset, since the callback may begin the flow again.
void AbstractPopupUIFlow::Exit() {
    const Action onComplete = completeCallback;
    Reset();
    onComplete();
}

void AbstractPopupUIFlow::Reset() {
    currentPopupConfig = nullptr;
    completeCallback = {};
}

void AbstractQueuedPopupUIFlow::Enqueue(Config config) {
    if (config)
        uiFlow.push_back(std::move(config));
}

AbstractPopupUIFlow::Config AbstractQueuedPopupUIFlow::GetNext() {
    if (uiFlow.empty())
        return nullptr;
    const Config next = uiFlow.front();
    uiFlow.pop_front();
    return next;
}

void AbstractQueuedPopupUIFlow::Reset() {
    AbstractPopupUIFlow::Reset();
    // Matters when an invalid popup ends the run early: with A, an invalid B, and C queued, C is
    // dropped here instead of turning up in the next run.
    uiFlow.clear();
}

void AbstractPopupUIFlow::Describe(TypeDescription<AbstractPopupUIFlow> type) { type.Base<AbstractUIFlow>(); }
DESCRIBED_TYPE(AbstractPopupUIFlow, "Tarrowby.AbstractPopupUIFlow")

void AbstractQueuedPopupUIFlow::Describe(TypeDescription<AbstractQueuedPopupUIFlow> type) {
    type.Base<AbstractPopupUIFlow>();
}
DESCRIBED_TYPE(AbstractQueuedPopupUIFlow, "Tarrowby.AbstractQueuedPopupUIFlow")

}
