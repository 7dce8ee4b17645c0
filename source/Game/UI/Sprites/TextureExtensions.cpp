/*
 * Changes textures pixel by pixel in memory, and helps callers to spread such work over several
 * frames. Scale and CropToCircle copy the pixels out, compute new ones, set them and finish with
 * Apply. TakeTurn touches no texture: it only remembers the frame of its last call.
 */
#include "Game/UI/Sprites/TextureExtensions.h"

#include "Foundation/Math.h"
#include "Hostside/Frames/FrameTime.h"

#include <cmath>
#include <utility>

namespace Tarrowby {

void RenderTextureExtensions::ReadPixels(const RenderTexture &renderTexture, Texture2D &texture) {
    texture.ReadPixels(&renderTexture, {{0, 0}, texture.Size()});
    texture.Apply();
}

void Texture2DExtensions::Scale(Texture2D &texture, int newWidth, int newHeight) {
    const Vector2Int oldSize = texture.Size();
    const std::vector<Color32> old = texture.Pixels();
    texture.Resize(newWidth, newHeight);
    // Finds the old pixel under the middle of a new one: when 4 pixels become 2, places 0 and 1
    // read old places 1 and 3. The result stays below oldLength, and 64 bits leave room for the
    // product.
    const auto nearest = [](int64_t place, int64_t length, int64_t oldLength) {
        return (2 * place + 1) * oldLength / (2 * length);
    };
    std::vector<Color32> scaled;
    for (int y = 0; y < newHeight; ++y) {
        for (int x = 0; x < newWidth; ++x)
            scaled.push_back(
                old[size_t(nearest(y, newHeight, oldSize.y) * oldSize.x + nearest(x, newWidth, oldSize.x))]);
    }
    texture.SetFilter(FilterMode::Point);
    texture.SetPixels(std::move(scaled));
    texture.Apply();
}

void Texture2DExtensions::CropToCircle(Texture2D &texture) {
    const Vector2 radius(float(texture.Width()) / 2, float(texture.Height()) / 2);
    std::vector<Color32> pixels = texture.Pixels();
    for (size_t place = 0; place < pixels.size(); ++place) {
        const Vector2 pixel(float(place % size_t(texture.Width())) + 0.5f,
                            float(place / size_t(texture.Width())) + 0.5f);
        // The distance is 1 on the edge. With a radius of 50, alpha is halved there, full up to
        // about 0.99 and zero from about 1.01.
        const float distance = std::hypot(pixel.x / radius.x - 1, pixel.y / radius.y - 1);
        // Fades the edge over one pixel.
        pixels[place].a = uint8_t(float(pixels[place].a) * Math::Clamp01((1 - distance) * radius.x + 0.5f));
    }
    texture.SetPixels(std::move(pixels));
    texture.Apply();
}

bool Texture2DExtensions::TakeTurn() {
    static int lastFrame = -1;
    return std::exchange(lastFrame, FrameTime::FrameCount()) != FrameTime::FrameCount();
}

}
