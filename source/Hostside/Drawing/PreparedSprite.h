#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Frames/Routine.h"

#include <limits>

namespace Hostside {

// A large picture of the content, made ready in the background, so that showing it holds up no frame. Its pixels are
// freed with this object.
//
//     const auto page = std::make_shared<PreparedSprite>(*loaded);
//     co_await page;
//     renderer->SetSprite(page->Get());
//
// If it is shown earlier, or in stepped time, that frame waits for it.
//
// `pixelsOfUnit` is how many pixels of the screen one unit of the picture will cover at most. The picture is drawn only
// as large as that needs.
class PreparedSprite final : public IWaitable {
public:
    explicit PreparedSprite(Sprite &original, float pixelsOfUnit = std::numeric_limits<float>::max());
    ~PreparedSprite() override;

    // Has another thread draw the picture into the cache folder, where it takes no memory. A PreparedSprite that is
    // created later is then ready in a moment.
    static void DrawAhead(const Sprite &original, float pixelsOfUnit);

    // The prepared picture, or the original itself if it is small or has no file.
    Sprite *Get() const { return sprite ? sprite.get() : original.Get(); }
    bool IsOver() const override { return upload.IsOver(); }
    // False once the window has grown so much that the picture would be blurred.
    bool IsSharpAt(float pixelsOfUnit) const { return DrawnScale(*original, pixelsOfUnit) <= scale; }

private:
    class StagedTexture;

    static float DrawnScale(const Sprite &original, float pixelsOfUnit);

    Ref<Sprite> original;
    float scale;
    Owned<StagedTexture> texture;
    Owned<Sprite> sprite;
    Routine upload;
};

}

using namespace Hostside;
