/*
 * Offers a coin when the flow enters this state and answers the flow with one of two triggers. The
 * handler for loaded levels prepares each attempt; PerformAction then asks the service for a coin
 * and shows the popup. The result comes back later through OnPopupComplete: without an award the
 * flow goes on to the offer of moves, with one GiveMoves adds them and a routine waits for the
 * counter before play resumes. The flow waits for a trigger, so each of these paths has to end in
 * Answer.
 */
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/InputControllers.h"
#include "Game/OutOfMoves/CoinFlipPopup.h"
#include "Game/Player/LevelUtil.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Runs in the flow's state between the last move and the offer of more moves. Leads back into the level if the coin
// gives moves, otherwise on to the offer.
class CoinFlipStateBehavior final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<CoinFlipStateBehavior> type) { type.Base<AbstractStateAction>(); }

private:
    // In seconds: the pause before the won moves are added, and the longest wait until the counter shows them.
    static constexpr float MOVES_DELAY = 0.75f;
    static constexpr float LONGEST_COUNT = 5;

    // Listens from here and not from PerformAction, because the number of moves at the start must
    // be read when the level loads, long before this state acts.
    void OnEnabled(Animator &) override {
        Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &CoinFlipStateBehavior::OnLevelLoad);
    }

    void OnLevelLoad() {
        ServiceRef<CoinFlipService>()->ResetAttempt();
        // Later the counter has already been played down, so the start value has to be kept for
        // the coin's chances.
        initialMoveCount = ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>()->GetValue();
    }

    void PerformAction(Animator &animator) override {
        // Kept because the popup's answer comes after this method has returned.
        flow = &animator;
        if (IsBoardResolving()) {
            Services::GetLogger<CoinFlipStateBehavior>().Warn(
                "CoinFlipStateBehavior entered while board is resolving. Continuing to Desperate Buy.");
            return GoOnToOffer();
        }
        const auto popup = std::make_shared<CoinFlipPopupConfig>();
        // Must be set before the popup is shown, since the popup reports its result through this
        // delegate alone.
        popup->PopupComplete = Delegate(this, &CoinFlipStateBehavior::OnPopupComplete);
        // No popup is shown if the service offers no coin. A popup that can't be shown also leads
        // on to the offer, so the flow isn't left without an answer.
        if (!ServiceRef<CoinFlipService>()->TryGenerateCoinFlip(initialMoveCount, LevelUtil::GetGoalsRemaining(),
                                                                popup->CoinFlipOfferData) ||
            !Services::Popup()->DisplayImmediate(popup))
            GoOnToOffer();
    }

    // Without an input service the board counts as not resolving, and the coin is tried.
    static bool IsBoardResolving() {
        const ServiceRef<InputControllerService> input;
        return input && input->InputController().InputState() == MatchGame::InputState::RESOLVING;
    }

    void GoOnToOffer() const { Answer(GameControllerState::COIN_FLIP_COMPLETE_DESPERATE_BUY); }
    void Answer(std::string_view trigger) const {
        if (flow)
            flow->SetTrigger(trigger);
    }

    void OnPopupComplete(const CoinFlipService::CoinFlipOfferData &offer) {
        if (!offer.HasAward())
            return GoOnToOffer();
        // The number of moves is copied, because the offer is a reference into the popup's config,
        // which may be gone when the delay is over.
        Services::Async()->AfterDelay(MOVES_DELAY, {this, [this, moves = offer.AwardedMoves] { GiveMoves(moves); }});
    }

    // The first event adds the moves, the second one reports them as a reward. The wait starts
    // only after AddMoves has been sent, as nothing would raise the counter before.
    void GiveMoves(int32_t moves) {
        AddMoves gift;
        gift.Value = moves;
        gift.Context = AddMovesContext::CoinFlip;
        Services::Event()->Dispatch(gift);
        TBRewardReceivedEvent reward;
        reward.ItemID = "Coin_Extra_Moves";
        reward.ItemQuantity = moves;
        reward.Source = CoinFlipService::EVENT_ID;
        Services::Event()->Dispatch(reward);
        Services::Async()->StartRoutine(PlayOnWhenMovesShow());
    }

    // Waits until the new moves have reached the counter: at 0 moves the level would be lost again at once.
    Routine PlayOnWhenMovesShow() {
        const Ref<GameMoves> moves = ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>();
        // Ends at once if the module is missing or the counter is already above 0. Otherwise it
        // checks once per frame: at 0.02 s a frame it gives up after about 250 frames, and the
        // level then resumes anyway.
        for (float waited = 0; moves && moves->GetValue() <= 0 && waited < LONGEST_COUNT; waited += FrameTime::Delta())
            co_await NextFrame();
        Answer(GameControllerState::COIN_FLIP_COMPLETE_PLAY_LEVEL);
    }

    // The moves at the start of the loaded level, passed to the service for the coin's chances.
    int32_t initialMoveCount = 0;
    Ref<Animator> flow;
};
DESCRIBED_TYPE(CoinFlipStateBehavior, "Tarrowby.CoinFlipStateBehavior")

}
