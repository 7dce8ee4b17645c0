/*
 * Describes the class, so that code that looks up methods by name finds PlayDefinition, which does
 * nothing.
 */
#include "LevelEditor/MoveAI/NullPlayDefinition.h"

#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Describe.h"

namespace LevelEditor {

void NullPlayDefinition::Describe(TypeDescription<NullPlayDefinition> type) {
    type.Base<Component>().Methods<&NullPlayDefinition::PlayDefinition>();
}
DESCRIBED_TYPE(NullPlayDefinition, "LevelEditor.NullPlayDefinition")

}
