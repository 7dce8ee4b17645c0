/*
 * Runs the bingo challenge's popup from joining through drawing balls to rewards and the last
 * chance. The quest model holds the true counts, while viewModel holds the counts on screen, and
 * animation callbacks step the second towards the first. A blockade token holds the input during
 * these steps, so each path must end by releasing it. A completed bingo waits in subQuestModel
 * until the running daub is over, and after the rewards any remaining balls are daubed.
 */
#include "Game/LiveEvents/Bingo/BingoChallengePopup.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Store/StoreContent.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;
using BingoState = BingoChallengePopup::BingoPopupStateType;

DESCRIBED_EVENT_POPUP(BingoChallengePopupConfig)

void BingoChallengePopup::Initialize() {
    auto *const bingo = dynamic_cast<BingoChallengeQuestModel *>(Model());
    // Each opening gets a fresh view model, so counts from an earlier showing can't leak into the
    // animations. A model of another type leaves it null, and the steps that use it check
    // BingoModel() first.
    viewModel = bingo ? std::make_shared<BingoViewModel>(*bingo) : nullptr;
    // Resets everything, since the popup object is reused and may have been closed at any point.
    subQuestModel = nullptr;
    currentItem = nullptr;
    isAnimatingDaub = isLastChance = false;
    ftueWait.Stop();
    ReleaseInput();
    if (!bingo)
        return;
    state = bingo->OptedIn() ? BingoState::Progress : BingoState::OptIn;
    // The old handlers go first, or a reused popup would answer each event more than once.
    bingoHandlers.Remove();
    bingoHandlers.Add<SoftPurchaseSuccess>(this, &BingoChallengePopup::OnPurchaseSuccess);
    bingoHandlers.Add<BingoDaubEvent>(this, &BingoChallengePopup::OnBingoDaubEvent);
    bingoHandlers.Add<BingoSubQuestCompleteEvent>(this, &BingoChallengePopup::OnBingoSubQuestComplete);
    ITranslationService &texts = *Services::Translation();
    optInText1->SetText(
        texts.Translate("bingo_opt_in_text_1", TimeFormat::MinutesOrHoursTranslated(bingo->ActiveDuration() / 60)));
    optInText2->SetText(texts.Translate("bingo_opt_in_text_2"));
    optInText3->SetText(texts.Translate("bingo_opt_in_text_3"));
}

void BingoChallengePopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    if (!BingoModel())
        return;
    // The joining screen neither holds the input nor counts balls; that waits for OnFTUEComplete.
    if (state == BingoState::OptIn)
        return ShowOptIn();
    SetupQuestTimer();
    if (BingoModel()->TimeLeft() > 0) {
        // The hold comes before the counting, as CheckBallsPendingAnim releases it when there is
        // nothing left to count.
        HoldInput();
        StartProgress();
        SetTrigger("show_progress");
        CheckBallsPendingAnim();
    } else {
        // Close reads this flag to complete the challenge before the popup really closes.
        isLastChance = true;
        SetTrigger("show_last_chance");
    }
}

void BingoChallengePopup::SetTrigger(std::string_view trigger) { GetComponent<Animator>()->SetTrigger(trigger); }
void BingoChallengePopup::SetupQuestTimer() {
    if (baseQuestModelComponentDriver)
        baseQuestModelComponentDriver->SetupComponents(BingoModel());
}

// --- Input ---

bool BingoChallengePopup::IsHeld() {
    return Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::BingoReveal));
}
void BingoChallengePopup::HoldInput() {
    // The popup owns one token at a time, so holding again replaces the earlier token.
    blockadeToken = std::make_unique<BlockadeToken>(this, int(GameSpecificBlockadeType::BingoReveal));
    Services::Blockade()->Add(*blockadeToken);
}

// --- Joining ---

