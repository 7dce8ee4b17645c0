/*
 * Finds the picture for a player, a bot or an avatar key and hands it to SetSprite, which the two
 * final classes implement for a canvas image and for a sprite in the world. A setup begins by
 * dropping what the one before had started. Then it has a sprite at hand, loads a sprite
 * reference, or waits for an answer that comes later. Answers from the network are registered
 * under CurrentSetup(), and DropPending needs the same target to remove them.
 */
#include "Game/Profile/PlayerImageComponent.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using Norvex::ServiceRef;

void AbstractPlayerImageComponent::LoadPlaceholder() {
    if (const ServiceRef<PlayerAvatarService> avatars; avatars)
        Load(avatars->GetSpriteReference("", true), ForPlaceholder());
}

// Tries three sources in order. IsValidAvatar asks only whether the avatar exists, not whether the
// player of this device owns it, because the player shown is often someone else. The default
// avatar is for other players only: if the local player has neither avatar nor picture, no branch
// runs and what Reset left stays.
void AbstractPlayerImageComponent::Show(const PlayerPtr &player) {
    Reset();
    if (!player)
        return CompleteSetup();
    const ServiceRef<PlayerAvatarService> avatars;
    const auto &[id, picture] = std::tie(player->Id, player->Picture);
    if (avatars && avatars->IsValidAvatar(player->Avatar))
        LoadAvatar(player->Avatar);
    else if (!picture.empty() && !id.empty())
        ShowNetworkPicture(id);
    else if (avatars && !id.empty() && id != PlayerProfileUtil::LocalPlayerId())
        LoadAvatar(avatars->GetDefaultAvatarIdByIndex(PlayerProfileUtil::HashOfId(id)));
}

void AbstractPlayerImageComponent::SetupWithBotProfileId(int32_t botProfileId) {
    SetupWithEmptyPlayer();
    if (botProfileId < 0)
        return CompleteSetup();
    using BotInfo = LowQualityBotProfileProvider::BotInfo;
    // An unknown bot still has to complete the setup, as no picture will follow that could do so.
    const auto onInfo = [this](const std::optional<BotInfo> &info) {
        if (info)
            ShowResult(info->Sprite.Get());
        else
            CompleteSetup();
    };
    ServiceRef<LowQualityBotProfileProvider>()->GetBotInfo(botProfileId)->WithValue({CurrentSetup(), onInfo});
}

void AbstractPlayerImageComponent::SetupWithBotProfile(const std::shared_ptr<IBotProfile> &botProfile) {
    SetupWithEmptyPlayer();
    if (botProfile)
        botProfile->WhenProfileSpriteLoaded(ForResult());
    else
        CompleteSetup();
}

void AbstractPlayerImageComponent::SetupWithFbPictureForPlayerId(const std::string &playerId) {
    SetupWithEmptyPlayer();
    if (playerId.empty())
        CompleteSetup();
    else
        ShowNetworkPicture(playerId);
}

void AbstractPlayerImageComponent::ShowNetworkPicture(const std::string &playerId) {
    Await(ServiceRef<FacebookProfileHelper>()->TryGetSpriteForPlayerId(playerId),
          {CurrentSetup(), [this](Sprite *sprite) { ShowResultOrPlaceholder(sprite); }});
}

void AbstractPlayerImageComponent::SetupWithFbPictureForLocalPlayer() {
    SetupWithEmptyPlayer();
    Await(ServiceRef<FacebookProfileHelper>()->TryGetSpriteForLocalPlayer(), ForResult());
}

// Draws each picture that the future brings. FacebookProfileHelper keeps the future, so DropPending has to remove the
// listener.
void AbstractPlayerImageComponent::Await(const PictureFuture &future, const Draw &draw) {
    // This overwrites the earlier future without removing its listener, so DropPending must have
    // run before. Both ways here, Show and the setups for network pictures, reset the widget
    // first. The listener keeps its own copy of draw, since it outlives this call.
    networkPicture = future;
    if (future)
        future->AddListener({CurrentSetup(), [draw](const Ref<Sprite> &sprite) { draw(sprite.Get()); }});
}

