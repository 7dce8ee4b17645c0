#pragma once

#include "Engine/UI/Desktop/IconListItem.h"

namespace MatchGame {
class BlockDetector;
}

// What can be a goal, by the first element that counts for it: a primary one is the level's own, a secondary one comes
// out of containers. The lists are made when they are first asked for. Each item has its BlockDetector as its data, in
// a Ref.
namespace LevelEditor::BlockDetectorLists {

const std::shared_ptr<Norvex::IconList> &Get(bool isPrimary);
// None where the list has none of this name.
MatchGame::BlockDetector *Find(std::string_view name, bool isPrimary);
// That of the element, or else its own.
Sprite *IconOf(const MatchGame::BlockDetector &detector);
// The lists are made anew: what they hold may have been unloaded.
void Reset();

}