void BingoChallengePopup::ShowOptIn() {
    optInStartButton->SetName("Bingo_Challenge_Start");
    optInStartButton->SetActive(true);
    optInCloseButton->SetName("Bingo_Challenge_Opt_In_Close");
    // A player who has not yet joined gets no close button while time remains. It appears if
    // OptIn() is above 0 or less than one unit of time is left.
    optInCloseButton->SetActive(BingoModel()->OptIn() > 0 || BingoModel()->TimeLeft() < 1);
    SetTrigger("show_info");
    PopupSubViewDisplayedEvent shown;
    shown.itemID = "Bingo_Challenge_Opt_In";
    Services::Event()->Dispatch(shown);
}

void BingoChallengePopup::OnOptInContinue() {
    // The panel also serves as the info screen, so outside the joining state a tap merely hides
    // it.
    if (state != BingoState::OptIn)
        return SetTrigger("hide_info");
    // The state changes before the wait starts, because OnFTUEComplete ignores calls made in
    // another state.
    state = BingoState::FTUE;
    SetTrigger("show_ftue");
    ftueWait = StartRoutine(AutoCloseFTUE());
}

void BingoChallengePopup::OnOptInX() {
    // During joining the X closes the whole popup; later it hides only the info panel.
    if (state == BingoState::OptIn)
        Close();
    else
        SetTrigger("hide_info");
}

void BingoChallengePopup::OnInfo() {
    if (IsHeld())
        return;
    // The panel is shared with joining, so the start button is hidden and the close button gets
    // its info name.
    optInStartButton->SetActive(false);
    optInCloseButton->SetName("Bingo_Challenge_Info_Close");
    optInCloseButton->SetActive(true);
    SetTrigger("show_info");
}

Routine BingoChallengePopup::AutoCloseFTUE() {
    // Without a model the wait is zero seconds, and OnFTUEComplete then closes the popup if it is
    // still in the FTUE state.
    co_await WaitForSeconds(float(BingoModel() ? BingoModel()->FTUEAutoClose() : 0));
    OnFTUEComplete();
}

void BingoChallengePopup::OnFTUEComplete() {
    // Both the timed wait and a direct call can arrive here. Whichever comes second finds the
    // state changed and does nothing, so the bingo is started once.
    if (state != BingoState::FTUE)
        return;
    ftueWait.Stop();
    // After the event's end no bingo is started, as it would be gone once the popup closes.
    if (!BingoModel() || BingoModel()->TimeLeft() < 1)
        return Close();
    // The bingo must exist before its components are set up, and the state must be Progress before
    // StartProgress, which otherwise returns at once.
    BingoModel()->StartBingo();
    SetupQuestTimer();
    state = BingoState::Progress;
    // The input is held until CheckBallsPendingAnim has counted up the first balls. A clip calls that function.
    HoldInput();
    StartProgress();
    SetTrigger("hide_ftue");
}

// --- Numbers ---

void BingoChallengePopup::StartProgress() {
    if (state != BingoState::Progress || !BingoModel())
        return;
    if (!currentViewSetter || !currentViewSetter->Candy()) {
        Services::GetLogger<BingoChallengePopup>().Error(currentViewSetter ? "currentViewSetter.candy was null"
                                                                           : "currentViewSetter was null");
        return;
    }
    // The shown count is taken before the earned balls are added, and that gap is what gets
    // animated. With 2 pending and 3 earned, the screen starts at 2 and CheckBallsPendingAnim
    // counts 3, 4, 5.
    viewModel->BallsPending = BingoModel()->BallsPending();
    currentViewSetter->Candy()->UpdateNumber(false, {});
    CheckBallsEarned();
}

void BingoChallengePopup::CheckBallsEarned() {
    if (const int32_t earned = BingoModel()->BallsEarned(); earned > 0)
        BingoModel()->AddBallToPending(earned);
}

void BingoChallengePopup::CheckBallsPendingAnim() {
    // Each call raises the number by one and passes itself as the callback, so it repeats until
    // the screen has caught up with the model. Then, or if a needed view is gone, the input is
    // released.
    if (!BingoModel() || viewModel->BallsPending >= BingoModel()->BallsPending() || !currentViewSetter ||
        !currentViewSetter->Candy())
        return ReleaseInput();
    ++viewModel->BallsPending;
    currentViewSetter->Candy()->UpdateNumber(true, Delegate(this, &BingoChallengePopup::CheckBallsPendingAnim));
}

