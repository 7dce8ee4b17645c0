#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Canvas/Image.h"

// Put pictures on images when they have been loaded, unless they come too late.
namespace Tarrowby {

using SpriteFuture = std::shared_ptr<Norvex::Future<Ref<Sprite>>>;

class ImageExtensions {
public:
    // Only if the sprite and the image exist by then, and the check agrees.
    static void SafeSetSpriteFuture(Image *image, const SpriteFuture &spriteFuture, Delegate<bool()> safeCheck = {});
};

// For a view that is used again and again: only what it asked for last is shown.
class LatestSprite final : public Target {
public:
    // Until it comes, and with an empty reference, the image stays as it is.
    void Load(Image *image, const WeakReference &reference);
    void Cancel() { ++request; }

private:
    uint32_t request = 0;
};

// Shows a default picture until the one that is asked for has come.
struct WeakReferenceImage {
    Ref<Image> image;
    Ref<Sprite> defaultSprite;

    void LoadAndSetSprite(const WeakReference &reference);

    static void Describe(TypeDescription<WeakReferenceImage> type);

private:
    LatestSprite futureSprite;
};

}
