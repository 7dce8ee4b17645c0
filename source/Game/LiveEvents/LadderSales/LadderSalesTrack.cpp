/*
 * Lays a sale's bundles out on a track and moves them up by one place when the topmost is taken.
 * The list of components runs from top to bottom, in step with tierLocalPositions, so the one in
 * slot i moves to position i - 1. HandleNewTier then takes the front component off, fills it with
 * a later bundle and puts it at the back. The first fill goes the same way, with an invisible
 * dummy in front. One routine moves the track at a time, and the purchase buttons are off until it
 * ends.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesTrack.h"

#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

void LadderSalesTrack::OnCreated() {
    // Must happen before the first move, since moves shift the containers and both Initialize and
    // MoveTier rely on the original places.
    std::ranges::transform(tierContainers, std::back_inserter(tierLocalPositions),
                           [](const Ref<Transform> &container) { return container->LocalPosition(); });
    // MoveTier scrolls a tile by shifting its UV area, which only looks endless if the texture
    // repeats.
    for (const Ref<RawImage> &tile : trackTiles)
        tile->Texture()->SetWrap(WrapMode::Repeat);
}

void LadderSalesTrack::Initialize(LadderSalesQuestModel *model) {
    ladderSalesQuestModel = model;
    if (const ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer<LadderSalesThemeData>(Delegate(this, &LadderSalesTrack::OnThemeDataLoaded));
    // Taken once and kept, so that bundles added later are priced for the same moment as the first
    // ones.
    accessedDateTime = ServersTime::Now().ToLocal();
    // Moves of an earlier run may have left the containers elsewhere.
    for (size_t i = 0; i < tierContainers.size(); ++i)
        tierContainers[i]->SetLocalPosition(tierLocalPositions[i]);

    // The dummy takes slot 0, so that the current bundle starts in slot 1 and slides to the top in
    // the first move.
    LadderSalesTierComponent *dummy = NewTier(*tierContainers[0]);
    dummy->HideCanvasGroup();
    const int32_t beginningIndex = model->CurrentIndex();
    size_t slot = 0;
    for (const auto &data : model->BuildLadderTierDataQueue(beginningIndex, ladderTrackSize + 1)) {
        if (++slot >= tierContainers.size())
            break;
        // With a CurrentIndex of 4, slots 1, 2 and 3 get the bundles 4, 5 and 6.
        InitializeTier(*NewTier(*tierContainers[slot]), data, beginningIndex + int32_t(slot) - 1);
    }
    Layout::MarkForRebuild(rectTransform.Get());
    if (trackIdleClip)
        trackAnimator->Play(trackIdleClip->Name());
    // DummyRoutine clears this after its move, so until then it marks the first move as
    // unfinished.
    waitingDummy = dummy;
    AdvanceDummyTierTrack(dummy, 0);
}

LadderSalesTierComponent *LadderSalesTrack::NewTier(Transform &container) {
    auto *tier = Instantiate(ladderSalesTierComponentObj, &container)->GetComponent<LadderSalesTierComponent>();
    // The moves take the place in this list for the slot, so components must be made from top to
    // bottom.
    instantiatedLadderSalesTiers.push_back(tier);
    return tier;
}

void LadderSalesTrack::InitializeTier(LadderSalesTierComponent &tier, const LadderSalesQuestModel::Tier &data,
                                      int32_t index) {
    tier.Initialize(ladderSalesQuestModel.Get(), data, index,
                    Delegate(this, &LadderSalesTrack::AdvancePurchasedTierTrack),
                    Delegate(this, &LadderSalesTrack::SetScrimActive), accessedDateTime);
}

void LadderSalesTrack::CleanupLadderSalesTiers() {
    // Comes first, because a running move would go on using the list and the components destroyed
    // below.
    StopMoveTrackRoutine();
    waitingDummy = nullptr;
    for (const Ref<LadderSalesTierComponent> &tier : instantiatedLadderSalesTiers)
        if (tier)
            Destroy(tier->Host());
    instantiatedLadderSalesTiers.clear();
    trackAnimator->Stop();
}

void LadderSalesTrack::SetScrimActive(bool isShown) { scrim->Host()->SetActive(isShown); }

// Uses SetEnabled and leaves SetInteractable to the bundles, so the end of a move doesn't revive
// the button of a bundle that has no store item.
void LadderSalesTrack::TogglePurchaseButtons(bool areActive) {
    for (const Ref<LadderSalesTierComponent> &tier : instantiatedLadderSalesTiers)
        tier->PurchaseButton()->SetEnabled(areActive);
}

void LadderSalesTrack::OnThemeDataLoaded(LadderSalesThemeData *theme) {
    if (!theme)
        return;
    for (const Ref<Image> &image : trackBaseImages)
        image->SetColor(theme->TrackBaseColor);
    for (const Ref<RawImage> &tile : trackTiles)
        tile->SetColor(theme->TrackTileColor);
    for (const Ref<Image> &arrow : arrowImages)
        arrow->SetColor(theme->TrackTileColor);
}

// --- Moves ---

void LadderSalesTrack::StartMoveTrackRoutine(LadderSalesTierComponent *tier, float delay, bool isDummy) {
    if (!Host()->IsActiveInHierarchy())
        return;
    // Two moves at once would both shift the containers and reorder the list.
    StopMoveTrackRoutine();
    moveTrackRoutine = StartRoutine(isDummy ? DummyRoutine(tier, delay, dummyDuration, dummyOffset)
                                            : MainRoutine(tier, delay, purchaseDuration, purchaseOffset));
}

void LadderSalesTrack::StopMoveTrackRoutine() {
    moveTrackRoutine.Stop();
    moveTrackRoutine = {};
}

Routine LadderSalesTrack::DummyRoutine(Ref<LadderSalesTierComponent> tier, float delay, float duration, float offset) {
    TogglePurchaseButtons(false);
    co_await WaitForSeconds(delay);
    co_await WaitForFixedStep();
    co_await MoveTrackRoutine(duration, offset);
    waitingDummy = nullptr;
    co_await HandleNewTier(tier);
    TogglePurchaseButtons(true);
}

Routine LadderSalesTrack::MainRoutine(Ref<LadderSalesTierComponent> tier, float delay, float duration, float offset) {
    TogglePurchaseButtons(false);
    co_await WaitForSeconds(delay);
    tier->PlayPurchaseClip();
    // The taken bundle finishes its clip before the others close up.
    while (tier->IsAnimating())
        co_await NextFrame();
    co_await MoveTrackRoutine(duration, offset);
    co_await HandleNewTier(tier);
    TogglePurchaseButtons(true);
    // HandleNewTier has removed the taken bundle, so the front one is now the sale's current
    // bundle.
    if (!instantiatedLadderSalesTiers.empty())
        instantiatedLadderSalesTiers.front()->PlayActivateClip();
}

// Staggers the starts: each bundle begins offset seconds after the one above it, held as a
// negative time that counts up to 0. With three bundles, a duration of 0.5 and an offset of 0.1,
// the times are 0, -0.1 and -0.2, and the whole move takes 0.7 seconds.
float LadderSalesTrack::CalculateDurationAndDelays(float duration, float offset, std::vector<float> &offsetTimes) {
    for (size_t i = 0; i < offsetTimes.size(); ++i)
        offsetTimes[i] = -float(i) * offset;
    return (float(offsetTimes.size()) - 1) * offset + duration;
}

// Needs at least one bundle, and the list must not change while it runs.
Routine LadderSalesTrack::MoveTrackRoutine(float duration, float offset) {
    const size_t count = instantiatedLadderSalesTiers.size();
    std::vector<float> times(count);
    const float total = CalculateDurationAndDelays(duration, offset, times);
    bool hasEntered = false;
    // Frames seldom end exactly at the duration. The two extra frames here and below let each
    // bundle reach part 1 and so its final place.
    for (float elapsed = 0; elapsed <= total + 2 * FrameTime::Delta(); elapsed += FrameTime::Delta()) {
        for (size_t i = 0; i < count; ++i) {
            if (times[i] >= 0 && times[i] <= duration + 2 * FrameTime::Delta()) {
                const float part = times[i] < duration ? times[i] / duration : 1;
                MoveTier(i, easeCurve.Evaluate(part), part);
            }
            times[i] += FrameTime::Delta();
        }
        // The last bundle starts last, and its clip is played once, when its own time begins.
        if (!hasEntered && times.back() >= 0) {
            hasEntered = true;
            instantiatedLadderSalesTiers.back()->PlayEnterClip();
        }
        co_await NextFrame();
    }
}

// Moves a bundle and its container up by one. The topmost bundle has been taken, so it doesn't move.
void LadderSalesTrack::MoveTier(size_t index, float ease, float part) {
    if (index == 0)
        return;
    const Vector3 &from = tierLocalPositions[index], &to = tierLocalPositions[index - 1];
    Transform &container = *instantiatedLadderSalesTiers[index]->GetTransform()->Parent();
    // The curve is multiplied by the elapsed part, which slows the start: at part 0.5 and ease 0.8
    // the container is 0.4 of the way. The clamp cuts off a curve that overshoots.
    container.SetLocalPosition(Math::Lerp(from, to, std::clamp(part * ease, 0.0f, 1.0f)));
    // Slot 1 scrolls tile 0, and so on. The last bundle scrolls none, and there may be fewer tiles
    // than bundles.
    if (index + 1 < instantiatedLadderSalesTiers.size() && index <= trackTiles.size()) {
        RawImage &tile = *trackTiles[index - 1];
        Rect area = tile.UvRect();
        // Whole turns look the same on a repeating texture, so 1.05 becomes 0.05 and the value
        // stays small.
        area.y = std::fmod(area.y + ease * trackTileSpeed, 1.0f);
        tile.SetUvRect(area);
    }
}

Routine LadderSalesTrack::HandleNewTier(Ref<LadderSalesTierComponent> tier) {
    // Expects tier to be the front one: the bundle just taken, or the dummy.
    instantiatedLadderSalesTiers.erase(instantiatedLadderSalesTiers.begin());
    // The container goes to the bottom with its component, as the other containers have each moved
    // up by one.
    tier->GetTransform()->Parent()->SetLocalPosition(tierLocalPositions.back());
    // The sale may have been removed during the move.
    const LadderSalesQuestModel *sale = ladderSalesQuestModel.Get();
    // The sale has already gone on. If bundle 4 was taken in three-tier mode, CurrentIndex is 5,
    // the bundles 5, 6 and 7 are still on the track, and the new one gets index 8.
    const int32_t newIndex = sale ? sale->CurrentIndex() + (sale->DisplayThreeTiersMode() ? 3 : 6) : 0;
    const LadderSalesQuestModel::Tier data = sale ? sale->GetLadderTierDataForIndex(newIndex) : nullptr;
    if (!data) {
        Services::GetLogger<LadderSalesTrack>().Error("LadderSalesTrack HandleNewTier newLadderTierData is null!");
        Destroy(tier->Host());
        co_return;
    }
    // Gets one frame to take effect, because InitializeTier starts the idle clip.
    tier->PlayInitClip();
    co_await NextFrame();
    InitializeTier(*tier, data, newIndex);
    // Must be back in the list before the calling routine turns the buttons on, or this one would
    // stay off.
    instantiatedLadderSalesTiers.push_back(tier);
    tier->PlayStageClip();
}

void LadderSalesTrack::Describe(TypeDescription<LadderSalesTrack> type) {
    using Self = LadderSalesTrack;
    type.Base<Component>()
        .Fields<&Self::rectTransform, &Self::tierContainers, &Self::ladderSalesTierComponentObj, &Self::scrim,
                &Self::ladderTrackSize, &Self::purchaseDuration, &Self::purchaseOffset, &Self::dummyDuration,
                &Self::dummyOffset, &Self::easeCurve, &Self::trackTileSpeed, &Self::trackTiles, &Self::trackAnimator,
                &Self::trackIdleClip, &Self::trackBaseImages, &Self::arrowImages>();
}
DESCRIBED_TYPE(LadderSalesTrack, "Tarrowby.LadderSalesTrack")

}
