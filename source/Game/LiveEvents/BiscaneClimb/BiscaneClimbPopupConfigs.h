/*
 * Declares configs of the climb's popups, each tied to its canvas view type by a template
 * argument; the start popup also carries the source of its flow, which is Badge unless set.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

struct BiscaneClimbStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_START_POPUP> {
    enum class UiFlowSource : int32_t { Badge, MapProgressEvent };

    UiFlowSource GetUiFlowSource() const { return uiFlowSource; }
    static void Describe(TypeDescription<BiscaneClimbStartPopupConfig> type);

    UiFlowSource uiFlowSource = UiFlowSource::Badge;
};

using BiscaneClimbChampionAdPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_CHAMPION_AD_POPUP>;
using BiscaneClimbInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_INFO_POPUP>;

}
