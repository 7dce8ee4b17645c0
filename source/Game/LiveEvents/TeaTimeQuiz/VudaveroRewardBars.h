#pragma once

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroPopup.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Button;
class ClipPlayer;
}
namespace Norvex {
class FilledSlicedImage;
}

namespace Tarrowby {

class GenericReward;
class GenericRewardGroupBinder;
class VudaveroMainUIController;

// One of the bars that a day's points fill. Its clips say when it is locked, current, filled and so on.
class VudaveroTierProgressUI final : public Component {
public:
    using TierState = VudaveroTaskQuestModel::TierState;
    using TierStateData = VudaveroTaskQuestModel::TierStateData;

    static constexpr std::string_view LOCKED_ANIM = "Vudavero_Ani_RewardBar_Locked";
    static constexpr std::string_view CURRENT_ANIM = "Vudavero_Ani_RewardBar_Unlocked";
    static constexpr std::string_view COMPLETED_ANIM = "Vudavero_Ani_RewardBar_Complete";
    static constexpr std::string_view UNLOCK_ANIM = "Vudavero_Ani_RewardBar_Unlock";
    static constexpr std::string_view FINISH_ANIM = "Vudavero_Ani_RewardBar_Filled";
    static constexpr std::string_view PROGRESS_TEXT_TEMPLATE = "{0}/{1}";

    void Bind(const TierStateData &data);
    void SetTierState(const TierStateData &data);
    void SetAnimState(TierState state);
    // The state that was shown last.
    TierState DisplayState() const { return displayState; }
    void SetProgress(int32_t value, int32_t max);
    // Fills the bar from the points that it shows to the new ones.
    Routine AnimateProgress(TierStateData data, Action callback);
    Vector3 TicketStartLocation() const;

    // --- Called by clips ---

    void AnimateComplete() { SetAnimState(TierState::Finish); }
    void TransitioToFinishComplete() { SetAnimState(TierState::Completed); }
    void AnimateUnlock() { SetAnimState(TierState::Unlock); }
    void TransitionToUnlockComplete() { SetAnimState(TierState::Current); }

    static void Describe(TypeDescription<VudaveroTierProgressUI> type);

private:
    void ShowRewards(const TierStateData &data);
    void ShowTickets(int32_t count);
    void ShowFill(int32_t value, int32_t max) const;
    // Opens the preview of the rewards for a moment, or closes it if it is open.
    void OnPreviewClicked();
    Routine HidePreviewLater();
    void ShowPreview(bool isOn) const;

    float hideRewardDelay = 3;
    Ref<ClipPlayer> animationComponent;
    Ref<Norvex::FilledSlicedImage> progressImage;
    float fillSpeed = 10;
    Ref<Label> progressText;
    Ref<GenericReward> singleGenericReward;
    Ref<Button> rewardPreviewButton;
    Ref<GenericRewardGroupBinder> rewardGroupBinder;
    Ref<SceneObject> ticketRoot;
    Ref<Label> ticketCountText;
    Ref<SceneObject> rewardPreviewRoot;

    int32_t cachedProgress = 0;
    Routine hideTimer;
    TierState displayState = TierState::Locked;
};

// Shows all bars of the day. After an answer, fills them one after the other, and then returns to the board.
class VudaveroTierRewardListUI final : public Component {
public:
    using TierStateData = VudaveroTaskQuestModel::TierStateData;

    static constexpr std::string_view DAY_KEY = "vudavero_dayLabel";
    static constexpr std::string_view DIRECTIVE_KEY = "vudavero_drb";

    void Bind(VudaveroMainUIController *controller, const std::vector<TierStateData> &tierStateData,
              int32_t currentTierIndex, int32_t currentDay);
    void UpdateCurrentRewardBar(const TierStateData &data);
    void AnimateTierListProgress(std::vector<TierStateData> newTierStateData, int32_t newTierIndex);
    void FillNextTierProgressComplete() { ++cachedTierIndex; }

    static void Describe(TypeDescription<VudaveroTierRewardListUI> type);

private:
    using Bars = std::vector<TierStateData>;

    Routine WaitForCompletedStateThenContinue(Bars bars, int32_t newTierIndex);
    Routine OpenNextTierAndFillProgress(Bars bars, int32_t newTierIndex);
    Routine MoveTierListUp(Bars bars, int32_t newTierIndex);
    // Fills the bar after cachedTierIndex, and then those after it, up to newTierIndex.
    Routine FillNext(Bars bars, int32_t newTierIndex);
    Routine Finish();
    Routine MoveDown(int32_t target, RectTransform *rectangle);
    VudaveroTierProgressUI *BarAt(int32_t index) const;
    void ShowDirective(const Bars &bars, int32_t index) const;
    void SetTopPadding(int32_t padding) const;

    Norvex::ServiceRef<Norvex::ITranslationService> translationService;
    Ref<SceneObject> tierTemplate;
    int32_t scrollSpeed = 5;
    Ref<RectTransform> contentRoot;
    int32_t firstTierIndexToMoveUp = 2;
    int32_t lastTierIndexToScrollDown = 5;
    Ref<VerticalLayoutGroup> boxLayout;
    float postAnimationDelay = 3;
    Ref<Label> dayText;
    Ref<Label> directiveText;
    Ref<VudaveroPopup> outerController;
    // The point from which tickets fly when a bar gets full. Moved to that bar first.
    Ref<RectTransform> ticketStart;

    std::vector<Ref<VudaveroTierProgressUI>> tierProgressUI;
    float distanceBetweenTeirs = 0;
    int32_t lastTierIndexToMoveUp = 0;
    int32_t cachedTierIndex = 0;
    Ref<VudaveroMainUIController> mainUIController;
};

}
