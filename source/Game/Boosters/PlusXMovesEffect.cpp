#include "Game/Boosters/PlusXMovesEffect.h"

#include "Game/Events/MoveEvents.h"
#include "Game/Player/Boosters.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

namespace {

struct Entry {
    std::string_view booster;
    int32_t effectType;
};
using Type = WendalCanvasEffectType;
constexpr Entry ENTRIES[] = {
    {"PlusOneMoveBooster", Type::PLUS_ONE_MOVE_BOOSTER},       {"PlusTwoMovesBooster", Type::PLUS_TWO_MOVES_BOOSTER},
    {"PlusThreeMovesBooster", Type::PLUS_THREE_MOVES_BOOSTER}, {"PlusFourMovesBooster", Type::PLUS_FOUR_MOVES_BOOSTER},
    {"PlusFiveMovesBooster", Type::PLUS_FIVE_MOVES_BOOSTER},   {"PlusTenMovesBooster", Type::PLUS_TEN_MOVES_BOOSTER},
};

}

int32_t PlusXMovesEffect::TypeFor(std::string_view boosterName) {
    const Entry *entry = std::ranges::find(ENTRIES, boosterName, &Entry::booster);
    return entry == std::end(ENTRIES) ? 0 : entry->effectType;
}

int32_t PlusXMovesEffect::GetTotalMovesToAddCount(int32_t loopTimes) const {
    const Entry *entry = std::ranges::find(ENTRIES, EffectType(), &Entry::effectType);
    return entry == std::end(ENTRIES) ? 0 : loopTimes * Boosters::MovesOf(entry->booster);
}

Routine PlusXMovesEffect::Play(Action onEffectComplete, int32_t loopTimes) {
    const int32_t moves = GetTotalMovesToAddCount(loopTimes);
    count->SetText(Format("+{0}", moves));
    Services::Sound()->PlaySound(introSoundDefinition.Get());
    co_await WaitForSeconds(delayBetweenMoves);
    const Component *counter =
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get(UIComponentRegistryKey::MovesHud);
    const Action land(this, [this, moves, onEffectComplete] { OnLanded(moves, onEffectComplete); });
    if (!counter)
        co_return land();
    Norvex::TweenEvents events;
    events.onComplete = land;
    tweener->Activate(*token, token->Position(), counter->GetTransform()->Position(), events);
}

void PlusXMovesEffect::OnLanded(int32_t moves, const Action &onEffectComplete) {
    AddMoves event;
    event.Value = moves;
    event.Context = AddMoves::AddMovesContext::DesperateBuy;
    Services::Event()->Dispatch(event);
    onEffectComplete();
    Destroy(Host());
}

void PlusXMovesEffect::Describe(TypeDescription<PlusXMovesEffect> type) {
    type.Base<CanvasEffect>()
        .Field<&PlusXMovesEffect::count>("count")
        .Field<&PlusXMovesEffect::token>("token")
        .Field<&PlusXMovesEffect::tweener>("tweener")
        .Field<&PlusXMovesEffect::introSoundDefinition>("introSoundDefinition")
        .Field<&PlusXMovesEffect::delayBetweenMoves>("delayBetweenMoves");
}
DESCRIBED_TYPE(PlusXMovesEffect, "Tarrowby.PlusXMovesEffect")

}
