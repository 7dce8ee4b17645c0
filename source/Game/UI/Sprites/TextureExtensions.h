#pragma once

#include "Hostside/Drawing/Texture.h"

namespace Tarrowby {

struct RenderTextureExtensions {
    // As much from the lower left on as the texture holds.
    static void ReadPixels(const RenderTexture &renderTexture, Texture2D &texture);
};

struct Texture2DExtensions {
    // Takes the nearest pixels, and is drawn so from then on.
    static void Scale(Texture2D &texture, int newWidth, int newHeight);
    // What lies outside of the ellipse that fills it becomes transparent, so that it fits into a round frame.
    static void CropToCircle(Texture2D &texture);
    // Portraits arrive together, but a frame has time for one only: whoever crops one takes the turn first.
    static bool TakeTurn();
};

}
