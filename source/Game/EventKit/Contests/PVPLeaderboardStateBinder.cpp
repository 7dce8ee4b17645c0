/*
 * Lays out the ranking's rows, animates them from the old standing to the new one, and keeps the
 * player's own row in view. The vector rows is a pool that only grows, while slots holds the rows
 * in use, ordered by the place they show. Moving a row looks it up in slots by its current
 * position, so the two must agree after each step. Setup fills both and locks scrolling,
 * ProcessAnimations lets the scores finish before the own row moves, and cancelling jumps to the
 * same end state and unlocks scrolling.
 */
#include "Game/EventKit/Contests/PVPLeaderboardStateBinder.h"

#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

using Leaderboard = PVPLeaderboardStateBinder;

// --- Rows ---

PVPLeaderboardItem &Leaderboard::TakeRow(size_t index) {
    // The index may be at most rows.size(), which Setup ensures by asking for 0, 1, 2 and so on. A
    // reused row may have been hidden by an earlier, shorter list, so it is switched on again.
    if (index == rows.size())
        rows.emplace_back(Instantiate(itemTemplate, scrollRect->Content()));
    rows[index]->Host()->SetActive(true);
    return *rows[index];
}

void Leaderboard::Setup(Norvex::IEventModel *const &model) {
    PVPPopupComponent::Setup(model);
    // Stopped before slots is cleared, because a running MoveOwnRow indexes into it.
    moving.Stop();
    slots.clear();
    localPlayerItem = nullptr;
    auto *competition = ModelAs<BasicPVPModel>();
    if (!competition)
        return;
    auto *observer = dynamic_cast<IPVPLeaderboardItemAnimObserver *>(itemAnimObserver.Get());
    for (const IBasicPVPModel::ItemData &data : competition->GetLeaderboardList()) {
        PVPLeaderboardItem &row = TakeRow(slots.size());
        const bool isLocal = data.curData.isLocalPlayer;
        row.Initialize(data, goalSprite.Get(), disableItemGoalAnim, isLocal ? observer : nullptr);
        // Until the row is appended, slots.size() is its own index, so it must be placed first.
        Place(row, float(slots.size()));
        slots.emplace_back(&row);
        if (isLocal)
            localPlayerItem = &row;
    }
    // Needs the filled slots, since the picture is handed to the rows found there.
    ShowGoal(*competition);
    RefreshTimerView();
    // Hides pooled rows that this list doesn't need: with 10 rows and 7 entries, those at 7, 8 and
    // 9.
    for (size_t i = slots.size(); i < rows.size(); ++i)
        rows[i]->Host()->SetActive(false);
    // OffsetOf is negative and counts a gap after the last row, which is taken off here, and the
    // bottom gets the same padding as the top. Ten rows with the default sizes give 16 + 10 * 148
    // + 9 * 12 + 16 = 1620.
    scrollRect->Content()->SetSize(RectTransform::Axis::Vertical, topPadding - spacing - OffsetOf(float(slots.size())));
    scrollRect->SetScrollsVertically(false);
    // Comes after the resize, because the scroll position is clamped to the content's height.
    Focus();
}

void Leaderboard::ShowGoal(const BasicPVPModel &model) {
    const auto *collection = dynamic_cast<const BaseCollectionPVPModel *>(&model);
    const auto show = [this](Sprite *sprite) {
        if (icon && sprite)
            icon->SetSprite(sprite);
        for (const Ref<PVPLeaderboardItem> &row : slots)
            row->AssignGoalSprite(sprite);
    };
    // A fixed goalSprite wins over the collected piece. Without either, show gets null, which
    // leaves the icon as it is.
    if (goalSprite || !collection)
        return show(goalSprite.Get());
    BlockSpriteUtility::GetSpriteByBlock(Norvex::ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition(),
                                         collection->ObjectType(), collection->Variant(), {this, show});
}

void Leaderboard::RefreshTimerView() {
    if (const auto *competition = ModelAs<BasicPVPModel>(); competition && timerText)
        timerText->SetText(TimeFormat::MillisecondsToHumanReadable(competition->TimeLeft(), TimePrecision::Days));
}

