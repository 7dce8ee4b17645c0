#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventPopupConfigs.h"

namespace Tarrowby {

// The base of a ranking's popups. With any other event they don't open.
template <std::derived_from<EventPopupConfig> TConfig>
class LeaderboardEventGemPvpPopup : public BaseEventPopup<TConfig>, public IPopUpDataSource {
public:
    static void Describe(TypeDescription<LeaderboardEventGemPvpPopup> type) {
        type.template Base<BaseEventPopup<TConfig>>();
    }

protected:
    Norvex::IEventModel *GetEventById(const std::string &id) const override {
        return dynamic_cast<LeaderboardEventGemPvpModel *>(BaseEventPopup<TConfig>::GetEventById(id));
    }
    // None once the event has gone.
    LeaderboardEventGemPvpModel *EventModel() const {
        return dynamic_cast<LeaderboardEventGemPvpModel *>(this->Model());
    }
};

}
