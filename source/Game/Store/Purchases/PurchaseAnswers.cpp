/*
 * Decides when the outcome of a purchase may appear on the screen. Open queues an action, and
 * OpenNext runs the front one when MayOpen agrees; events about popups, input and views keep
 * calling it. AwaitHere notes where a purchase began, so that its answer may open there but not
 * over a popup that came up since. OpenNow skips the queue and ends that waiting.
 */
#include "Game/Store/Purchases/PurchaseAnswers.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

PurchaseAnswers::PurchaseAnswers() {
    const auto events = Services::Event();
    events->AddEventHandler<PopupSequenceComplete>(this, &PurchaseAnswers::OpenNext);
    events->AddEventHandler<WaitForInput>(this, &PurchaseAnswers::OpenNext);
    events->AddEventHandler<PopupClosedEvent>(this, &PurchaseAnswers::OpenNextSoon);
    events->AddEventHandler<HardPurchaseStarted>(this, &PurchaseAnswers::AwaitHere);
    events->AddEventHandler<PurchaseInitiatedEvent>(this, &PurchaseAnswers::AwaitHere);
    events->AddEventHandler<CanvasViewShowComplete>(this, &PurchaseAnswers::OnViewShown);
}

void PurchaseAnswers::AwaitHere() {
    isAwaited = true;
    openedSince.clear();
    const ServiceRef<IGameController> game;
    // The state counts only if no popup covers it. Otherwise the popup is what MayOpen goes by.
    awaitingState = game && !Services::Popup()->Showing() ? game->StateAnimator().CurrentState().name : "";
}

void PurchaseAnswers::OnViewShown(CanvasViewShowComplete &event) {
    // Only weak references are kept, so this list doesn't keep closed views' configs alive.
    if (isAwaited)
        openedSince.emplace_back(event.CanvasView->ViewConfig());
}

// Over a popup, an answer may open if that is the store, the latest message, or one that was there
// when the purchase began. If popup A sells something and B opens before the answer, A allows it
// and B doesn't. A popup that is hiding never does.
bool PurchaseAnswers::MayOpen() const {
    if (const AbstractPopup *popup = Services::Popup()->CurrentPopup()) {
        const auto isIt = [&](const auto &opened) { return opened.lock() == popup->Config(); };
        return !popup->Hiding() && (popup->Config()->type == CanvasViewType::STORE || ShowsMessage() ||
                                    (isAwaited && std::ranges::none_of(openedSince, isIt)));
    }
    const ServiceRef<IGameController> game;
    return game && !Services::Popup()->Showing() &&
           (game->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) || game->IsInState(awaitingState));
}

// Once the message's config is gone, lock() gives null, which matches no popup with a config.
bool PurchaseAnswers::ShowsMessage() const {
    const AbstractPopup *popup = Services::Popup()->CurrentPopup();
    return popup && popup->Config() == latestMessage.lock();
}

void PurchaseAnswers::Open(Action show) {
    queue.push_back(std::move(show));
    OpenNext();
}

void PurchaseAnswers::OpenNow(Action show) {
    // Cleared before anything is shown, so that the place of this purchase isn't used for later
    // answers.
    isAwaited = false;
    awaitingState.clear();
    if (!ShowsMessage())
        return show();
    // Registered before Close, so that the event isn't missed if closing sends it at once.
    Services::Event()->OnNextDispatch<PopupClosedEvent>(std::move(show));
    Services::Popup()->CurrentPopup()->Close();
}

void PurchaseAnswers::OpenMessage(std::shared_ptr<PopupConfig> message) {
    const Action show(this, [this, message] {
        // Set when the message is shown and not when it is queued, because ShowsMessage compares
        // it with the popup on the screen.
        latestMessage = message;
        Services::Popup()->DisplayImmediate(message);
    });
    // A new message replaces the one on the screen. While a message shows, MayOpen fails only if
    // it is already hiding, and then the new one waits in the queue.
    if (ShowsMessage() && MayOpen())
        OpenNow(show);
    else
        Open(show);
}

void PurchaseAnswers::OpenNextSoon() {
    if (!queue.empty())
        Services::Async()->OnNextFrame(Delegate(this, &PurchaseAnswers::OpenNext));
}

// One after the other, each when the one before has been read.
void PurchaseAnswers::OpenNext() {
    // MayOpen alone would allow opening over a message, so that case is excluded here to let the
    // player read it.
    if (queue.empty() || ShowsMessage() || !MayOpen())
        return;
    // Taken off the queue before it runs, so that a call of OpenNext from within can't run it
    // twice.
    const Action show = std::move(queue.front());
    queue.pop_front();
    // It may have nothing to show.
    OpenNextSoon();
    OpenNow(show);
}

void PurchaseAnswers::Describe(TypeDescription<PurchaseAnswers> type) { type.Constructor<>(); }
DESCRIBED_TYPE(PurchaseAnswers, "Tarrowby.PurchaseAnswers")

}
