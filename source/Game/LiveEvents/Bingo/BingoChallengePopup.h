#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Bingo/BingoViews.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BaseQuestModelComponentDriver;
class Inventory;

struct BingoDaubEvent;
struct BingoSubQuestCompleteEvent;
struct SoftPurchaseSuccess;

using BingoChallengePopupConfig = PlainEventPopupConfig<CanvasViewType::BINGO_CHALLENGE>;

// The popup of Biscuit Bingo: the player joins, unwraps his numbers one by one, and each marks a cell of the card. The
// animator defines the screens and their order. Its clips must call these functions, or input stays blocked:
// DaubBoardPiece after the trigger "show_unwrap", ShowUnifiedRewards after "show_reward", and CheckBallsPendingAnim
// once the card appears.
class BingoChallengePopup final : public BaseAutoRotatingEventPopup<BingoChallengePopupConfig> {
public:
    enum class BingoPopupStateType : int32_t { OptIn = 0, FTUE = 1, Progress = 2 };

    // Null once the event has gone.
    BingoChallengeQuestModel *BingoModel() const { return viewModel ? viewModel->BingoModel.Get() : nullptr; }
    const BingoView &ViewModel() const { return viewModel; }
    BingoPopupStateType BingoPopupState() const { return state; }
    // The bingo that waits for its celebration.
    BingoChallengeSubQuestModel *SubQuestModel() const { return subQuestModel.Get(); }
    BingoViewSetter *CurrentViewSetter() const { return currentViewSetter.Get(); }
    void SetCurrentViewSetter(BingoViewSetter *setter) { currentViewSetter = setter; }

    void OnShowComplete() override;
    void OnHideComplete() override;
    void Close() override;
    void OnAndroidBackButton() override;

    // --- Called by buttons and clips ---

    void OnOptInContinue();
    void OnOptInX();
    void OnInfo();
    void OnFTUEComplete();
    // Counts the displayed number of unopened balls up to the real one, ball by ball.
    void CheckBallsPendingAnim();
    void OnRevealClick();
    void DaubBoardPiece();
    void ShowUnifiedRewards();
    void OnPurchase();
    void ClosePurchase();
    void OnLastChance();

    static void Describe(TypeDescription<BingoChallengePopup> type);

protected:
    void Initialize() override;

private:
    void ShowOptIn();
    Routine AutoCloseFTUE();
    void SetupQuestTimer();
    void StartProgress();
    void CheckBallsEarned();
    void CheckBallsOnBoardAnim();
    void OfferMarkers();
    void ShowMarkerCost(const SoftStoreItem &item);
    void HidePurchase();
    void CheckBingo();
    void StartBingoCelebration();
    void OnUnifiedRewardsComplete();

    void OnBingoDaubEvent(BingoDaubEvent &event);
    void OnBingoSubQuestComplete(BingoSubQuestCompleteEvent &event);
    void OnPurchaseSuccess(SoftPurchaseSuccess &event);

    void SetTrigger(std::string_view trigger);
    static bool IsHeld();
    void HoldInput();
    void ReleaseInput() { blockadeToken.reset(); }

    // The offers to buy one, two, three or more balls for coins.
    std::vector<Ref<ScriptableSoftStoreItem>> markers;
    Ref<Label> purchaseAmountText;
    Ref<Label> purchaseCostText;
    Ref<Label> unwrapCandyPieceNumberText;
    Ref<Label> optInText1;
    Ref<Label> optInText2;
    Ref<Label> optInText3;
    Ref<SceneObject> optInStartButton;
    Ref<SceneObject> optInCloseButton;
    Ref<BaseQuestModelComponentDriver> baseQuestModelComponentDriver;

    BingoView viewModel;
    BingoPopupStateType state = BingoPopupStateType::OptIn;
    Ref<BingoChallengeSubQuestModel> subQuestModel;
    Ref<BingoViewSetter> currentViewSetter;
    std::shared_ptr<const SoftStoreItem> currentItem;
    bool isAnimatingDaub = false;
    // True once the time is up, while the player may still unwrap his numbers.
    bool isLastChance = false;
    Routine ftueWait;
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;
    Norvex::BusHandlers bingoHandlers;
};

// One of the popup's states as an object, for code outside the popup. BingoChallengePopup itself doesn't use these
// classes.
class BingoPopupState {
public:
    using StateType = BingoChallengePopup::BingoPopupStateType;

    BingoPopupState(StateType stateType, BingoChallengeQuestModel *bingoModel)
        : stateType(stateType), bingoModel(bingoModel) {}
    virtual ~BingoPopupState() = default;
    virtual void OnEnter() {}
    virtual void OnComplete() { OnCompleteCallback(); }
    virtual void Destroy() {}

    StateType stateType;
    Ref<BingoChallengeQuestModel> bingoModel;
    Action OnCompleteCallback;
};
struct BingoPopupStateOptIn final : BingoPopupState {
    explicit BingoPopupStateOptIn(BingoChallengeQuestModel *bingo) : BingoPopupState(StateType::OptIn, bingo) {}
};
struct BingoPopupStateFTUE final : BingoPopupState {
    explicit BingoPopupStateFTUE(BingoChallengeQuestModel *bingo) : BingoPopupState(StateType::FTUE, bingo) {}
};
// Entering this state makes all earned balls ready to be unwrapped.
struct BingoPopupStateProgress final : BingoPopupState {
    explicit BingoPopupStateProgress(BingoChallengeQuestModel *bingo) : BingoPopupState(StateType::Progress, bingo) {}
    void OnEnter() override;
};

}
