#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Popups/QuestComponentBinder.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Hostside/Canvas/Layout.h"

namespace Norvex {
struct ScreenOrientationChangeEvent;
}

namespace Tarrowby {

class HarvestFestivalUIController;

using HarvestFestivalPopupConfig = PlainEventPopupConfig<CanvasViewType::HARVEST_FESTIVAL_POPUP>;

// The popup with the harvest's tree. When it opens, the model picks the ripe fruit at once; the popup only shows that.
// Its animator shows and hides the screens over the tree: buttons and the controller set the triggers for that.
class HarvestFestivalPopup final : public BaseEventPopup<HarvestFestivalPopupConfig>, public IPopUpDataSource {
public:
    void Display() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void Close() override;
    void BindComponents() override;
    void UnbindComponents() override;

    // How long the fruit grows, in seconds.
    int32_t GrowTime() const { return questModel ? questModel->GrowTimeSeconds() : 0; }
    // Also lets the model pick ripe fruit.
    void PullQuestStateAndRefreshUI();
    // Closes the popup; the guide comes again later.
    void SnoozeQuest();
    void EndFtue();

    void ShowInfo() { SetTriggerHash("show_info"); }
    void HideInfo() { SetTriggerHash("hide_info"); }
    void ShowEventEnd() { SetTriggerHash("show_event_end"); }
    void HideEventEnd() { SetTriggerHash("hide_event_end"); }
    void ShowFtue() { SetTriggerHash("show_ftue"); }
    void HideFtue() { SetTriggerHash("hide_ftue"); }
    void ShowHarvest() { SetTriggerHash("show_harvest"); }
    void HideHarvest() { SetTriggerHash("hide_harvest"); }
    void ShowRewardPreview() { SetTriggerHash(showRewardPreviewHash); }
    void HideRewardPreview() { SetTriggerHash(hideRewardPreviewHash); }
    void StarSproutSequence() { SetTriggerHash("waterCan_Pour"); }
    void ResetWaterCan() { SetTriggerHash("waterCan_Reset"); }
    void SetTriggerHash(NameHash hash) const;
    void ResetPreviewTriggers() const;

    // --- Called by clips ---

    void ShowRewardPreviewCallback();
    void HideRewardPreviewCallback();
    void OnShowHarvestComplete();
    void OnHideEventEndComplete();
    // On a wide screen the can stands further away from the tree.
    void AdjustWateringCan() const;

    std::string GetPopupCd(std::string_view) const override;

    static void Describe(TypeDescription<HarvestFestivalPopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override;

private:
    static constexpr NameHash showRewardPreviewHash = "show_rewardPreview";
    static constexpr NameHash hideRewardPreviewHash = "hide_rewardPreview";

    HarvestSeasonMainQuestModel *ChooseQuest() const;
    void OnOrientationChanged(Norvex::ScreenOrientationChangeEvent &event);
    void SetInitialRTCameraSize();
    void FitTree(bool isUpright) const;

    Ref<HarvestFestivalUIController> uiController;
    Ref<AspectRatioFitter> aspectRatioFitter;
    Ref<RectTransform> wateringCan;
    // How far the can is shifted on a screen whose height is moveFactor times its width. On wider screens the shift is
    // smaller.
    Vector2 wateringCanShift;
    float moveFactor = 1;
    QuestComponentBinder componentBinder;

    Ref<HarvestSeasonMainQuestModel> questModel;
    bool resetWaterCan = false;
    // True while the guide is shown.
    bool isFtue = false;
    Norvex::BusHandlers orientationHandlers;
};

}
