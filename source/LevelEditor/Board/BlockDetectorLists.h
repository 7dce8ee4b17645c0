#pragma once

#include "Engine/UI/Desktop/IconListItem.h"

namespace MatchGame {
class BlockDetector;
}

// Lists of the block detectors that can be goals: primary goals are the level's own, secondary goals come out of
// containers. The settings of a detector's first element decide in which lists it is. Each item's data is a
// Ref<BlockDetector>.
namespace LevelEditor::BlockDetectorLists {

const std::shared_ptr<Norvex::IconList> &Get(bool isPrimary);
// Null if the list has no such detector.
MatchGame::BlockDetector *Find(std::string_view name, bool isPrimary);
// The icon of the detector's first element; if it has none, the detector's own icon.
Sprite *IconOf(const MatchGame::BlockDetector &detector);
// Clears the lists, since their assets may have been unloaded. They are created again at their next use.
void Reset();

}
