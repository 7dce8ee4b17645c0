#pragma once

#include "Game/Profile/PlayerWidget.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Shows the frame around a player's picture, and what his name stands on.
class AbstractPlayerFrameComponent : public PlayerPictureWidget {
public:
    // An unknown one has the fallback.
    void SetupWithFrameId(const std::string &key);
    void SetupWithDefaultFrameByIndex(int32_t index);
    void SetupWithRandomDefaultFrame();
    void ResetFrame() { SetupWithEmptyPlayer(); }

    static void Describe(TypeDescription<AbstractPlayerFrameComponent> type);

protected:
    // The frame alone completes a setup.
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

// In the world. Everything keeps the width that designers have given it.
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
