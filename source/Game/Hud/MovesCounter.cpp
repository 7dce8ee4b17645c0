#include "Game/Hud/MovesCounter.h"

#include "Game/Levels/GameMoves.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

template <typename Model>
Model *FindModel() {
    return Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<Model>();
}

}

// NumberUpdater

void NumberUpdater::UpdateFromTarget(Norvex::Observable &observable) {
    const int32_t value = static_cast<Norvex::TweenedValueModel &>(observable).GetUIValue();
    if (shown == value)
        return;
    textComponent->SetText(std::to_string(value));
    Transform *place = textComponent->GetTransform();
    KillTweens(place);
    place->SetLocalScale(Vector3::One);
    if (std::exchange(shown, value))
        TweenSequence()
            .Append(TweenStep::Scale(place, Vector3::One * 1.15f, 0.06f).SetEase(EaseKind::OutQuad))
            .Append(TweenStep::Scale(place, Vector3::One, 0.14f).SetEase(EaseKind::OutQuad));
}

void InLevelScoreUpdater::OnStart() { SetTarget(FindModel<GameScore>()); }

// InLevelMovesUpdater

void InLevelMovesUpdater::OnCreated() {
    Services::Event()->AddEventHandler<LastFiveMovesTriggered>(this, &InLevelMovesUpdater::OnLastFiveMoves);
    Services::Event()->AddEventHandler<ConsumeMovesTriggered>(this, &InLevelMovesUpdater::OnConsumeMove);
}

void InLevelMovesUpdater::OnStart() { SetTarget(FindModel<GameMoves>()); }

void InLevelMovesUpdater::UpdateFromTarget(Norvex::Observable &observable) {
    NumberUpdater::UpdateFromTarget(observable);
    const bool areFewLeft = static_cast<GameMoves &>(observable).GetUIValue() <= GameMoves::BLINK_AT_VALUE;
    textComponent->SetColor(areFewLeft ? warningColor : usualColor);
}

void InLevelMovesUpdater::OnLastFiveMoves() {
    Services::Sound()->PlaySound(moveWarningSound.Get());
    moveWarningAnim->Play();
}

void InLevelMovesUpdater::OnConsumeMove() {
    if (!consumeEffect.empty())
        consumeEffect[consumeEffectIndex++ % consumeEffect.size()]->Play();
}

// Descriptions

void NumberUpdater::Describe(TypeDescription<NumberUpdater> type) {
    type.Base<Component>().Field<&NumberUpdater::textComponent>("textComponent");
}
void InLevelScoreUpdater::Describe(TypeDescription<InLevelScoreUpdater> type) { type.Base<NumberUpdater>(); }
void InLevelMovesUpdater::Describe(TypeDescription<InLevelMovesUpdater> type) {
    type.Base<NumberUpdater>()
        .Field<&InLevelMovesUpdater::usualColor>("usualColor")
        .Field<&InLevelMovesUpdater::warningColor>("warningColor")
        .Field<&InLevelMovesUpdater::moveWarningAnim>("moveWarningAnim")
        .Field<&InLevelMovesUpdater::moveWarningSound>("moveWarningSound")
        .Field<&InLevelMovesUpdater::consumeEffect>("consumeEffect");
}
DESCRIBED_TYPE(NumberUpdater, "Tarrowby.UI.Components.NumberUpdater")
DESCRIBED_TYPE(InLevelScoreUpdater, "Tarrowby.UI.Components.InLevelScoreUpdater")
DESCRIBED_TYPE(InLevelMovesUpdater, "Tarrowby.UI.Components.InLevelMovesUpdater")

}