void Leaderboard::OnShowComplete() {
    PVPPopupComponent::OnShowComplete();
    // Setup has already filled in the time once, so the text is right before the first tick.
    Norvex::SecondTicker::Follow({this, &Leaderboard::RefreshTimerView});
}

void Leaderboard::OnHideComplete() {
    Norvex::SecondTicker::Leave({this, &Leaderboard::RefreshTimerView});
    moving.Stop();
    PVPPopupComponent::OnHideComplete();
}

void Leaderboard::Place(const PVPLeaderboardItem &row, float position) const {
    RectTransform *rect = row.GetRectTransform();
    rect->SetAnchoredPosition({rect->AnchoredPosition().x, OffsetOf(position)});
}

float Leaderboard::FocusOffset(float position) const {
    const float viewport = scrollRect->Viewport()->Height();
    const float room = std::max(0.f, scrollRect->Content()->Height() - viewport);
    // With ten rows (height 1620) and a viewport of 800, room is 820. Place 5 gives 816 + 74 - 400
    // = 490, place 0 gives -310 and is raised to 0, and place 9 gives 1130 and is cut to 820. A
    // list shorter than the viewport stays at 0.
    return std::clamp(-OffsetOf(position) + rowHeight / 2 - viewport / 2, 0.f, room);
}

void Leaderboard::Focus() const {
    RectTransform *content = scrollRect->Content();
    const float offset = localPlayerItem ? FocusOffset(float(localPlayerItem->CurrentPosition())) : 0;
    content->SetAnchoredPosition({content->AnchoredPosition().x, offset});
}

// --- Movement ---

Routine Leaderboard::ProcessAnimations(Action onAnimComplete) {
    const bool animate = Host()->IsActiveInHierarchy();
    // Shared with the callbacks, so that the counter outlives this routine if a row reports back
    // after it has ended. An empty list starts at 0 and doesn't wait.
    const auto counting = std::make_shared<size_t>(slots.size());
    for (const Ref<PVPLeaderboardItem> &row : slots)
        row->ProcessProgressAnimation(animate, [counting] { --*counting; });
    while (*counting > 0)
        co_await NextFrame();
    if (animate) {
        // Kept as a routine of its own so that Setup, CancelAnimations and OnHideComplete can stop
        // the movement.
        moving = StartRoutine(MoveOwnRow());
        while (!moving.IsOver())
            co_await NextFrame();
    } else {
        SnapToCurrentData();
    }
    onAnimComplete();
}

Routine Leaderboard::MoveOwnRow() {
    if (!localPlayerItem)
        co_return;
    PVPLeaderboardItem &own = *localPlayerItem;
    const int32_t last = int32_t(slots.size()) - 1;
    // Places count from 0. A final place beyond the list ends at the last row: with 10 rows, 14
    // becomes 9.
    const int32_t target = std::min(own.TargetPosition(), last);
    const int32_t swaps = std::abs(own.CurrentPosition() - target);
    if (swaps == 0)
        co_return;
    // Draws the own row above the neighbours that it passes.
    own.GetTransform()->SetAsLastSibling();
    std::vector<float> durations;
    // With the defaults and 6 swaps, the step is 0.28 / 4 = 0.07, and the swaps take 0.12, 0.12,
    // 0.12, 0.19, 0.26 and 0.33 seconds. With 2 swaps the step is 0.14, giving 0.26 and 0.4. The
    // inner max keeps the divisor above 0 if lastFastSwap is 0.
    const float step = (maxAnimDuration - minAnimDuration) / float(std::max(1, std::min(swaps, lastFastSwap)));
    float seconds = minAnimDuration;
    for (int32_t left = swaps; left > 0; --left) {
        if (left < lastFastSwap)
            seconds += step;
        durations.push_back(seconds);
    }
    RectTransform *content = scrollRect->Content();
    const float way = FocusOffset(float(target)) - content->AnchoredPosition().y;
    // One scroll spans all swaps, 1.14 seconds in the example of 6, so list and row arrive
    // together.
    scrollTweener->Activate(*content, content->LocalPosition() + Vector3{0, way, 0})->duration =
        std::accumulate(durations.begin(), durations.end(), 0.f);
    // The position is read anew each time, because Swap changes it.
    for (const float duration : durations)
        co_await Swap(own.CurrentPosition(), own.CurrentPosition() + (target < own.CurrentPosition() ? -1 : 1),
                      duration);
    Focus();
    own.PlayRankUpParticles();
}

