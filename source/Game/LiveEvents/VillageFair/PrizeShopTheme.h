#pragma once

#include "Game/Themes/StoreThemeData.h"

namespace Tarrowby {

// The theme's picture for a part of the shop. Null without a theme, or if the theme has no such picture.
Sprite *PrizeShopSprite(const PrizeShopThemeData *theme, PrizeShopSpriteId id);
// Registers the theme's atlas, or 'usual' if there is no theme or the theme has no atlas. 'usual' may be empty.
void RegisterPrizeShopAtlas(const PrizeShopThemeData *theme, const WeakReference &usual);

}
