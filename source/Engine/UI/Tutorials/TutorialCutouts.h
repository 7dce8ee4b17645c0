#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Target.h"

#include <span>
#include <vector>

namespace Hostside {
class Image;
}

// Holes in a tutorial's overlay. Points and rectangles are in screen pixels, from the lower left.
namespace Norvex {

class ITutorialCutoutBoundingBox {
public:
    virtual ~ITutorialCutoutBoundingBox() = default;
    virtual Rect GetBoundingBox() = 0;
};

// A hole that paints itself into the overlay's picture.
class ITutorialCutout : public virtual ITutorialCutoutBoundingBox {
public:
    // Paints the hole at its current place. The pixels are in rows from the bottom.
    virtual void Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) = 0;
    // Whether a touch at this point passes through the hole. What counts is where the hole was last painted.
    virtual bool AllowInput(const Vector2 &point) const = 0;
};

// Holes in a tutorial's overlay, each in the shape of an image.
class ITutorialCutoutV2 : public virtual ITutorialCutoutBoundingBox {
public:
    virtual std::vector<Hostside::Image *> GetBindableImages() const = 0;
};

// Fills the part of the area that lies within the picture.
void FillPixels(std::span<Color32> pixels, int32_t width, int32_t height, const RectInt &area, Color32 color);
bool AnyAllowsInput(const std::vector<Ref<ITutorialCutout>> &cutouts, const Vector2 &point);
// The smallest rectangle around all of these, or all zeros if there are none.
Rect BoxAround(std::span<const Rect> rects);

}
