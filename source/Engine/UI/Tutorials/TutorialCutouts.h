#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Target.h"

#include <span>
#include <vector>

namespace Hostside {
class Image;
}

// The holes in the shade of a tutorial. Points and rectangles are pixels of the screen, from its lower left.
namespace Norvex {

class ITutorialCutoutBoundingBox {
public:
    virtual ~ITutorialCutoutBoundingBox() = default;
    virtual Rect GetBoundingBox() = 0;
};

// One that paints itself into the shade.
class ITutorialCutout : public virtual ITutorialCutoutBoundingBox {
public:
    // Where it is now. The pixels go row by row from the bottom.
    virtual void Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) = 0;
    // Whether a touch goes through, by where it was painted last.
    virtual bool AllowInput(const Vector2 &point) const = 0;
};

// One in the shape of images.
class ITutorialCutoutV2 : public virtual ITutorialCutoutBoundingBox {
public:
    virtual std::vector<Hostside::Image *> GetBindableImages() const = 0;
};

// What lies outside the pixels is left out.
void FillPixels(std::span<Color32> pixels, int32_t width, int32_t height, const RectInt &area, Color32 color);
bool AnyAllowsInput(const std::vector<Ref<ITutorialCutout>> &cutouts, const Vector2 &point);
// The smallest rectangle around all; without any it is all zero.
Rect BoxAround(std::span<const Rect> rects);

}
