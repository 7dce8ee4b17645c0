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
// Showing it sooner does the rest of the work at once. So it always goes in stepped time, where nobody waits.
//
// Where it is told how many pixels of the screen show a unit of it at most, it is drawn no larger than that asks for.
class PreparedSprite final : public IWaitable {
public:
    explicit PreparedSprite(Sprite &original, float pixelsOfUnit = std::numeric_limits<float>::max());
    ~PreparedSprite() override;

    // Another thread draws the picture into the cache folder. From there it is ready in a moment, and until then it
    // takes no memory.
    static void DrawAhead(const Sprite &original, float pixelsOfUnit);

    // The original itself where that is small, or has no file.
    Sprite *Get() const { return sprite ? sprite.get() : original.Get(); }
    bool IsOver() const override { return upload.IsOver(); }
    // False once the window has grown too much.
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
