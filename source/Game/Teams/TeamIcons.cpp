/*
 * Turns a team's icon key into a picture: Show asks Load for the sprite and puts it on the image
 * once it has arrived.
 */
#include "Game/Teams/TeamIcons.h"

#include "Engine/Services/Services.h"

namespace Tarrowby::TeamIcons {

void Load(const std::string &key, bool cacheAsset, Delegate<void(Sprite *)> onLoaded) {
    const Norvex::ServiceRef<ISpriteService> sprites;
    const auto load = sprites && !key.empty() ? sprites->TryLoadSprite(key, cacheAsset) : nullptr;
    if (load)
        load->WithValue([onLoaded = std::move(onLoaded)](const Ref<Sprite> &sprite) {
            // A load that ends with a null sprite doesn't reach onLoaded, so the image keeps its
            // present picture.
            if (sprite)
                onLoaded(sprite.Get());
        });
}

void Show(const Ref<Image> &icon, const std::string &key, bool cacheAsset) {
    if (icon)
        Load(key, cacheAsset, {icon.Get(), [icon](Sprite *sprite) { icon->SetSprite(sprite); }});
}

}
