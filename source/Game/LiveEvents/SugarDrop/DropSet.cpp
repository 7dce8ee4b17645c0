/*
 * Records falls of the disk on a board and picks one that ends in a wanted slot. Bake() collects
 * falls by random pushes, one drop position after the other, and TestDrops() plays them again.
 * Both are driven by the board's onGameOver, where each result starts the next drop until none is
 * left. GetDrop() and Bake() share currentOriginId, from which the slots within reach are
 * measured.
 */
#include "Game/LiveEvents/SugarDrop/DropSet.h"

#include "Game/LiveEvents/SugarDrop/BoardSimulator.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Physics/PhysicsWorld.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using Pegfall::BoardSimulator;

std::string DropSet::Drop::ToString() const { return Format("Drop: {0} Prize: {1}", originId, prizeId); }

// --- Choosing a drop ---

std::optional<DropSet::Drop> DropSet::GetDrop(int32_t dropPosition, int32_t prizeSlot) {
    // Has to be set first, because PrizeIsInRange() measures from it.
    currentOriginId = dropPosition;
    // With 9 slots, slot 3 is mirrored by 9 - 1 - 3 = 5, and the middle slot 4 by itself.
    const int32_t mirrored = simulatorTemplate->PrizeCount() - 1 - prizeSlot;
    // If slots 0 to 6 of 9 are within reach, 3 and 5 are both possible and chance decides. For
    // slot 1 the mirrored slot 7 is too far away, so 1 is taken.
    const bool isChoice = PrizeIsInRange(prizeSlot) && PrizeIsInRange(mirrored);
    const int32_t chosen = isChoice ? (SharedRandom().NextFloat() > 0.5f ? prizeSlot : mirrored)
                                    : (PrizeIsInRange(prizeSlot) ? prizeSlot : mirrored);
    std::vector<Drop> fitting;
    std::ranges::copy_if(drops, std::back_inserter(fitting),
                         [&](const Drop &drop) { return drop.originId == dropPosition && drop.prizeId == chosen; });
    return fitting.empty() ? std::nullopt : std::optional(DataExtension::Random(fitting));
}

int32_t DropSet::GetDropCount(int32_t dropPosition, int32_t prizeSlot) const {
    return int32_t(std::ranges::count_if(
        drops, [&](const Drop &drop) { return drop.originId == dropPosition && drop.prizeId == prizeSlot; }));
}

// 7 drop positions give 7 / 2 + 1 = 4 slots to each side. From position 2 on a board with 9 slots,
// that reaches from 2 - 4, raised to 0, up to 6.
int32_t DropSet::PrizeSpan() const { return simulatorTemplate->DropCount() / 2 + 1; }
int32_t DropSet::MinPrizeId() const { return std::max(currentOriginId - PrizeSpan(), 0); }
int32_t DropSet::MaxPrizeId() const {
    return std::min(currentOriginId + PrizeSpan(), simulatorTemplate->PrizeCount() - 1);
}

// --- Precomputing drops ---

BoardSimulator *DropSet::Simulator() {
    if (!simulator)
        simulator = Instantiate(simulatorTemplate);
    return simulator.Get();
}

void DropSet::Bake(Action whenBaked) {
    drops.clear();
    currentOriginId = 0;
    // Kept with the falls, which hold only for the gravity they were recorded under.
    gravity = PhysicsWorld::Gravity();
    onBaked = std::move(whenBaked);
    Simulator()->onGameOver.Add(Delegate(this, &DropSet::OnBakeGameOver));
    Release();
}

void DropSet::Release() {
    // Set again for each drop, since OnBakeGameOver() returns to normal speed after each finished
    // position.
    FrameTime::SetScale(timeScale);
    // Has to come before DropDisk(), which ignores a board that is not hovering.
    Simulator()->Play();
    Simulator()->DropDisk(currentOriginId);
}

void DropSet::OnBakeGameOver(int32_t slot) {
    const BoardSimulator &board = *Simulator();
    // A stuck disk reports -1, which is never in range, so it is not recorded. Neither are falls
    // into slots that already have enough.
    if (PrizeIsInRange(slot) && GetDropCount(currentOriginId, slot) < requiredDropsPerPrize)
        drops.push_back({currentOriginId, slot, board.LastDropVelocity().x, board.FallTime()});
    // While a slot still lacks falls, the position stays the same and gets another random push.
    if (!LacksDrops()) {
        FrameTime::SetScale(1);
        ++currentOriginId;
    }
    if (currentOriginId < board.DropCount())
        return Release();
    std::ranges::stable_sort(drops, std::less<>());
    Simulator()->onGameOver.Remove(Delegate(this, &DropSet::OnBakeGameOver));
    // Emptied before the call, so that the callback can start another Bake() without losing its
    // new callback.
    std::exchange(onBaked, {})();
}

bool DropSet::LacksDrops() const {
    for (int32_t slot = MinPrizeId(); slot <= MaxPrizeId(); ++slot) {
        if (GetDropCount(currentOriginId, slot) < requiredDropsPerPrize)
            return true;
    }
    return false;
}

// --- Testing ---

void DropSet::TestDrops() {
    nextTested = 0;
    if (drops.empty())
        return;
    Simulator()->onGameOver.Add(Delegate(this, &DropSet::OnTestGameOver));
    PlayNextDrop();
}

void DropSet::PlayNextDrop() {
    // The index moves on before the fall ends, so OnTestGameOver() compares the number of drops
    // already started.
    const Drop &drop = drops[nextTested++];
    FrameTime::SetScale(timeScale);
    Simulator()->Play();
    Simulator()->DropDisk(drop.originId, drop.initialXVelocity);
    Services::GetLogger<DropSet>().Info(drop.ToString());
}

void DropSet::OnTestGameOver(int32_t) {
    if (nextTested < drops.size())
        return PlayNextDrop();
    FrameTime::SetScale(1);
    Simulator()->onGameOver.Remove(Delegate(this, &DropSet::OnTestGameOver));
}

void DropSet::Drop::Describe(TypeDescription<Drop> type) {
    type.Fields<&Drop::originId, &Drop::prizeId, &Drop::initialXVelocity, &Drop::duration>();
}
void DropSet::Describe(TypeDescription<DropSet> type) {
    using Self = DropSet;
    type.Base<DataAsset>()
        .Fields<&Self::simulatorTemplate, &Self::timeScale, &Self::requiredDropsPerPrize, &Self::drops,
                &Self::gravity>();
}
DESCRIBED_TYPE(DropSet, "Tarrowby.DropSet")

}
