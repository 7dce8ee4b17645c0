#pragma once

#include "Game/EventKit/Contests/PVPLeaderboardItem.h"

#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

class BasicPVPModel;

// The ranking in a competition's popup. It opens with the player's old standing. All scores count up, then his row
// moves to its new place, past one neighbour after the other, while the list scrolls along. Rows are reused when the
// popup opens again.
class PVPLeaderboardStateBinder final : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    Routine ProcessAnimations(Action onAnimComplete) override;
    void AnimationsComplete() override { scrollRect->SetScrollsVertically(true); }
    void CancelAnimations() override;
    // Shows the current ranking without animations. Scrolls only if the player's own row has another place.
    void Renew();
    // The ranking moves after the animations with a higher priority, such as that of trophies flying to it.
    int32_t animPriority() const override { return 0; }

    // The rows in their current order, from the first place to the last.
    const std::vector<Ref<PVPLeaderboardItem>> &Rows() const { return slots; }

    static void Describe(TypeDescription<PVPLeaderboardStateBinder> type);

protected:
    // Called when the popup is laid out for the first time, and when the screen is turned.
    void OnRectSizeChanged() override { Focus(); }

private:
    void ShowGoal(const BasicPVPModel &model);
    void RefreshTimerView();
    PVPLeaderboardItem &TakeRow(size_t index);
    // The vertical position of the row at this place.
    float OffsetOf(float position) const { return -topPadding - position * (rowHeight + spacing); }
    void Place(const PVPLeaderboardItem &row, float position) const;
    // The list's scroll position that brings this place to the middle, or as near to it as the list's ends allow.
    float FocusOffset(float position) const;
    void Focus() const;
    void SnapToCurrentData();
    Routine MoveOwnRow();
    Routine Swap(int32_t position, int32_t neighbour, float seconds);

    Ref<Image> icon;
    Ref<Label> timerText;
    Ref<PVPLeaderboardItem> itemTemplate;
    Ref<ScrollView> scrollRect;
    float rowHeight = 148;
    float spacing = 12;
    float topPadding = 16;
    // In seconds, for moving by one place. Over the last places, the time grows from the shorter to the longer one.
    float minAnimDuration = 0.12f;
    float maxAnimDuration = 0.4f;
    int32_t lastFastSwap = 4;
    // These tweeners move two rows to each other's places, and scroll the list along. Their own durations aren't used.
    Ref<Norvex::PlaneTweener> itemTweener;
    Ref<Norvex::PlaneTweener> scrollTweener;
    // If set, shown instead of the piece that is collected.
    Ref<Sprite> goalSprite;
    bool disableItemGoalAnim = false;
    Ref<PVPPopupComponent> itemAnimObserver;

    std::vector<Ref<PVPLeaderboardItem>> rows;
    std::vector<Ref<PVPLeaderboardItem>> slots;
    Ref<PVPLeaderboardItem> localPlayerItem;
    Routine moving;
};

}
