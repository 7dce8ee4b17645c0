#pragma once

#include "Game/Profile/PlayerWidget.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Shows the frame around a player's picture, and the background of his name.
class AbstractPlayerFrameComponent : public PlayerPictureWidget {
public:
    // Shows the frame with this key, or the fallback if the key is unknown.
    void SetupWithFrameId(const std::string &key);
    void SetupWithDefaultFrameByIndex(int32_t index);
    void SetupWithRandomDefaultFrame();
    void ResetFrame() { SetupWithEmptyPlayer(); }

    static void Describe(TypeDescription<AbstractPlayerFrameComponent> type);

protected:
    // Shows the sprite behind the player's name; null changes nothing. SetupComplete doesn't wait for it.
    virtual void SetNameBackingSprite(Sprite *sprite) = 0;
    void Show(const PlayerPtr &player) override;
    void LoadPlaceholder() override;

    bool showNameBacking = false;

private:
    void LoadFrame(const std::string &key);
};

class PlayerFrameComponent final : public AbstractPlayerFrameComponent {
public:
    void SetVisible(bool isVisible) override;
    static void Describe(TypeDescription<PlayerFrameComponent> type);

private:
    bool SetSprite(Sprite *sprite) override;
    void SetNameBackingSprite(Sprite *sprite) override;

    Ref<Image> playerFrame;
    Ref<Image> playerNameBacking;
};

// For players that are drawn in the world, not on a canvas. All sprites keep the width that designers have given them.
class PlayerFrameSpriteComponent final : public AbstractPlayerFrameComponent {
public:
    void SetVisible(bool isVisible) override;
    static void Describe(TypeDescription<PlayerFrameSpriteComponent> type);

private:
    bool SetSprite(Sprite *sprite) override;
    void SetNameBackingSprite(Sprite *sprite) override;

    Ref<SpriteRenderer> playerFrame;
    Ref<SpriteRenderer> playerNameBacking;
};

}
