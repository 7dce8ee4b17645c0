/*
 * Gives each of the climb's popups its own configuration type, which ties it to one canvas view.
 * All but the start popup are aliases of the same template with a different view; the start popup
 * derives from it instead, since it also carries where its flow began.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct BiscaneClimbStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_START_POPUP> {
    enum class UiFlowSource : int32_t { Badge, MapProgressEvent };

    UiFlowSource GetUiFlowSource() const { return uiFlowSource; }
    static void Describe(TypeDescription<BiscaneClimbStartPopupConfig> type);

    /* Badge is the default, so a configuration that should report MapProgressEvent has to be given
       it explicitly. */
    UiFlowSource uiFlowSource = UiFlowSource::Badge;
};

using BiscaneClimbChampionAdPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_CHAMPION_AD_POPUP>;
using BiscaneClimbChampionLockedPopupConfig =
    PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_CHAMPION_LOCKED_POPUP>;
using BiscaneClimbChampionUnlockedPopupConfig =
    PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_CHAMPION_UNLOCKED_POPUP>;
using BiscaneClimbClaimRewardsPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_CLAIM_REWARDS_POPUP>;
using BiscaneClimbEndPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_END_POPUP>;
using BiscaneClimbFindingPlayersPopupConfig =
    PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_FINDING_PLAYERS_POPUP>;
using BiscaneClimbInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_INFO_POPUP>;
using BiscaneClimbMainPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_MAIN_POPUP>;

}
