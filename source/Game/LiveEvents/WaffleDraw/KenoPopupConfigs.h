/*
 * Defines what the event's popups are opened with. Each config is bound to one canvas view type,
 * and the ones that need no data of their own are plain aliases.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"

#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

struct KenoJackpotPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_JACKPOT_POPUP> {
    static void Describe(TypeDescription<KenoJackpotPopupConfig> type);

    std::vector<Kelvane::LeaderboardsSdk::LeaderboardEntry> JackpotWinners;
    /* Kept apart from the winners, so the local player can take the first icon even if the list
       lacks them. */
    bool WonJackpot = false;
};

struct KenoCardResultsPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_CARD_RESULTS_POPUP> {
    static void Describe(TypeDescription<KenoCardResultsPopupConfig> type);

    /* Null until the opener sets it, which must happen before display, since the results popup
       dereferences it. */
    std::shared_ptr<const IKenoGemModel::ScoredCard> ScoredCard;
};

using KenoStartPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_START_POPUP>;
using KenoMainPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_MAIN_POPUP>;
using KenoInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_INFO_POPUP>;
using KenoDrawingPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_DRAWING_POPUP>;
using KenoEventResultsPopupConfig = PlainEventPopupConfig<CanvasViewType::KENO_EVENT_RESULTS_POPUP>;

}
