#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class SoundDefinition;
}

namespace Tarrowby {

class DailySpecialGemModel;
class GenericRewardTooltip;

using DailySpecialInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS_INFO>;
using DailySpecialMainPopupConfig = PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS_MAIN>;

// Lists the daily tasks under their countdown.
class DailySpecialGemMainPopup final : public BaseEventPopup<DailySpecialMainPopupConfig>, public IPopUpDataSource {
public:
    // The original positions and widths of the countdown's parts.
    struct UIStretchBackup {
        Vector2 backingPosition, textPosition, clockPosition;
        float backingWidth = 0, textWidth = 0;
    };

    // Opens the explanation over this popup.
    void ShowInfoScreen();
    void ScrollToIndex(int32_t index);
    void UpdateTimeRemaining();
    void RefreshTasksPanel();

    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view) const override { return "DailySpecial MainPopup"; }

    static void Describe(TypeDescription<DailySpecialGemMainPopup> type);

protected:
    void Initialize() override;

private:
    DailySpecialGemModel *DailySpecials() const;
    void WidenTimer();
    void RestoreTimer();

    Ref<ListView> tasks;
    // Shows the rewards of a row.
    Ref<GenericRewardTooltip> rewardTooltip;
    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> timeLeft;
    Ref<Image> timerBackground;
    Ref<Image> clockImage;
    Ref<RectTransform> timerBarBacking;
    Color defaultTimerColor;
    // The widths of the countdown while it counts down to the next tasks, which takes a longer text.
    float wideBackingWidth = 200;
    float wideTextWidth = 150;
    Ref<Norvex::SoundDefinition> completionSound;

    Ref<Norvex::IStandardizedEventLayer> layer;
    Routine scrolling;
    // Set while the countdown is widened.
    std::optional<UIStretchBackup> stretchBackup;
};

// Explains the daily tasks in three steps.
class DailySpecialGemInfoPopup final : public BaseEventPopup<DailySpecialInfoPopupConfig>, public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return "DailySpecialGem InfoPopup"; }

    static void Describe(TypeDescription<DailySpecialGemInfoPopup> type);

protected:
    void Initialize() override;

private:
    // Each of these may be null.
    Ref<Label> title;
    Ref<Label> step1;
    Ref<Label> step2;
    Ref<Label> step3;
    Ref<Label> tapToContinue;
};

}
