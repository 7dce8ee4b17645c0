#include "Game/UI/Sprites/TextureExtensions.h"

namespace Tarrowby {

void RenderTextureExtensions::ReadPixels(const RenderTexture &renderTexture, Texture2D &texture) {
    texture.ReadPixels(&renderTexture, {{0, 0}, texture.Size()});
    texture.Apply();
}

void Texture2DExtensions::Scale(Texture2D &texture, int newWidth, int newHeight) {
    const Vector2Int oldSize = texture.Size();
    const std::vector<Color32> old = texture.Pixels();
    texture.Resize(newWidth, newHeight);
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

}
