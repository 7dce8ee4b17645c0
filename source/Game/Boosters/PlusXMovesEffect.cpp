/*
 * Shows added moves as numbers that fly one after another to the counter of moves, and dispatches
 * the event that adds them. Play works out the total and the number for each object, then starts
 * the objects with a pause before each. The first object carries the whole total, the last one the
 * completion callback. Each destroys its host when done, and Play waits for that before it
 * destroys its own. For bought moves, the figures come from the last reward granted and not from
 * the booster table.
 */
#include "Game/Boosters/PlusXMovesEffect.h"

#include "Game/Events/MoveEvents.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/Boosters.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

namespace {

struct Entry {
    std::string_view booster;
    int32_t effectType;
};
using EffectId = WendalCanvasEffectType;
// Searched in both directions: by name in TypeFor, by type in GetTotalMovesToAddCount. Each search
// takes the first match, so neither a name nor a type may occur twice.
constexpr Entry ENTRIES[] = {
    {"PlusOneMoveBooster", EffectId::PLUS_ONE_MOVE_BOOSTER},
    {"PlusTwoMovesBooster", EffectId::PLUS_TWO_MOVES_BOOSTER},
    {"PlusThreeMovesBooster", EffectId::PLUS_THREE_MOVES_BOOSTER},
    {"PlusFourMovesBooster", EffectId::PLUS_FOUR_MOVES_BOOSTER},
    {"PlusFiveMovesBooster", EffectId::PLUS_FIVE_MOVES_BOOSTER},
    {"PlusTenMovesBooster", EffectId::PLUS_TEN_MOVES_BOOSTER},
};

IDesperateBuyManager::RewardData BoughtMoves() {
    const Norvex::ServiceRef<IDesperateBuyManager> offers;
    return offers ? offers->LastRewardsGranted() : IDesperateBuyManager::RewardData::Empty();
}

}

// --- Animated number ---

void PlusXMovesEffectMoveCount::StartPlayAnimation(const Action &onEffectComplete, int32_t totalMovesToAdd,
                                                   bool scaleMoveCounter, bool completeDBFlow) {
    const Action finish(this, [this, onEffectComplete, completeDBFlow] { Finish(onEffectComplete, completeDBFlow); });
    const Action onLanded(this, [this, totalMovesToAdd, scaleMoveCounter, finish] {
        // Play gives a total only to the first number. With counts {5, 3} and a total of 8, the
        // first landing adds all 8 and the second adds nothing; if both carried the total, the
        // player would get 16.
        if (totalMovesToAdd > 0) {
            AddMoves event;
            event.Value = totalMovesToAdd;
            event.Context = AddMovesContext::DesperateBuy;
            Services::Event()->Dispatch(event);
        }
        if (scaleMoveCounter)
            gameMoveTweener->ExtraAnimation(finish);
        else
            finish();
    });
    StartRoutine(Appear(onLanded));
}

// Takes onLanded by value, because the routine runs on over several frames, after the caller's
// local Action is gone.
Routine PlusXMovesEffectMoveCount::Appear(Action onLanded) {
    DbMovesAnimation->Play();
    while (DbMovesAnimation->IsPlaying())
        co_await NextFrame();
    gameMoveTweener->Play(gameMoveTweener->GetTransform()->Position(), onLanded);
}

void PlusXMovesEffectMoveCount::Finish(const Action &onEffectComplete, bool completeDBFlow) {
    onEffectComplete();
    if (completeDBFlow)
        Services::Event()->Dispatch<DesperateBuyPurchaseFlowCompleteEvent>();
    // Comes last: Play takes the disappearance of this object as the sign that the number is done.
    Destroy(Host());
}

// --- The effects ---

int32_t PlusXMovesEffect::TypeFor(std::string_view boosterName) {
    const Entry *entry = std::ranges::find(ENTRIES, boosterName, &Entry::booster);
    return entry == std::end(ENTRIES) ? 0 : entry->effectType;
}

