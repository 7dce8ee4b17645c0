#pragma once

#include "Hostside/Scene/Component.h"

namespace Norvex {
class SoundDefinition;
}

namespace LevelEditor {

// Stands in for a `PlaySoundAnimationEvent` where the workbench shows the game's objects: their animations find what
// they call, and nothing is heard.
class NullPlayDefinition final : public Component {
public:
    void PlayDefinition(Ref<Norvex::SoundDefinition> definition) {}
    static void Describe(TypeDescription<NullPlayDefinition> type);
};

}
