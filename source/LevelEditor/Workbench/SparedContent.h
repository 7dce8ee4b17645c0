#pragma once

#include <string_view>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

// Unloads the game's content, so that a new game begins with fresh assets. Some assets stay: all that the users refer
// to, directly or through other assets, all in these folders of the content, and all that hasn't been saved yet.
void UnloadContentExcept(const Hostside::SceneObject &users, const std::vector<std::string_view> &folders);

}
