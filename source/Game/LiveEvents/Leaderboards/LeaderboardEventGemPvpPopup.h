#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventPopupConfigs.h"

namespace Tarrowby {

// The base class of a ranking's popups. They open only for events with a LeaderboardEventGemPvpModel.
template <std::derived_from<EventPopupConfig> TConfig>
class LeaderboardEventGemPvpPopup : public EventPopupOf<LeaderboardEventGemPvpModel, TConfig>, public IPopUpDataSource {
public:
    static void Describe(TypeDescription<LeaderboardEventGemPvpPopup> type) {
        type.template Base<EventPopupOf<LeaderboardEventGemPvpModel, TConfig>>();
    }
};

}