void BingoChallengePopup::OnRevealClick() {
    if (IsHeld() || !BingoModel() || !currentViewSetter)
        return;
    // Zero or less means that no ball could be placed, so the player is offered more. Otherwise
    // the input stays held through the unwrapping and daubing, until CheckBingo or the end of the
    // rewards releases it.
    if (BingoModel()->PutBallOnBoard(1) <= 0)
        return OfferMarkers();
    currentViewSetter->Candy()->NameButton("Bingo_Reveal_Button");
    HoldInput();
}

void BingoChallengePopup::OnBingoDaubEvent(BingoDaubEvent &event) {
    if (!IsOpen() || !BingoModel())
        return;
    isAnimatingDaub = true;
    // The model already counts the new balls, so the shown count steps back by the event's amount.
    // With 10 on the board and an amount of 1 it becomes 9, which is also the index of the new
    // ball in Order().
    viewModel->BallsOnBoard = BingoModel()->BallsOnBoard() - event.Amount;
    CheckBallsOnBoardAnim();
}

void BingoChallengePopup::CheckBallsOnBoardAnim() {
    // Comes back after each reward too, so it must stop once the shown count has reached the
    // model's.
    if (!BingoModel() || !currentViewSetter || viewModel->BallsOnBoard >= BingoModel()->BallsOnBoard())
        return;
    // The ball being unwrapped leaves the pending count before it is marked on the board.
    --viewModel->BallsPending;
    currentViewSetter->Candy()->UpdateNumber(false, {});
    // An index outside the list yields 0 instead of reading past its end.
    const auto at = [](const std::vector<int32_t> &numbers, int32_t index) {
        return index >= 0 && size_t(index) < numbers.size() ? numbers[size_t(index)] : 0;
    };
    // Order() maps the draw to a square and Board() maps the square to its number: for the draw at
    // index 3, an Order()[3] of 12 shows Board()[12].
    const int32_t position = at(BingoModel()->Order(), viewModel->BallsOnBoard);
    unwrapCandyPieceNumberText->SetText(ToText(at(BingoModel()->Board(), position)));
    SetTrigger("show_unwrap");
}

void BingoChallengePopup::DaubBoardPiece() {
    // Without a board there is no animation to wait for, so the check for a bingo follows at once.
    if (!currentViewSetter || !currentViewSetter->Board())
        return CheckBingo();
    // The old count is the index to daub, and it is raised before CheckBingo can run, so a later
    // CheckBallsOnBoardAnim goes on with the next ball.
    currentViewSetter->Board()->DaubRange(viewModel->BallsOnBoard++, 1, true,
                                          Delegate(this, &BingoChallengePopup::CheckBingo));
}

void BingoChallengePopup::CheckBingo() {
    // The flag is cleared first, so a bingo reported from now on starts its celebration itself.
    // One reported during the daub is already in subQuestModel and is celebrated here, with the
    // input still held.
    isAnimatingDaub = false;
    if (subQuestModel)
        StartBingoCelebration();
    else
        ReleaseInput();
}

// --- Bingo! ---

void BingoChallengePopup::OnBingoSubQuestComplete(BingoSubQuestCompleteEvent &event) {
    if (!IsOpen())
        return;
    // Kept until OnUnifiedRewardsComplete, since the celebration, the reward source and the
    // pattern's check all read it.
    subQuestModel = event.SubQuestModel;
    if (!isAnimatingDaub)
        StartBingoCelebration();
}

void BingoChallengePopup::StartBingoCelebration() {
    try {
        // Bingo indexes 0 and 1 share the first reward animation; from 2 on the second one plays.
        SetTrigger(subQuestModel->BingoIndex() < 2 ? "show_reward" : "show_reward_2");
        if (!currentViewSetter)
            return;
        if (BingoBoardBinder *const board = currentViewSetter->Board())
            board->CallBingo(*subQuestModel);
        if (BingoPatternBinder *const pattern = currentViewSetter->Pattern(subQuestModel->BingoIndex()))
            pattern->AnimateOnBingo();
    } catch (...) {
        CaughtExceptionLogger::Error<BingoChallengePopup>();
    }
}

