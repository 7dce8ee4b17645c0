/*
 * Copies pictures into shared pages and makes a sprite for each; on top of this, it serves emoji
 * from a bundle by their code. AddTexture asks FindPlace for a spot beside or above the newest
 * picture, copies the pixels to the last page, and has Keep create and own the sprite. Earlier
 * pages are not filled any further.
 */
#include "Engine/UI/Pictures/RuntimeTextureAtlas.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"

#include <cctype>

namespace Norvex {

RuntimeTextureAtlas::RuntimeTextureAtlas(int width, int height) : pageSize(width, height) { AddNewTextureAtlas(); }

void RuntimeTextureAtlas::AddNewTextureAtlas() {
    atlases.push_back(Texture2D::Create(pageSize.x, pageSize.y));
    // An empty place at the origin makes FindPlace put the first picture of the page at 0, 0.
    lastPlace = {};
}

void RuntimeTextureAtlas::Dispose() {
    // The sprites go first, as they refer to the pages.
    sprites.clear();
    atlases.clear();
}

Sprite *RuntimeTextureAtlas::AddTexture(Texture &textureToAdd) {
    const auto *source = dynamic_cast<const Texture2D *>(&textureToAdd);
    const Vector2Int size = textureToAdd.Size();
    if (!source || atlases.empty() || size.x > pageSize.x || size.y > pageSize.y)
        return Keep(textureToAdd, {}, size);
    const Vector2Int place = FindPlace(size);
    // FindPlace checks only the width when it stays in the row, so a taller picture can still
    // stick out at the top. On a page 256 high, a row at 200 has no room for a height of 60.
    if (place.y + size.y > pageSize.y)
        return Keep(textureToAdd, {}, size);

    // Read only after FindPlace, which may have added a page.
    Texture2D &page = *atlases.back();
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            page.SetPixel(place.x + x, place.y + y, source->GetPixel(x, y));
    // Without this, the pixels that were set would not reach the graphics card.
    page.Apply();
    lastPlace = {place, size};
    return Keep(page, place, size);
}

// On a page of 256 by 256, pictures of 100 by 100 go to (0, 0), (100, 0), (0, 100) and (100, 100).
// The fifth begins a new page.
Vector2Int RuntimeTextureAtlas::FindPlace(const Vector2Int &size) {
    if (lastPlace.XMax() + size.x <= pageSize.x)
        return {lastPlace.XMax(), lastPlace.YMin()};
    if (lastPlace.YMax() + size.y > pageSize.y)
        AddNewTextureAtlas();
    return {0, lastPlace.YMax()};
}

Sprite *RuntimeTextureAtlas::Keep(Texture &texture, const Vector2Int &place, const Vector2Int &size) {
    constexpr float pixelsPerUnit = 100;
    // The vector owns the sprites through pointers, so those handed out stay valid when it grows.
    return sprites.emplace_back(Sprite::Create(&texture, {place, size}, {0.5f, 0.5f}, pixelsPerUnit)).get();
}

EmojiTextureAtlas::EmojiTextureAtlas(const std::string &assetBundleName)
    : assetBundle(Services::Asset()->GetBundleSync(assetBundleName)) {}

Sprite *EmojiTextureAtlas::GetEmojiSprite(const std::string &code) {
    if (const auto known = sprites.find(code); known != sprites.end())
        return known->second.Get();
    // Codes come from other players' messages, so they must not lead to files outside the bundle.
    const auto isOfCode = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    if (!assetBundle || !std::ranges::all_of(code, isOfCode))
        return nullptr;
    const std::string identifier = assetBundle->Name() + '/' + code;
    if (!ContentLoader::Current().HasAsset(identifier))
        return nullptr;
    const auto *picture = dynamic_cast<const Sprite *>(assetBundle->LoadAsset(identifier, Type::Of<Sprite>()));
    if (!picture || !picture->Texture())
        return nullptr;
    // Only successes are remembered; a code without a picture is looked up again at each call.
    return (sprites[code] = atlas.AddTexture(*picture->Texture())).Get();
}

}
