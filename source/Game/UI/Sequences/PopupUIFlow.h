#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/UIFlow.h"

#include <deque>

namespace Tarrowby {

// The base of flows that show popups one after another. A flow ends when no popup is left, or at the first popup that
// isn't valid.
class AbstractPopupUIFlow : public Norvex::AbstractUIFlow {
public:
    using Config = std::shared_ptr<Norvex::PopupConfig>;

    // If a popup is still open, as when the flow's event ends early, onComplete is called once that popup has closed.
    ~AbstractPopupUIFlow() override;

    // Starts the flow. If the flow is already running, onComplete is called at once.
    void Begin(Action onComplete, std::string source = {}) override;

    static void Describe(TypeDescription<AbstractPopupUIFlow> type);

protected:
    // Called at the beginning of each run.
    virtual void Setup() = 0;
    virtual Config GetNext() = 0;

    virtual void OnPopupClosed(Norvex::PopupClosedEvent &event);
    virtual void ProcessNext();
    virtual void ProcessView(const Config &config);
    virtual void SetNextPopup(const Config &config) { popupService->SetNextPopup(config); }
    virtual void Exit();
    virtual void Reset();

    Norvex::ServiceRef<Norvex::IPopupService> popupService;

private:
    void OnPopupSkipped(Norvex::PopupSkippedEvent &event) { GoOnAfter(event.PopupConfig); }
    void GoOnAfter(const Config &ended);

    // The popup that the flow is waiting for; null between runs.
    Config currentPopupConfig;
    Action completeCallback;
    std::string analyticsSource;
    Norvex::BusHandlers handlers;
};

// The base of flows that know their popups at the start. Open popups may append more.
class AbstractQueuedPopupUIFlow : public AbstractPopupUIFlow {
public:
    static void Describe(TypeDescription<AbstractQueuedPopupUIFlow> type);

protected:
    virtual void CreateQueue() = 0;
    // Null is ignored.
    void Enqueue(Config config);

    void Setup() override { CreateQueue(); }
    Config GetNext() override;
    void Reset() override;

private:
    std::deque<Config> uiFlow;
};

}