void BingoChallengePopup::ShowUnifiedRewards() {
    const ServiceRef<IRewardFlowManager> rewards;
    IRewardSource *const source = subQuestModel ? subQuestModel->RewardSource() : nullptr;
    // With nothing to show, the completion step is called directly, because it is what releases
    // the input and moves the popup on.
    if (!source || !rewards || !rewards->HasRewards({source}))
        return OnUnifiedRewardsComplete();
    RewardShowOptions options;
    options.onComplete = Delegate(this, &BingoChallengePopup::OnUnifiedRewardsComplete);
    rewards->ShowPopup({source}, std::move(options));
}

void BingoChallengePopup::OnUnifiedRewardsComplete() {
    if (currentViewSetter && subQuestModel)
        if (BingoPatternBinder *const pattern = currentViewSetter->Pattern(subQuestModel->BingoIndex()))
            pattern->AnimateCheck();
    // Cleared only after the pattern has used its index. If it stayed set, the next daub would
    // celebrate the same bingo again.
    subQuestModel = nullptr;
    ReleaseInput();
    if (BingoModel() && !BingoModel()->IsEventOver()) {
        SetTrigger("show_bingo_complete");
        // One event can bring several balls, and a bingo in the middle interrupts them; this
        // resumes with the rest.
        return CheckBallsOnBoardAnim();
    }
    SetTrigger("show_complete_end");
    // Once the event is over, its opt-in timebox is removed as well.
    if (const ServiceRef<ITimeboxService> timeboxes; timeboxes)
        timeboxes->RemoveEvent(TimeboxEventType::BINGO_CHALLENGE_OPT_IN);
}

// --- More numbers for coins ---

void BingoChallengePopup::OfferMarkers() {
    currentViewSetter->Candy()->NameButton("Bingo_Get_More_Button");
    // The offer fills the board as far as there are items for it, and entry n - 1 is the one for n
    // balls. With a cap of 24, 21 on the board and 5 markers, it shows x3 at the cost of
    // markers[2].
    const int32_t wanted = std::min(BingoModel()->BallsCap() - BingoModel()->BallsOnBoard(), int32_t(markers.size()));
    if (wanted < 1 || !markers[size_t(wanted) - 1])
        return;
    // Held while the offer is open; ClosePurchase releases it, or the counting that follows a
    // purchase.
    HoldInput();
    purchaseAmountText->SetText(Format("x{0}", wanted));
    ShowMarkerCost(markers[size_t(wanted) - 1]->TypedData);
    SetTrigger("show_purchase");
}

// Shows the catalogue's price, or the item's own if the catalogue doesn't have it.
void BingoChallengePopup::ShowMarkerCost(const SoftStoreItem &item) {
    const auto listed = std::dynamic_pointer_cast<SoftStoreItem>(StoreContentContext::FindItem(item.ProductId));
    currentItem = listed ? listed : item.Clone();
    purchaseCostText->SetText(ToText(currentItem->Cost));
}

void BingoChallengePopup::OnPurchase() {
    if (!currentItem || !BingoModel())
        return;
    // A changed price is shown first and nothing is bought, so the player must tap again to accept
    // it.
    if (StoreContentContext::HasNewPrice(currentItem.get()))
        return ShowMarkerCost(*currentItem);
    const ICurrency *const coins = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    if (coins->Quantity() >= currentItem->Cost)
        return BingoModel()->Buy(currentItem->ProductId);
    RequestStoreOpen store;
    store.Type = Store::Type::MAIN;
    store.EntryPoint = Store::StoreEntryPoints::COINS;
    // The store is asked for the item's full cost, not for the difference to the coins already
    // owned.
    store.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), currentItem->Cost);
    Services::Event()->Dispatch(store);
}