void AbstractPlayerImageComponent::DropPending() {
    // Listeners are found by their target, so this must run while CurrentSetup() is still the one
    // that Await used.
    if (networkPicture)
        networkPicture->ClearAllListenersWithTarget(CurrentSetup());
    networkPicture = nullptr;
    PlayerPictureWidget::DropPending();
}

void AbstractPlayerImageComponent::SetupWithAvatarId(const std::string &key) {
    CleanupListeners();
    LoadAvatar(key);
}

void AbstractPlayerImageComponent::LoadAvatar(const std::string &key) {
    // Allowing the fallback means that an unknown key still gets a picture.
    DropPlaceholder();
    if (const ServiceRef<PlayerAvatarService> avatars; avatars)
        Load(avatars->GetSpriteReference(key, true), ForResult());
}

void AbstractPlayerImageComponent::SetupWithDefaultAvatarByIndex(int32_t index) {
    const ServiceRef<PlayerAvatarService> avatars;
    SetupWithAvatarId(avatars ? avatars->GetDefaultAvatarIdByIndex(index) : "");
}

void AbstractPlayerImageComponent::SetupWithSprite(Sprite *sprite) {
    CleanupListeners();
    DropPlaceholder();
    ShowResult(sprite);
}

void PlayerImageComponent::SetVisible(bool isVisible) {
    if (playerImage)
        playerImage->SetEnabled(isVisible);
}

bool PlayerImageComponent::SetSprite(Sprite *sprite) {
    // Without a sprite, the old picture and its visibility stay as they are, and the result tells
    // the caller that nothing was drawn.
    if (!playerImage || !sprite)
        return false;
    SetVisible(true);
    playerImage->SetSprite(sprite);
    return true;
}

void SetSpriteKeepingWidth(SpriteRenderer &renderer, Sprite &sprite) {
    Transform &place = *renderer.GetTransform();
    // The product of width and scale stays the same. If the old picture is 200 wide at scale 1 and
    // the new one 100, the scale becomes 200 / 100 * 1 = 2. A third one, 50 wide, gets 100 / 50 *
    // 2 = 4, which is 200 again. The old sprite must be read before it is replaced. Without an old
    // sprite, or with a new one of no width, the scale isn't touched.
    if (const Sprite *old = renderer.Sprite(); old && sprite.Area().width > 0) {
        const float scale = old->Area().width / sprite.Area().width * place.LocalScale().x;
        // The height follows the scale of x, so the picture isn't distorted, but a different scale
        // of y is lost.
        place.SetLocalScale({scale, scale, 1});
    }
    renderer.SetSprite(&sprite);
}

void PlayerImageSpriteComponent::SetVisible(bool isVisible) {
    if (playerImage)
        playerImage->SetEnabled(isVisible);
}

bool PlayerImageSpriteComponent::SetSprite(Sprite *sprite) {
    if (!playerImage || !sprite)
        return false;
    SetVisible(true);
    SetSpriteKeepingWidth(*playerImage, *sprite);
    return true;
}

void AbstractPlayerImageComponent::Describe(TypeDescription<AbstractPlayerImageComponent> type) {
    type.Base<PlayerPictureWidget>();
}
void PlayerImageComponent::Describe(TypeDescription<PlayerImageComponent> type) {
    type.Base<AbstractPlayerImageComponent>().Fields<&PlayerImageComponent::playerImage>();
}
void PlayerImageSpriteComponent::Describe(TypeDescription<PlayerImageSpriteComponent> type) {
    type.Base<AbstractPlayerImageComponent>().Fields<&PlayerImageSpriteComponent::playerImage>();
}
DESCRIBED_TYPE(AbstractPlayerImageComponent, "Tarrowby.AbstractPlayerImageComponent")
DESCRIBED_TYPE(PlayerImageComponent, "Tarrowby.PlayerImageComponent")
DESCRIBED_TYPE(PlayerImageSpriteComponent, "Tarrowby.PlayerImageSpriteComponent")

}
