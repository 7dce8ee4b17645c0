#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// How much of the game is open.
class GameConfig : public Norvex::AbstractConfigRoot {
public:
    // The last episode of the main map that can be played.
    int32_t MaxEpisodes = 0;
    bool TutorialEnabled = false;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<GameConfig> type);
};

}
