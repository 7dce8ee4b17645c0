#pragma once

#include "Game/EventKit/Contests/PVPLeaderboardItem.h"

#include "Engine/UI/Motion/Tweener.h"
#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

class BasicPVPModel;

// The ranking of a competition, as a part of its popup. It opens with how the player stood before. All scores count up,
// and then his row climbs or falls to its new place, one neighbour after the other, while the list follows it. Rows are
// kept for the next time.
class PVPLeaderboardStateBinder final : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    void Setup(Norvex::IEventModel *const &model) override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    Routine ProcessAnimations(Action onAnimComplete) override;
    void AnimationsComplete() override { scrollRect->SetScrollsVertically(true); }
    void CancelAnimations() override;
    // As the list stands now. It scrolls only where the player's own row has another place.
    void Renew();
    // After the parts that fly to it.
    int32_t animPriority() const override { return 0; }

    // From the first to the last place as they stand now.
    const std::vector<Ref<PVPLeaderboardItem>> &Rows() const { return slots; }

    static void Describe(TypeDescription<PVPLeaderboardStateBinder> type);

protected:
    // When its popup is laid out for the first time, and when the screen is turned.
    void OnRectSizeChanged() override { Focus(); }

private:
    void ShowGoal(const BasicPVPModel &model);
    void RefreshTimerView();
    PVPLeaderboardItem &TakeRow(size_t index);
    // How far below the top a place is.
    float OffsetOf(float position) const { return -topPadding - position * (rowHeight + spacing); }
    void Place(const PVPLeaderboardItem &row, float position) const;
    // Where the list is scrolled to so that this place is in the middle, as far as it reaches.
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
    // The last places take longer and longer, up to the longest time.
    float minAnimDuration = 0.12f;
    float maxAnimDuration = 0.4f;
    int32_t lastFastSwap = 4;
    // How two rows change places, and how the list follows them. Only the durations are not theirs.
    Ref<Norvex::PlaneTweener> itemTweener;
    Ref<Norvex::PlaneTweener> scrollTweener;
    // In place of the collected piece.
    Ref<Sprite> goalSprite;
    bool disableItemGoalAnim = false;
    Ref<PVPPopupComponent> itemAnimObserver;

    std::vector<Ref<PVPLeaderboardItem>> rows;
    std::vector<Ref<PVPLeaderboardItem>> slots;
    Ref<PVPLeaderboardItem> localPlayerItem;
    Routine moving;
};

}
