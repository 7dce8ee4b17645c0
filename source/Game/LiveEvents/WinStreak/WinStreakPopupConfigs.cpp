/*
 * Lets the popup of a streak count as valid only while its event can be found by ID, is a win
 * streak and has a list of tiers. A missing event service makes it invalid too.
 */
#include "Game/LiveEvents/WinStreak/WinStreakPopupConfigs.h"

#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool WinStreakPopupConfig::Valid() const {
    const ServiceRef<IEventModelManager> events;
    const auto streak = events ? dynamic_cast<const IWinStreakEventModel *>(events->GetEventById(ID)) : nullptr;
    return streak && streak->Tiers();
}

void WinStreakPopupConfig::Describe(TypeDescription<WinStreakPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&WinStreakPopupConfig::ShowProgressAnimation>();
}
DESCRIBED_EVENT_POPUP(WinStreakPopupConfig)

}
