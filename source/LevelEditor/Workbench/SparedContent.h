#pragma once

#include <string_view>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

// Unloads the game's content, so that a new game begins with fresh assets. An asset stays if it lies in one of the
// folders, isn't saved yet, or is used by the scene object `users` or by another asset that stays.
void UnloadContentExcept(const Hostside::SceneObject &users, const std::vector<std::string_view> &folders);

}
