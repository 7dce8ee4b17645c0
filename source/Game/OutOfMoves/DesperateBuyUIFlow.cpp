/*
 * Turns an accepted offer of more moves into boosters, then ends the game's state once the moves
 * have arrived. The state action at the bottom starts the flow, which takes either the purchase
 * path or the advert path. Both store their rewards in the offers manager and meet in
 * ProcessRewards, which adds the boosters, applies them and reports to analytics. The manager
 * carries the state from the popup to this flow, so its values must be read before they are reset
 * or advanced.
 */
#include "Game/OutOfMoves/DesperateBuyUIFlow.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Levels/GameMoves.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/AnalyticsMapping.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

void DesperateBuyUIFlow::ProcessBoosters() {
    // The flag is cleared and the listener set before any reward is applied. Otherwise a
    // completion event from the moves' effect could be missed, and FinishWhenMovesShow would send
    // another.
    isCompletionTold = false;
    Services::Event()->OnNextDispatch<DesperateBuyPurchaseFlowCompleteEvent>(
        this, &DesperateBuyUIFlow::OnPurchaseFlowComplete);
    const ServiceRef<IDesperateBuyManager> offers;
    // The purchase flag stands for coins, so a bundle is recognised by its count of moves. With
    // neither, the rewards are taken from the advert.
    if (offers->IsInDBPurchaseFlow() || offers->BundledMovesPurchased() > 0)
        ProcessPurchase();
    else
        ProcessAdvert();
}

void DesperateBuyUIFlow::ProcessPurchase() {
    const ServiceRef<IDesperateBuyManager> offers;
    // Kept in a variable because the count is set back to 0 below, while the kind of payment is
    // still needed after that.
    const bool isBundle = offers->BundledMovesPurchased() > 0;
    const auto data = isBundle ? offers->GetBundleMovesRewardData()
                               : offers->GetRewardData(LevelAttemptsHelper::GetCurrentLevelAttemptsForDb(),
                                                       DesperateBuyBoosterHelper::PlusMovesAmount);
    offers->SetLastRewardsGranted(data);
    // Reset, because the next purchase in this level may not be a bundle.
    offers->SetBundledMovesPurchased(0);
    const Payment withoutBundle = offers->FtueFreeMovesAvailable() ? Payment::FirstTimeGift : Payment::Coins;
    ProcessRewards(data.Rewards, isBundle ? Payment::Bundle : withoutBundle);
    // Comes last because ProcessRewards reports the price and index of the current tier. A
    // purchase at tier 0 is thus tracked as tier 0, and only the next offer uses tier 1. The
    // advert path doesn't advance the tier here.
    offers->IncrementTier();
}

// Gives the rewards of the advert. Without a handler there are none, and the level is lost again.
void DesperateBuyUIFlow::ProcessAdvert() {
    auto *handler = ServiceRef<IVideoAdService>()->GetHandler<IOOMPlacementHandler>(WendalVideoAdsPlacements::OOM);
    Norvex::RewardModels granted = handler ? handler->TakeRewards() : Norvex::RewardModels();
    // If the handler has nothing to hand over, its single Reward() is used instead. Without a
    // handler the list stays empty, and ProcessRewards adds no booster.
    if (granted.empty()) {
        Services::GetLogger<DesperateBuyUIFlow>().Warn("DB videoads flow without rewards");
        if (handler)
            granted.push_back(handler->Reward());
    }
    const ServiceRef<IDesperateBuyManager> offers;
    const auto data = offers->GetAdRewardData(granted);
    offers->SetLastRewardsGranted(data);
    ProcessRewards(data.Rewards,
                   handler && handler->RewardsGrantedOnAdWatchFail() ? Payment::FailedAdvert : Payment::Advert);
}

// Sends one purchase event for one reward. The booster for five moves is reported as
// DB_PLUS_X_MOVES with the number of moves, so a quantity of 1 becomes 5. Other rewards keep their
// key and quantity.
static void TrackBoughtToKeepPlaying(const Norvex::RewardModel &reward, const IDesperateBuyManager &offers) {
    static constexpr std::string_view source = "Desperate Buys";
    const bool isFiveMoves = reward.Key == WendalKeepPlayingBoosters::PLUS_FIVE_MOVES;
    TBGameItemBuyEvent event;
    event.Source = source;
    event.Prefix = AnalyticsMapping::Prefixes[source].value_or("");
    event.ItemID = isFiveMoves ? WendalKeepPlayingBoosters::DB_PLUS_X_MOVES : reward.Key;
    event.LegacyItemID = AnalyticsMapping::Boosters[event.ItemID];
    event.ItemQuantity = isFiveMoves ? 5 : reward.Quantity;
    // Looked up by the reward's own key, not by ItemID, which may have been replaced above. A key
    // without a part in the price gives 0.
    event.Amount = offers.CurrentTierCosts(LevelAttemptsHelper::GetCurrentLevelAttemptsForDb())[reward.Key];
    if (const SoftStoreItem *tier = offers.CurrentTier()) {
        event.BundleID = tier->ProductId;
        event.Currency = tier->Currency;
    }
    event.IsImmediate = event.IsKeepPlaying = true;
    event.PlacementID = offers.PlacementId();
    Services::Event()->Dispatch(event);
}

