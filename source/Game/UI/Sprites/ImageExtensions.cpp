/*
 * Puts sprites on images when their loads finish, and drops results that are no longer wanted.
 */
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ImageExtensions::SafeSetSpriteFuture(Image *image, const SpriteFuture &spriteFuture, Delegate<bool()> safeCheck) {
    if (!spriteFuture)
        return;
    // The image is held as a Ref, since a plain pointer couldn't tell later whether it still
    // exists.
    spriteFuture->WithValue([target = Ref(image), safeCheck](const Ref<Sprite> &sprite) {
        if (sprite && target && (!safeCheck || safeCheck()))
            target->SetSprite(sprite.Get());
    });
}

void LatestSprite::Load(Image *image, const WeakReference &reference) {
    // If request 1 finishes after request 2 was made, 1 no longer equals 2 and its sprite is
    // dropped. Counting before the check for an empty reference means that an empty one also
    // discards a pending load.
    const uint32_t own = ++request;
    if (!reference.IsEmpty())
        ImageExtensions::SafeSetSpriteFuture(image, Norvex::Services::Asset()->Load<Sprite>(reference),
                                             {this, [this, own] { return request == own; }});
}

void WeakReferenceImage::LoadAndSetSprite(const WeakReference &reference) {
    // Must come first, or it could overwrite a sprite that is available at once.
    image->SetSprite(defaultSprite.Get());
    futureSprite.Load(image.Get(), reference);
}

void WeakReferenceImage::Describe(TypeDescription<WeakReferenceImage> type) {
    type.Fields<&WeakReferenceImage::image, &WeakReferenceImage::defaultSprite>();
}

}