// Exchanges the places and the ranks of two rows.
Routine Leaderboard::Swap(int32_t position, int32_t neighbour, float seconds) {
    PVPLeaderboardItem &own = *slots[size_t(position)];
    PVPLeaderboardItem &other = *slots[size_t(neighbour)];
    // Saved before the tweens start, as the own row then leaves this spot.
    const Vector3 origin = own.GetTransform()->LocalPosition();
    itemTweener->Activate(own, other.GetTransform()->LocalPosition())->duration = seconds;
    itemTweener->Activate(other, origin)->duration = seconds;
    while (itemTweener->IsFlying())
        co_await NextFrame();
    Place(own, float(neighbour));
    Place(other, float(position));
    // Saved because SetStanding overwrites it. A row at position 5 with rank 6 that passes
    // position 4 with rank 5 takes over both values, and its neighbour gets 5 and 6.
    const int32_t ownRank = own.CurrentRank();
    own.SetStanding(neighbour, other.CurrentRank());
    other.SetStanding(position, ownRank);
    // Restores the match between index and shown place that the next swap relies on.
    std::swap(slots[size_t(position)], slots[size_t(neighbour)]);
}

void Leaderboard::SnapToCurrentData() {
    std::ranges::sort(slots, {}, [](const Ref<PVPLeaderboardItem> &row) { return row->TargetPosition(); });
    for (const Ref<PVPLeaderboardItem> &row : slots) {
        // Must precede Place, which reads the position set here.
        row->ForceToCurrentData();
        Place(*row, float(row->CurrentPosition()));
    }
    Focus();
}

void Leaderboard::CancelAnimations() {
    // First the routine, so that no further swap starts, then the tweens, so that they can't move
    // rows again after SnapToCurrentData has placed them.
    moving.Stop();
    for (const Ref<Norvex::PlaneTweener> &tweener : {itemTweener, scrollTweener})
        tweener->KillAll();
    for (const Ref<PVPLeaderboardItem> &row : slots)
        row->CancelAnimations();
    SnapToCurrentData();
    AnimationsComplete();
}

void Leaderboard::Renew() {
    const auto ownPlace = [this] { return localPlayerItem ? localPlayerItem->CurrentPosition() : -1; };
    const int32_t place = ownPlace();
    RectTransform *const content = scrollRect->Content();
    // Remembered because both calls below scroll to the own row. If its place is unchanged, or
    // there is no own row before or after, the player's scroll position comes back.
    const Vector2 offset = content->AnchoredPosition();
    Setup(EventModel());
    CancelAnimations();
    if (ownPlace() == place)
        content->SetAnchoredPosition(offset);
}

void Leaderboard::Describe(TypeDescription<PVPLeaderboardStateBinder> type) {
    type.Base<PVPPopupComponent>()
        .Fields<&Leaderboard::icon, &Leaderboard::timerText, &Leaderboard::itemTemplate, &Leaderboard::scrollRect,
                &Leaderboard::rowHeight, &Leaderboard::spacing, &Leaderboard::topPadding, &Leaderboard::minAnimDuration,
                &Leaderboard::maxAnimDuration, &Leaderboard::lastFastSwap, &Leaderboard::itemTweener,
                &Leaderboard::scrollTweener, &Leaderboard::goalSprite, &Leaderboard::disableItemGoalAnim,
                &Leaderboard::itemAnimObserver>();
}
DESCRIBED_TYPE(PVPLeaderboardStateBinder, "Tarrowby.PVPLeaderboardStateBinder")

}
