#pragma once

#include "Game/Map/Objects/LevelButton.h"

namespace Tarrowby {

// A level's button on the main map.
class DefaultIslandButton final : public LevelButton {
public:
    static void Describe(TypeDescription<DefaultIslandButton> type);
};

}
