#pragma once

#include "Game/Themes/StoreThemeData.h"

namespace Tarrowby {

// What the shop's parts wear in a season. Without a theme, or where it has no such picture, there is none.
Sprite *PrizeShopSprite(const PrizeShopThemeData *theme, PrizeShopSpriteId id);
// Of the theme, or else the usual one, unless that is empty.
void RegisterPrizeShopAtlas(const PrizeShopThemeData *theme, const WeakReference &usual);

}
