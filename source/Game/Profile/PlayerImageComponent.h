#pragma once

#include "Game/Bots/IBotProfile.h"
#include "Game/Profile/PlayerWidget.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Shows the picture of a player: his avatar, otherwise his picture in the social network, otherwise the avatar that
// follows from his id.
class AbstractPlayerImageComponent : public PlayerPictureWidget {
public:
    // Shows one of the bots whose pictures come with the game.
    void SetupWithBotProfileId(int32_t botProfileId);
    // Shows a simulated rival.
    void SetupWithBotProfile(const std::shared_ptr<IBotProfile> &botProfile);
    void SetupWithFbPictureForPlayerId(const std::string &playerId);
    void SetupWithFbPictureForLocalPlayer();
    // Shows the avatar with this key, or the fallback if the key is unknown.
    void SetupWithAvatarId(const std::string &key);
    void SetupWithDefaultAvatarByIndex(int32_t index);
    void SetupWithSprite(Sprite *sprite);
    void ResetImage() { SetupWithEmptyPlayer(); }

    static void Describe(TypeDescription<AbstractPlayerImageComponent> type);

protected:
    void Show(const PlayerPtr &player) override;
    void LoadPlaceholder() override;
    void DropPending() override;

private:
    using PictureFuture = std::shared_ptr<SimpleFuture<Ref<Sprite>>>;

    void LoadAvatar(const std::string &key);
    void ShowNetworkPicture(const std::string &playerId);
    void Await(const PictureFuture &future, const Draw &draw);

    PictureFuture networkPicture;
};

class PlayerImageComponent final : public AbstractPlayerImageComponent {
public:
    void SetVisible(bool isVisible) override;
    static void Describe(TypeDescription<PlayerImageComponent> type);

private:
    bool SetSprite(Sprite *sprite) override;

    Ref<Image> playerImage;
};

// For players that are drawn in the world, not on a canvas. Every picture becomes as wide as the one that designers
// have put there.
class PlayerImageSpriteComponent final : public AbstractPlayerImageComponent {
public:
    void SetVisible(bool isVisible) override;
    static void Describe(TypeDescription<PlayerImageSpriteComponent> type);

private:
    bool SetSprite(Sprite *sprite) override;

    Ref<SpriteRenderer> playerImage;
};

// Keeps the width by scaling the renderer's object, with all its children.
void SetSpriteKeepingWidth(SpriteRenderer &renderer, Sprite &sprite);

}