// An effect type missing from the table gives 0. Otherwise, a booster worth 3 moves with loopTimes
// 2 gives 6.
int32_t PlusXMovesEffect::GetTotalMovesToAddCount(int32_t loopTimes) const {
    const Entry *entry = std::ranges::find(ENTRIES, EffectType(), &Entry::effectType);
    return entry == std::end(ENTRIES) ? 0 : loopTimes * Boosters::MovesOf(entry->booster);
}

Routine PlusXMovesEffect::Play(Action onEffectComplete, int32_t loopTimes) {
    // Both figures are read before the first pause, so a purchase granted during the animation
    // can't change them.
    const int32_t totalMovesToAdd = GetTotalMovesToAddCount(loopTimes);
    std::vector<int32_t> counts = GetMoveCountsToAdd(loopTimes);
    if (counts.empty() || counts.size() > moveCounts.size())
        counts = {totalMovesToAdd};
    for (size_t i = counts.size(); i < moveCounts.size(); ++i)
        moveCounts[i]->Container->SetActive(false);
    // By now counts has at least one entry, but moveCounts may have none; the minimum keeps the
    // range inside it.
    const std::vector<Ref<PlusXMovesEffectMoveCount>> flying(
        moveCounts.begin(), moveCounts.begin() + std::min(counts.size(), moveCounts.size()));
    if (flying.empty())
        onEffectComplete();

    for (size_t i = 0; i < flying.size(); ++i) {
        // The first number waits, too: with a delay of 1 second, three numbers appear about 1, 2
        // and 3 seconds after the start.
        co_await WaitForSeconds(delayBetweenMoves);
        const bool isFirst = i == 0, isLast = i + 1 == flying.size();
        flying[i]->Container->SetActive(true);
        flying[i]->GamePiece->Initialize({"DbPlusXMovesBooster", counts[i], {}});
        flying[i]->StartPlayAnimation(isLast ? onEffectComplete : Action(), isFirst ? totalMovesToAdd : 0, isFirst,
                                      isLast && IsPurchase());
    }
    Services::Sound()->PlaySound(introSoundDefinition.Get());
    while (std::ranges::count(flying, nullptr) < std::ssize(flying))
        co_await NextFrame();
    Destroy(Host());
}

// Ignores loopTimes, since the reward already holds the whole amount bought.
int32_t DbPlusMovesEffect::GetTotalMovesToAddCount(int32_t) const { return BoughtMoves().BonusMovesTotal; }
std::vector<int32_t> DbPlusMovesEffect::GetMoveCountsToAdd(int32_t) const { return BoughtMoves().BonusMoveCounts; }

// --- Descriptions ---

void PlusXMovesEffectMoveCount::Describe(TypeDescription<PlusXMovesEffectMoveCount> type) {
    type.Base<Component>()
        .Fields<&PlusXMovesEffectMoveCount::GamePiece, &PlusXMovesEffectMoveCount::Container,
                &PlusXMovesEffectMoveCount::gameMoveTweener, &PlusXMovesEffectMoveCount::DbMovesAnimation>();
}
void PlusXMovesEffect::Describe(TypeDescription<PlusXMovesEffect> type) {
    using Self = PlusXMovesEffect;
    type.Base<CanvasEffect>().Fields<&Self::moveCounts, &Self::introSoundDefinition, &Self::delayBetweenMoves>();
}
void DbPlusMovesEffect::Describe(TypeDescription<DbPlusMovesEffect> type) { type.Base<PlusXMovesEffect>(); }
void DbPlusMultiMovesEffect::Describe(TypeDescription<DbPlusMultiMovesEffect> type) { type.Base<DbPlusMovesEffect>(); }
DESCRIBED_TYPE(PlusXMovesEffectMoveCount, "Tarrowby.PlusXMovesEffectMoveCount")
DESCRIBED_TYPE(PlusXMovesEffect, "Tarrowby.PlusXMovesEffect")
DESCRIBED_TYPE(DbPlusMovesEffect, "Tarrowby.DbPlusMovesEffect")
DESCRIBED_TYPE(DbPlusMultiMovesEffect, "Tarrowby.DbPlusMultiMovesEffect")

}
