#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace Norvex {
struct CanvasViewConfig;
struct CanvasViewShowComplete;
struct PopupConfig;
}

namespace Tarrowby {

// Opens the answers to payments: what was bought, and what went wrong. They can come late, when the player has gone on,
// and then they interrupt nothing. An answer opens where he waits for one, over the store, or on the map at rest; until
// he is there it stays in the queue.
class PurchaseAnswers final : public Target {
public:
    PurchaseAnswers();
    ~PurchaseAnswers() { EndLife(); }
    static void Describe(TypeDescription<PurchaseAnswers> type);

    // The player pays, and waits where he is now.
    void AwaitHere();
    bool MayOpen() const;
    void Open(Action show);
    // Wherever he is. The message about an earlier payment makes room, as it does for another message.
    void OpenNow(Action show);
    void OpenMessage(std::shared_ptr<Norvex::PopupConfig> message);

private:
    void OnViewShown(Norvex::CanvasViewShowComplete &event);
    bool ShowsMessage() const;
    void OpenNext();
    void OpenNextSoon();

    // He waits behind no popup that has opened since he paid, and without one in this state of the game.
    bool isAwaited = false;
    std::vector<std::weak_ptr<Norvex::CanvasViewConfig>> openedSince;
    std::string awaitingState;

    std::weak_ptr<Norvex::PopupConfig> latestMessage;
    std::deque<Action> queue;
};

}
