#pragma once

#include "Hostside/Drawing/Texture.h"

namespace Tarrowby {

struct RenderTextureExtensions {
    // Copies pixels from the lower left of the render texture, as many as the texture holds.
    static void ReadPixels(const RenderTexture &renderTexture, Texture2D &texture);
};

struct Texture2DExtensions {
    // Scales without smoothing. From then on, the texture is also drawn without smoothing.
    static void Scale(Texture2D &texture, int newWidth, int newHeight);
    // Makes everything outside the largest ellipse transparent, so that the texture fits into a round frame.
    static void CropToCircle(Texture2D &texture);
    // Returns true once per frame. To be called before a portrait is cropped, since many arrive together, and a frame
    // only has time for one.
    static bool TakeTurn();
};

}
