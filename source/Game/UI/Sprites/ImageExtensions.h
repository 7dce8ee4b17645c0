#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Canvas/Image.h"

// Helpers that show a sprite on an image when it has been loaded, unless the image is gone or needs another sprite by
// then.
namespace Tarrowby {

using SpriteFuture = std::shared_ptr<Norvex::Future<Ref<Sprite>>>;

class ImageExtensions {
public:
    // Shows the sprite when it has been loaded, if the image still exists and safeCheck returns true.
    static void SafeSetSpriteFuture(Image *image, const SpriteFuture &spriteFuture, Delegate<bool()> safeCheck = {});
};

// Loads sprites for the image of a reused view. Only the sprite that was requested last is shown.
class LatestSprite final : public Target {
public:
    // The image keeps its sprite until the new one has been loaded. An empty reference changes nothing.
    void Load(Image *image, const WeakReference &reference);
    void Cancel() { ++request; }

private:
    uint32_t request = 0;
};

// Shows a default sprite until the requested one has been loaded.
struct WeakReferenceImage {
    Ref<Image> image;
    Ref<Sprite> defaultSprite;

    void LoadAndSetSprite(const WeakReference &reference);

    static void Describe(TypeDescription<WeakReferenceImage> type);

private:
    LatestSprite futureSprite;
};

}