// Coins and bundles share the default context. Only gifts and adverts have their own.
std::string_view DesperateBuyUIFlow::ContextOf(Payment payment) {
    switch (payment) {
    case Payment::FirstTimeGift:
        return "DesperateBuy_FTUE";
    case Payment::Advert:
        return "OOMPlacementHandler";
    case Payment::FailedAdvert:
        return "OOMPlacementHandlerFailed";
    default:
        return Boosters::POSTGAME_BOOSTERS;
    }
}

void DesperateBuyUIFlow::ProcessRewards(const Norvex::RewardModels &rewards, Payment payment) {
    const ServiceRef<IDesperateBuyManager> offers;
    const bool isVideo = payment == Payment::Advert || payment == Payment::FailedAdvert;
    const bool isFree = isVideo || payment == Payment::FirstTimeGift;
    for (const Norvex::RewardModel &reward : rewards) {
        // A reward without a booster is logged and skipped, so that the remaining ones are still
        // given.
        if (IBooster *booster = ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[reward.Key])
            Add(booster->CreateTrackableBooster(std::string(ContextOf(payment)), reward.Quantity, false, isFree),
                reward.Quantity);
        else
            Services::GetLogger<DesperateBuyUIFlow>().Error(
                "The offer of more moves has a reward that is no booster: {0}", reward.Key);
        // Bundles, gifts and adverts cost no coins, so they send no purchase event per reward.
        if (payment == Payment::Coins)
            TrackBoughtToKeepPlaying(reward, *offers);
    }
    // Runs once, after the loop has added the boosters of all rewards.
    Apply();
    DesperateBuyKeepPlaying event;
    event.Tier = offers->CurrentTierIndex();
    event.IsVideo = isVideo;
    Services::Event()->Dispatch(event);
}

// Holds back the base's ending, which the routine calls when the moves have shown.
void DesperateBuyUIFlow::OnFinished() { Services::Async()->StartRoutine(FinishWhenMovesShow()); }

Routine DesperateBuyUIFlow::FinishWhenMovesShow() {
    // Waits one frame, because the effect of bought moves sends the completion event only after its own end.
    co_await NextFrame();
    const GameMoves *moves = ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>();
    // Ends as soon as there are moves, or after MAX_MOVES_APPLY_WAIT, so that rewards without
    // moves can't block the game. With frames of 0.5 seconds it waits at most three times: at 0,
    // 0.5 and 1.0.
    for (float waited = 0; moves->GetValue() <= 0 && waited < MAX_MOVES_APPLY_WAIT; waited += FrameTime::Delta())
        co_await NextFrame();
    // If moves were among the rewards, their effect has already sent this event. Otherwise it is sent here: until then,
    // the level can't be lost.
    if (!isCompletionTold)
        Services::Event()->Dispatch<DesperateBuyPurchaseFlowCompleteEvent>();
    // Called last, so that whatever the base's ending triggers comes after the completion event.
    PreGameInventoryBoosterUIFlow::OnFinished();
}

// Grants the rewards of the offer that was taken, and sets "Affirmative" in the game's flow when all have arrived.
class DesperateBuyRewardsGameBehaviour final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<DesperateBuyRewardsGameBehaviour> type) { type.Base<AbstractStateAction>(); }

private:
    // Builds a new flow each time the state is enabled, so nothing carries over from an earlier
    // run. PerformAction relies on it.
    void OnEnabled(Animator &) override { desperateBuyUiFlow.emplace(); }
    void PerformAction(Animator &animator) override {
        Services::Event()->Dispatch<DesperateBuyPurchaseFlowStartEvent>();
        desperateBuyUiFlow->Begin(AnswerWith(animator, GameControllerState::AFFIRMATIVE));
    }

    std::optional<DesperateBuyUIFlow> desperateBuyUiFlow;
};
DESCRIBED_TYPE(DesperateBuyRewardsGameBehaviour, "Tarrowby.DesperateBuyRewardsGameBehaviour")

}
