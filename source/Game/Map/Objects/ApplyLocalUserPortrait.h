#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {
class Image;
class Sprite;
}

namespace Tarrowby {

// Puts the player's own picture on the image of the same object, once it has been fetched.
class ApplyLocalUserPortrait final : public Component {
public:
    void Refresh();
    static void Describe(TypeDescription<ApplyLocalUserPortrait> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void ApplySprite(const std::string &userId);

    // Shown for a player without a picture. By default, the sprite that the image has at the start.
    Ref<Sprite> defaultFbSprite;
    bool refreshOnEnable = true;

    Ref<Image> portrait;
};

}
