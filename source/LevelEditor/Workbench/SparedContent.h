#pragma once

#include <string_view>
#include <vector>

namespace Hostside {
class SceneObject;
}

namespace LevelEditor {

// Unloads the game's content, so that a new game begins with fresh assets. What the objects refer to stays, with all
// that this refers to in turn; and so do these folders of the content, and everything that hasn't been saved yet.
void UnloadContentExcept(const Hostside::SceneObject &users, const std::vector<std::string_view> &folders);

}
