/*
 * Shows the daily tasks under a countdown that runs while the popup is open, and explains them in
 * a second popup. Setting up the main popup fills its texts and rows and subscribes the countdown
 * to the second ticker; hiding it ends the subscription and the scrolling and cleans up the rows.
 * The model is looked up anew for each use, while the layer is fetched once during the set-up. The
 * countdown switches between a normal and a widened layout, and stretchBackup tells which of them
 * is in place.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemPopups.h"

#include "Game/EventKit/StandardizedRecord.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTaskItemScrollObject.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The tasks ---

DailySpecialGemModel *DailySpecialGemMainPopup::DailySpecials() const {
    // The cast gives null for a missing model as well as for one of another kind, so the callers
    // have to check the result.
    return dynamic_cast<DailySpecialGemModel *>(Model());
}

void DailySpecialGemMainPopup::Initialize() {
    DailySpecialGemModel *const model = DailySpecials();
    if (!model)
        throw CastError("The popup of the daily tasks needs their event");
    // Has to come before UpdateTimeRemaining, which asks the layer whether time is low. Without a
    // layer the timer keeps its default colour.
    layer = IStandardizedEventLayer::GetLayerFromModel(model);
    title->SetText(Services::Translation()->Translate("daily_quests_title"));
    description->SetText(Services::Translation()->Translate(
        model->AllTaskCompleted() ? "dailyspecials_description_complete" : "dailyspecials_description"));
    UpdateTimeRemaining();
    RefreshTasksPanel();
    SecondTicker::Follow({this, &DailySpecialGemMainPopup::UpdateTimeRemaining});
    // Completed tasks count here even if their rewards are claimed, so the sound plays at each
    // set-up as long as one task is complete.
    if (std::ranges::any_of(model->Tasks, &DailySpecialTask::IsComplete))
        Services::Sound()->PlaySound(completionSound.Get(), 0.5f);
    model->SetLastDailySpecialsMainPopupTimeStamp();
}

void DailySpecialGemMainPopup::OnHideComplete() {
    // Names the same object and method as the Follow in Initialize; otherwise the ticker would go
    // on calling a hidden popup.
    SecondTicker::Leave({this, &DailySpecialGemMainPopup::UpdateTimeRemaining});
    BasePopup::OnHideComplete();
    // The routine was given a pointer to the list's container, so it is stopped before that
    // container is cleaned up.
    std::exchange(scrolling, {}).Stop();
    tasks->Container().Cleanup(false, true);
}

void DailySpecialGemMainPopup::RefreshTasksPanel() {
    DailySpecialGemModel *const model = DailySpecials();
    if (!model)
        return;
    // The rows are rebuilt in the order of the model's tasks, so a row has the same index as its
    // task in that vector.
    std::vector<ListItem> rows;
    for (const DailySpecialTaskPtr &task : model->Tasks)
        rows.push_back(std::make_shared<DailySpecialTaskItemScrollObjectData>(task, model, rewardTooltip.Get()));
    tasks->Update(std::move(rows));
    ScrollToIndex(0);
}

void DailySpecialGemMainPopup::ScrollToIndex(int32_t index) {
    // An earlier routine has to end before the position is reset, or both would move the same
    // list.
    std::exchange(scrolling, {}).Stop();
    ScrollViewControllerV2 &list = tasks->Controller();
    list.ResetScrollPos();
    // Runs outside the popup, which is still inactive while it is set up again.
    scrolling = Services::Async()->StartRoutine(list.ScrollToIndex(&tasks->Container(), index, true, true, 1));
}

void DailySpecialGemMainPopup::ShowInfoScreen() {
    // The config takes the event's ID from the model, so without a model nothing is opened.
    if (!Model())
        return;
    const auto config = std::make_shared<DailySpecialInfoPopupConfig>();
    config->ID = Model()->Id();
    Services::Popup()->DisplayImmediate(config);
}

// --- The countdown ---

void DailySpecialGemMainPopup::UpdateTimeRemaining() {
    const DailySpecialGemModel *const model = DailySpecials();
    if (!model)
        return;
    const std::string time = TimeFormat::MillisecondsToStdHumanReadableWithEnded(model->TimeLeft());
    // True when only the next tasks are left to wait for. If three tasks are complete but one is
    // still to be claimed, this is false and the plain time is shown. An event without tasks
    // counts as waiting too, and so does a time of exactly 0.
    const bool waitsForNextDay =
        model->AllTaskCompleted() && model->GetClaimableTaskCount() == 0 && model->TimeLeft() >= 0;
    // While the player waits for the next tasks, little time left is no reason for a warning, so
    // the low-time colour is left out.
    timerBackground->SetColor(!waitsForNextDay && layer && layer->IsOnLowTime() ? StandardizedTimer::lowTimeTimerColor
                                                                                : defaultTimerColor);
    // One of the two runs at every tick, but they act only when the layout changes: WidenTimer
    // returns if a backup exists, RestoreTimer if there is none.
    waitsForNextDay ? WidenTimer() : RestoreTimer();
    timeLeft->SetText(waitsForNextDay ? Services::Translation()->Translate("lapsedv2_eventscreen_gifttimer", time)
                                      : time);
}

// Changes the rectangle's width around its middle. Returns how far the rectangle had to move for that.
static float Widen(RectTransform &rect, float width) {
    // Resizing keeps the pivot in place, not the middle. From 100 to 200 with the pivot at 0, the
    // middle would move right by 100 * 0.5 = 50, so the rectangle is moved left by 50. With the
    // pivot at 0.5 the shift is 0.
    const float shift = (width - rect.SizeDelta().x) * (0.5f - rect.Pivot().x);
    rect.SetSizeDelta({width, rect.SizeDelta().y});
    rect.SetAnchoredPosition(rect.AnchoredPosition() - Vector2(shift, 0));
    return shift;
}

void DailySpecialGemMainPopup::WidenTimer() {
    // A second run would store the widened values as the originals, and RestoreTimer could no
    // longer bring back the normal layout.
    if (stretchBackup)
        return;
    RectTransform &text = *timeLeft->GetRectTransform();
    RectTransform &clock = *clockImage->GetRectTransform();
    stretchBackup = {timerBarBacking->AnchoredPosition(), text.AnchoredPosition(), clock.AnchoredPosition(),
                     timerBarBacking->SizeDelta().x, text.SizeDelta().x};
    const float shift = Widen(*timerBarBacking, wideBackingWidth);
    Widen(text, wideTextWidth);
    // The clock keeps its size and moves as far as the backing did, so its distance from the
    // backing's pivot stays the same.
    clock.SetAnchoredPosition(clock.AnchoredPosition() - Vector2(shift, 0));
}

void DailySpecialGemMainPopup::RestoreTimer() {
    // Taking the backup also clears it, which allows the next WidenTimer to work again.
    const std::optional<UIStretchBackup> before = std::exchange(stretchBackup, {});
    if (!before)
        return;
    // Puts back the stored values instead of calculating the shift backwards, so repeated changes
    // of the layout can't add up rounding errors.
    const auto restore = [](RectTransform &rect, const Vector2 &position, float width) {
        rect.SetSizeDelta({width, rect.SizeDelta().y});
        rect.SetAnchoredPosition(position);
    };
    restore(*timerBarBacking, before->backingPosition, before->backingWidth);
    restore(*timeLeft->GetRectTransform(), before->textPosition, before->textWidth);
    clockImage->GetRectTransform()->SetAnchoredPosition(before->clockPosition);
}

// --- Info popup ---

void DailySpecialGemInfoPopup::Initialize() {
    // The pairs refer to the label members themselves, and labels that aren't set are skipped
    // below.
    const std::pair<Ref<Label> &, std::string_view> texts[] = {{title, "daily_quests_title"},
                                                               {step1, "dailyspecials_info_1"},
                                                               {step2, "dailyspecials_info_2"},
                                                               {step3, "dailyspecials_info_3"},
                                                               {tapToContinue, "all_tap_to_continue"}};
    for (const auto &[label, key] : texts)
        if (label)
            label->SetText(Services::Translation()->Translate(key));
}

void DailySpecialGemMainPopup::Describe(TypeDescription<DailySpecialGemMainPopup> type) {
    using Self = DailySpecialGemMainPopup;
    // The members layer, scrolling and stretchBackup aren't listed, because the code above sets
    // them while the popup runs.
    type.Base<BasePopup>()
        .Fields<&Self::tasks, &Self::rewardTooltip, &Self::title, &Self::description, &Self::timeLeft,
                &Self::timerBackground, &Self::clockImage, &Self::timerBarBacking, &Self::defaultTimerColor,
                &Self::wideBackingWidth, &Self::wideTextWidth, &Self::completionSound>()
        .Methods<&Self::ShowInfoScreen>();
}
void DailySpecialGemInfoPopup::Describe(TypeDescription<DailySpecialGemInfoPopup> type) {
    using Self = DailySpecialGemInfoPopup;
    type.Base<BasePopup>().Fields<&Self::title, &Self::step1, &Self::step2, &Self::step3, &Self::tapToContinue>();
}
DESCRIBED_TYPE(DailySpecialGemMainPopup, "Tarrowby.DailySpecialGemMainPopup")
DESCRIBED_TYPE(DailySpecialGemInfoPopup, "Tarrowby.DailySpecialGemInfoPopup")
DESCRIBED_EVENT_POPUP(DailySpecialInfoPopupConfig)
DESCRIBED_EVENT_POPUP(DailySpecialMainPopupConfig)

}
