/*
 * Provides a popup configuration that differs from the basic PopupConfig only in its view type,
 * LIVES_ARE_FULL, which the constructor sets.
 */
#include "Game/UI/LivesAreFullPopupConfig.h"

#include "Foundation/Describe.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

LivesAreFullPopupConfig::LivesAreFullPopupConfig() { type = CanvasViewType::LIVES_ARE_FULL; }

void LivesAreFullPopupConfig::Describe(TypeDescription<LivesAreFullPopupConfig> type) {
    type.Base<Norvex::PopupConfig>();
}

DESCRIBED_TYPE(LivesAreFullPopupConfig, "Tarrowby.LivesAreFullPopupConfig")

}
