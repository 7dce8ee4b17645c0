#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/UIFlow.h"

#include <deque>

namespace Tarrowby {

// A short run of popups: it hands them to the popup service one at a time, each when the one before has gone. It ends
// when there is none left, or at the first that is not valid.
class AbstractPopupUIFlow : public Norvex::AbstractUIFlow {
public:
    using Config = std::shared_ptr<Norvex::PopupConfig>;

    // Its event may end while a popup is open. Then that is the last one, and the caller hears when it has closed.
    ~AbstractPopupUIFlow() override;

    // While it runs, a further caller is called back at once.
    void Begin(Action onComplete, std::string source = {}) override;

    static void Describe(TypeDescription<AbstractPopupUIFlow> type);

protected:
    // At the beginning of each run.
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

    // The one that it waits for; none between runs.
    Config currentPopupConfig;
    Action completeCallback;
    std::string analyticsSource;
    Norvex::BusHandlers handlers;
};

// One that knows its popups when it begins. Those that are open may append more.
class AbstractQueuedPopupUIFlow : public AbstractPopupUIFlow {
public:
    static void Describe(TypeDescription<AbstractQueuedPopupUIFlow> type);

protected:
    virtual void CreateQueue() = 0;
    // None is left out.
    void Enqueue(Config config);

    void Setup() override { CreateQueue(); }
    Config GetNext() override;
    void Reset() override;

private:
    std::deque<Config> uiFlow;
};

}
