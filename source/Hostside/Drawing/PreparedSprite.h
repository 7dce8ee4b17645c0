#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Frames/Routine.h"

#include <limits>

namespace Hostside {

// A large picture of the content, made ready without holding up a frame: another thread draws it, and it goes to the
// graphics card a strip at a time. The pixels are freed with this object.
//
//     const auto page = std::make_shared<PreparedSprite>(*loaded);
//     co_await page;
//     renderer->SetSprite(page->Get());
//
// If the picture is shown sooner, the rest of the work is done at once. In stepped time no other thread helps, so all
// of the work is done when the picture is first shown.
//
// `pixelsOfUnit` tells how many pixels of the screen will show one unit of the picture at most. The picture is drawn no
// larger than this needs.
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
