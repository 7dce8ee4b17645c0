#pragma once

#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Norvex {

// Packs pictures that are loaded at run time, such as players' portraits, into a few large textures. It fills rows from
// the lower left, which wastes no space if all pictures have the same size.
class RuntimeTextureAtlas {
public:
    RuntimeTextureAtlas(int width, int height);

    // The sprite lasts until the atlas is disposed. It shows a copy of the texture, or the texture itself if that can't
    // be copied or doesn't fit on the page.
    Sprite *AddTexture(Texture &textureToAdd);
    // Begins a new page for all further pictures.
    void AddNewTextureAtlas();
    void Dispose();

private:
    Vector2Int FindPlace(const Vector2Int &size);
    Sprite *Keep(Texture &texture, const Vector2Int &place, const Vector2Int &size);

    const Vector2Int pageSize;
    std::vector<Owned<Texture2D>> atlases;
    std::vector<Owned<Sprite>> sprites;
    // The place of the newest picture on the last page.
    RectInt lastPlace;
};

// Sprites for the emoji in a bundle, where each picture is named after the emoji's code.
class EmojiTextureAtlas {
public:
    explicit EmojiTextureAtlas(const std::string &assetBundleName);

    // Returns null for a code without a picture.
    Sprite *GetEmojiSprite(const std::string &code);

private:
    RuntimeTextureAtlas atlas{256, 256};
    Ref<AssetBundle> assetBundle;
    std::map<std::string, Ref<Sprite>> sprites;
};

}
