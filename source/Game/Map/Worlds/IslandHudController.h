#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

struct IslandHudUnlockEvent;

// Takes the bottom of the map's HUD away while an island is unlocked, and brings it back with a flourish.
class IslandHudController final : public Component {
public:
    static void Describe(TypeDescription<IslandHudController> type);

protected:
    void OnCreated() override;

private:
    void OnIslandHudUnlockEvent(IslandHudUnlockEvent &event);

    Ref<ClipPlayer> _bottomHudAnimation;
    Ref<ClipPlayer> _unlockFxAnimation;
};

struct IslandCanvasTypeResolver {
    // For an unknown version, returns the first version's canvas and logs a warning.
    static int32_t GetIslandCanvasViewTypeForVersion(int32_t version);
};

}