void BingoChallengePopup::OnPurchaseSuccess(SoftPurchaseSuccess &event) {
    // Purchases made elsewhere, or for another challenge, raise the same event, so the context's
    // type and id must both match.
    const auto *const context = dynamic_cast<const BingoChallengePurchaseContext *>(event.Context);
    if (!context || !IsOpen() || !BingoModel() || context->Id() != BingoModel()->Id())
        return;
    HidePurchase();
    // The bought balls must become pending before the counting starts, or it would find no gap and
    // release the input at once.
    CheckBallsEarned();
    CheckBallsPendingAnim();
}

// Leaves the input held, because after a purchase the counting still follows; ClosePurchase adds
// the release.
void BingoChallengePopup::HidePurchase() { SetTrigger("hide_purchase"); }
void BingoChallengePopup::ClosePurchase() {
    HidePurchase();
    ReleaseInput();
}

void BingoChallengePopup::OnAndroidBackButton() {
    // While the offer of balls is shown, closes only the offer.
    if (LeadsOn(*GetComponent<Animator>(), NameHash("hide_purchase")).value_or(false))
        ClosePurchase();
    else
        AutoRotatingPopup::OnAndroidBackButton();
}

// --- Last chance and closing ---

void BingoChallengePopup::OnLastChance() {
    // isLastChance stays set, so the next Close still ends the challenge.
    HoldInput();
    StartProgress();
    SetTrigger("hide_last_chance");
}

void BingoChallengePopup::Close() {
    BingoChallengeQuestModel *const bingo = BingoModel();
    // While the input is held, closing is refused so that a reveal isn't cut short. Without a
    // model it goes through.
    if (bingo && IsHeld())
        return;
    // The first close after the last chance completes the challenge and shows its ending. The flag
    // is cleared, so the second close passes this branch and really closes.
    if (bingo && isLastChance && !bingo->IsEventOver()) {
        isLastChance = false;
        bingo->Complete();
        return SetTrigger("show_incomplete_end");
    }
    // Tells BingoChallengeQuestBadge to refresh with this model; a null one makes it look up the
    // running challenge.
    BingoBadgeUpdateEvent update;
    update.QuestModel = bingo;
    Services::Event()->Dispatch(update);
    AutoRotatingPopup::Close();
}

// Releases the input, however the popup was closed.
void BingoChallengePopup::OnHideComplete() {
    // Stops the wait too, so it can't call OnFTUEComplete on a hidden popup.
    ftueWait.Stop();
    ReleaseInput();
    AutoRotatingPopup::OnHideComplete();
}

void BingoPopupStateProgress::OnEnter() {
    // Moves the earned balls to pending on entering the state, without touching the numbers on
    // screen.
    if (bingoModel)
        bingoModel->AddBallToPending(bingoModel->BallsEarned());
}

void BingoChallengePopup::Describe(TypeDescription<BingoChallengePopup> type) {
    using Self = BingoChallengePopup;
    // DaubBoardPiece and ShowUnifiedRewards are not called directly by the popup's other methods,
    // so their registration here matters to the reveal and reward steps.
    type.Base<BaseAutoRotatingEventPopup<BingoChallengePopupConfig>>()
        .Fields<&Self::markers, &Self::purchaseAmountText, &Self::purchaseCostText, &Self::unwrapCandyPieceNumberText,
                &Self::optInText1, &Self::optInText2, &Self::optInText3, &Self::optInStartButton,
                &Self::optInCloseButton, &Self::baseQuestModelComponentDriver>()
        .Methods<&Self::OnOptInContinue, &Self::OnOptInX, &Self::OnInfo, &Self::OnFTUEComplete,
                 &Self::CheckBallsPendingAnim, &Self::OnRevealClick, &Self::DaubBoardPiece, &Self::ShowUnifiedRewards,
                 &Self::OnPurchase, &Self::ClosePurchase, &Self::OnLastChance>();
}
DESCRIBED_TYPE(BingoChallengePopup, "Tarrowby.BingoChallengePopup")

}
