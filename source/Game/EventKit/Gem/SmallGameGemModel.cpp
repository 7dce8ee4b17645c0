#include "Game/EventKit/Gem/SmallGameGemModel.h"

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

int32_t SmallGameGemModel::GetLastProgress(bool clear) {
    return clear ? std::exchange(lastScoreDelta, 0) : lastScoreDelta;
}

void SmallGameGemModel::OnTimerComplete() {
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    const Action tell(this, &SmallGameGemModel::TellBadge);
    Client().Complete(*this, tell, tell);
}

void SmallGameGemModel::StartPopupShown() {
    if (!InStartState())
        return;
    SetInStartState(false);
    TellBadge();
}

// --- Guides ---

bool SmallGameGemModel::HasSeenGuide(const std::string &tutorial) {
    const ServiceRef<User> user;
    return !user || user->Tutorials().HasCompleted(tutorial);
}

void SmallGameGemModel::MarkGuide(const std::string &tutorial, bool isSeen) {
    const ServiceRef<User> user;
    if (!user)
        return;
    user->Tutorials().SetCompleted(tutorial, isSeen);
    user->ApplyChanges();
}

// --- The end ---

void SmallGameGemModel::CloseAndPay(const std::vector<OwedPrize> &prizes, Delegate<void(bool isClosed)> onComplete) {
    if (std::exchange(completing, true))
        return;
    const auto onClosed = [this, onComplete] {
        completing = false;
        onComplete(true);
        TellBadge();
        if (const ServiceRef<IEventModelInstanceManager> events; events)
            events->RefreshEventModelInstanceManagers();
    };
    const auto onRefused = [this, onComplete, before = GemUserEvent()->State] {
        completing = false;
        GemUserEvent()->State = before;
        onComplete(false);
    };
    Client().CloseAndPay(*this, prizes, {this, onClosed}, {this, onRefused});
}

void SmallGameGemModel::Describe(TypeDescription<SmallGameGemModel> type) { type.Base<AbstractGemModel>().Abstract(); }
DESCRIBED_TYPE(SmallGameGemModel, "Tarrowby.SmallGameGemModel")

}
