/*
 * Charges one heart per level and refunds it on a win, while keeping the flow's hearts parameter
 * up to date. Loading a level arms the charge; the first completed move or a loss takes the heart
 * and disarms it. A win or an unload also disarms it, so a level left without a completed move
 * costs nothing.
 */
#include "Game/Flow/HeartsController.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

HeartsController::HeartsController() {
    Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &HeartsController::Initialize));
}

void HeartsController::Initialize() {
    // Set before the handlers are added, as they use the pointer without a check.
    hearts = &Norvex::ServiceRef<User>()->GetComponent<WendalInventory>()->hearts;
    const auto events = Services::Event();
    events->AddEventHandler<PlayLevel>(this, &HeartsController::Refresh);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &HeartsController::OnLevelLoadComplete);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &HeartsController::Disarm);
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &HeartsController::OnLevelPreWin);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &HeartsController::OnLevelLose);
    hearts->AddListener({this, [this](Norvex::Observable &) { Refresh(); }});
    Refresh();
}

// With unlimited hearts and a quantity of 0 this still gives 1, so the flow doesn't see an empty
// balance.
int32_t HeartsController::HeartsBalance() const { return hearts->IsTimeModifierActive() ? 1 : hearts->Quantity(); }

void HeartsController::Refresh() {
    Norvex::ServiceRef<IGameController>()->StateAnimator().SetInteger(GameControllerState::HEARTS, HeartsBalance());
}

void HeartsController::OnLevelLoadComplete() {
    // Drops a subscription left from an earlier load, so that OnMoveComplete is never added twice.
    Disarm();
    heartConsumed = false;
    const int32_t world = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Type();
    if (world == WorldType::TIER_CHALLENGE || hearts->IsTimeModifierActive())
        return;
    if (hearts->ConsumeHeartOnEnterLevel())
        return ConsumeHeart();
    canConsumeHeart = true;
    Norvex::ServiceRef<MatchGame::ILevelManager>()->OnMoveComplete.Add(
        Delegate(this, &HeartsController::OnMoveComplete));
}

bool HeartsController::OnMoveComplete(bool) {
    if (!canConsumeHeart)
        return false;
    ConsumeHeart();
    return true;
}

// Takes the heart where OnMoveComplete isn't called: for a move that loses the level, or that ends while the player is
// quitting.
void HeartsController::OnLevelLose() {
    if (canConsumeHeart)
        ConsumeHeart();
}

void HeartsController::OnLevelPreWin() {
    Disarm();
    // The exchange clears the flag, so a second win event can't refund the same heart again.
    if (std::exchange(heartConsumed, false))
        hearts->Add(1);
}

void HeartsController::ConsumeHeart() {
    // Disarming first keeps later moves or a loss from charging this level again.
    Disarm();
    // From 3 hearts to 2, heartConsumed becomes true; if the quantity stays 3, it is false and a
    // win refunds nothing.
    const int32_t before = hearts->Quantity();
    hearts->Consume(1);
    // No heart is taken if hearts have become unlimited since the level began.
    heartConsumed = hearts->Quantity() < before;
    Norvex::ServiceRef<User>()->ApplyChanges();
}

// May be called at any time: canConsumeHeart is true only while OnMoveComplete is subscribed, so
// repeated calls do nothing.
void HeartsController::Disarm() {
    if (std::exchange(canConsumeHeart, false))
        Norvex::ServiceRef<MatchGame::ILevelManager>()->OnMoveComplete.Remove(
            Delegate(this, &HeartsController::OnMoveComplete));
}

void HeartsController::Describe(TypeDescription<HeartsController> type) {
    type.Interface<IHeartsController>().Constructor<>();
}
DESCRIBED_TYPE(HeartsController, "Tarrowby.HeartsController")

}
