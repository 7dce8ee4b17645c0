#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

namespace Tarrowby {

using LeaderboardEventGemPvpStartPopupConfig = PlainEventPopupConfig<CanvasViewType::LEADERBOARD_EVENT_GEM_PVP_START>;
using LeaderboardEventGemPvpInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::LEADERBOARD_EVENT_GEM_PVP_INFO>;
using LeaderboardEventGemPvpMainPopupConfig = PlainEventPopupConfig<CanvasViewType::LEADERBOARD_EVENT_GEM_PVP_MAIN>;

}
