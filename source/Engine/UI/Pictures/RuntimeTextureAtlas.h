#pragma once

#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Norvex {

// Packs pictures that come at run time, such as those of players, on a few large textures. It fills shelves from the
// lower left, and wastes nothing where all have one size.
class RuntimeTextureAtlas {
public:
    RuntimeTextureAtlas(int width, int height);

    // The sprite lasts until the atlas is disposed. It shows a copy; only what cannot be copied, or would overhang the
    // page, is shown from the texture itself.
    Sprite *AddTexture(Texture &textureToAdd);
    // What comes from now on goes on a new page.
    void AddNewTextureAtlas();
    void Dispose();

private:
    Vector2Int FindPlace(const Vector2Int &size);
    Sprite *Keep(Texture &texture, const Vector2Int &place, const Vector2Int &size);

    const Vector2Int pageSize;
    std::vector<Owned<Texture2D>> atlases;
    std::vector<Owned<Sprite>> sprites;
    // Of the newest one on the last page.
    RectInt lastPlace;
};

// The emoji of a bundle that has a picture for each, named by its code.
class EmojiTextureAtlas {
public:
    explicit EmojiTextureAtlas(const std::string &assetBundleName);

    // None for a code without a picture.
    Sprite *GetEmojiSprite(const std::string &code);

private:
    RuntimeTextureAtlas atlas{256, 256};
    Ref<AssetBundle> assetBundle;
    std::map<std::string, Ref<Sprite>> sprites;
};

}
