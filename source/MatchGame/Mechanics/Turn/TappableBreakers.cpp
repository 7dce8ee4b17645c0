/*
 * Makes the listed kinds of blocks breakable by a tap, once, when the board is finalized with the
 * modifier on.
 */
#include "MatchGame/Mechanics/Turn/TappableBreakers.h"

#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void TappableBreakers::Finalize(Queue &) {
    if (!GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::TappableBreakers, Board()))
        return;
    for (const Ref<BlockDefinition> &kind : settings.blocks) {
        // The property belongs to the kind. Blocks already on the board may have cached their
        // properties, so their caches are reset after it is added.
        Board().AddProperty(IdOf(kind), Properties::Key::BreakableTap, 1);
        for (BlockModel *block : Board().GetBlocksWithName(IdOf(kind)))
            block->ResetCachedProperties();
    }
}

void TappableBreakersSettings::Describe(TypeDescription<TappableBreakersSettings> type) {
    type.Base<MechanicSettings>().Fields<&TappableBreakersSettings::blocks>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<TappableBreakers>, "MatchGame.TappableBreakersDefinition")

}
