#pragma once

#include <string_view>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

// Unloads the game's assets, so that a new game begins with fresh ones. Spares those in `folders`, unsaved ones, those
// that the object `users` uses, and all that these refer to.
void UnloadContentExcept(const Hostside::SceneObject &users, const std::vector<std::string_view> &folders);

}
