#pragma once

#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
struct PopupClosedEvent;
}

namespace Tarrowby {

class DailySpecialGemModel;
class DailySpecialTaskSpriteDictionary;
class GenericRewardTooltip;
class MinorRewardFlowContainer;

// The data of a row in the list of daily tasks.
struct DailySpecialTaskItemScrollObjectData final : ScrollObjectData {
    DailySpecialTaskItemScrollObjectData(DailySpecialTaskPtr task, DailySpecialGemModel *model,
                                         GenericRewardTooltip *tooltip);

    DailySpecialTaskPtr Task;
    Ref<DailySpecialGemModel> Model;
    // Lists the rewards if there are several.
    Ref<GenericRewardTooltip> RewardTooltip;
};

// The row of a task. It shows what is to be done and how far the player is, or a button that claims the rewards.
class DailySpecialTaskItemScrollObject final : public ScrollObjectV2 {
public:
    // Score types with this prefix count pieces of the board, and show the picture of the piece.
    static constexpr std::string_view BLOCK = "Block";

    // Shows the item's task. Items that aren't DailySpecialTaskItemScrollObjectData are ignored.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void OnClaimClicked();
    // From 0 to 1.
    void SetProgressValue(float fill) { progressFill->SetFillAmount(fill); }

    static void Describe(TypeDescription<DailySpecialTaskItemScrollObject> type);

private:
    const DailySpecialTaskItemScrollObjectData &Row() const;
    void SetupRewards();
    void TurnOffRewards();
    void SetupProgress();
    void SetupIcon();
    void ShowState();
    void SetAwaitingClaim(bool is);
    void ShowRewardTooltip();

    void OnClaimSucceeded();
    void OnClaimFailed() const;
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnRewardFlowComplete();

    Ref<Label> description;
    Ref<Label> progressText;
    Ref<FillSlicedImageWithOffsets> progressFill;
    Ref<SceneObject> progressBar;
    Ref<SceneObject> checkMark;
    Ref<ClipPlayer> checkMarkAnimation;
    // May be null. Always hidden, since no task is locked.
    Ref<SceneObject> lock;
    Ref<RectTransform> rewardTooltipAnchor;
    Ref<Button> claimButton;
    Ref<SceneObject> claimButtonLabel;
    Ref<SceneObject> claimLoadingIcon;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    Ref<Image> taskIcon;
    Ref<DailySpecialTaskSpriteDictionary> taskSprites;
    Ref<SceneObject> blueOverlay;
    // Shown while the rewards can be claimed.
    std::vector<Ref<SceneObject>> effects;
    Ref<MinorRewardFlowContainer> minorRewardFlow;
    Ref<RewardHolderViewABTester> rewardHolderViewAbTester;

    bool awaitingClaim = false;
    Norvex::BusHandlers handlers;
};

}
