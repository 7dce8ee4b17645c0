#pragma once

#include "Game/UI/Sprites/ISpriteService.h"

#include "Hostside/Canvas/Image.h"

// The pictures of teams, by the keys that the teams carry.
namespace Tarrowby::TeamIcons {

inline constexpr std::string_view Default = "Teams_Tex_Icon_01";

// Loads the picture with this key, and then calls onLoaded. Does nothing for an unknown or empty key.
void Load(const std::string &key, bool cacheAsset, Delegate<void(Sprite *)> onLoaded);
void Show(const Ref<Image> &icon, const std::string &key, bool cacheAsset = true);

}
