#include "Game/Boosters/GameMoveTweener.h"

#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void GameMoveTweener::Play(const Vector3 &origin, const Action &onCompleted) {
    const Component *counter =
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get(UIComponentRegistryKey::MovesHud);
    const Transform *destination = counter ? counter->GetTransform() : defaultDestination.Get();
    if (!destination || !plusOneObject)
        return onCompleted();
    const Ref<SceneObject> token = Instantiate(plusOneObject, GetTransform());
    token->SetActive(true);
    Norvex::TweenEvents events;
    events.onStart = Action(this, [this] { Services::Sound()->PlaySound(pieceFlySoundDefinition.Get()); });
    events.onComplete = Action(this, [this, token, onCompleted] {
        Services::Sound()->PlaySound(pieceLandSoundDefinition.Get());
        token->SetActive(false);
        Destroy(token, 1);
        onCompleted();
    });
    GetComponent<Norvex::Tweener>()->Activate(*token->GetTransform(), origin, destination->Position(), events);
}

void GameMoveTweener::Describe(TypeDescription<GameMoveTweener> type) {
    type.Base<Component>()
        .Field<&GameMoveTweener::plusOneObject>("plusOneObject")
        .Field<&GameMoveTweener::defaultDestination>("defaultDestination")
        .Field<&GameMoveTweener::pieceFlySoundDefinition>("pieceFlySoundDefinition")
        .Field<&GameMoveTweener::pieceLandSoundDefinition>("pieceLandSoundDefinition");
}
DESCRIBED_TYPE(GameMoveTweener, "Tarrowby.GameMoveTweener")

}
