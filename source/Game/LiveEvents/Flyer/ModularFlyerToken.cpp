/*
 * Shows or hides the small picture with a text, following the Look that popup and badge each fill
 * in.
 */
#include "Game/LiveEvents/Flyer/ModularFlyerToken.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ModularFlyerToken::Show(const Look &look) const {
    sceneObject->SetActive(look.sprite || look.hasText);
    if (!sceneObject->IsActiveSelf())
        return;
    if (look.sprite)
        image->SetSprite(look.sprite);
    // A token with only a text keeps its image but makes it transparent, so that no old sprite
    // shows. A sprite brings back full opacity.
    image->SetColor(image->Color().WithAlpha(look.sprite ? 1 : 0));
    sceneObject->GetTransform()->SetLocalPosition({look.position.x, look.position.y, 0});
    text->SetFontSize(look.fontSize);
    text->SetText(look.text);
    if (look.clip)
        animation->Play(animation->AddClip(look.clip)->Name());
}

void ModularFlyerToken::Describe(TypeDescription<ModularFlyerToken> type) {
    type.Field<&ModularFlyerToken::sceneObject>("sceneObject")
        .Field<&ModularFlyerToken::image>("image")
        .Field<&ModularFlyerToken::text>("text")
        .Field<&ModularFlyerToken::animation>("animation");
}

}
