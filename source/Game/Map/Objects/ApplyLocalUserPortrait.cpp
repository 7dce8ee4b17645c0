/*
 * Puts the local player's picture on an image. Refresh registers the player's picture with
 * SocialSpriteUtility and passes a callback, which looks the sprite up by the player's id and sets
 * it, or the default sprite if there is none.
 */
#include "Game/Map/Objects/ApplyLocalUserPortrait.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/Accounts/IGameUser.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

void ApplyLocalUserPortrait::OnCreated() {
    portrait = GetComponent<Image>();
    // Has to happen before the first ApplySprite, which would replace the image's original sprite.
    if (!defaultFbSprite)
        defaultFbSprite = portrait->Sprite();
}

void ApplyLocalUserPortrait::OnEnabled() {
    if (refreshOnEnable)
        Refresh();
}

void ApplyLocalUserPortrait::Refresh() {
    const Norvex::ServiceRef<IGameFriends> social;
    // Without the friends service the image stays as it is.
    if (!social)
        return;
    const auto player = social->LocalGameUser();
    // The callback holds its own copy of the id, so it does not need the player object when it
    // runs.
    SocialSpriteUtility::RegisterSocialSpriteFromGameUser(*player,
                                                          Action(this, [this, id = player->ID()] { ApplySprite(id); }));
}

void ApplyLocalUserPortrait::ApplySprite(const std::string &userId) {
    Sprite *picture = SocialSpriteUtility::GetSpriteForGameUser(userId);
    portrait->SetSprite(picture ? picture : defaultFbSprite.Get());
}

void ApplyLocalUserPortrait::Describe(TypeDescription<ApplyLocalUserPortrait> type) {
    using Self = ApplyLocalUserPortrait;
    type.Base<Component>().Fields<&Self::defaultFbSprite, &Self::refreshOnEnable>().Methods<&Self::Refresh>();
}
DESCRIBED_TYPE(ApplyLocalUserPortrait, "Tarrowby.ApplyLocalUserPortrait")

}
