#include "Game/EventKit/Quests/PaidSeasons.h"

namespace Tarrowby {

using Norvex::QuestModelState;

static int32_t PaidAhead(const BaseTBQuestModel &season) {
    return gs::data::Lenient<int32_t>(season.StateObject(), PaidSeasons::PAID_AHEAD).value_or(0);
}

// Its feature may not be ready yet when the payment arrives.
static bool IsRunning(const BaseTBQuestModel &season) {
    const QuestModelState state = season.State();
    return season.TimeLeft() > 0 && (state == QuestModelState::InProgress || state == QuestModelState::AbleToComplete ||
                                     state == QuestModelState::RewardsGranted);
}

bool PaidSeasons::TakeUp(BaseTBQuestModel &season) {
    const auto tokens = season.GetStateData<int32_t>(TOKEN, 0);
    if (IsRunning(season) && tokens <= 1)
        return true;
    season.StateObject().Set(PAID_AHEAD, PaidAhead(season) + 1);
    season.SetStateData(TOKEN, std::max(tokens - 1, 0));
    return false;
}

void PaidSeasons::Open(BaseTBQuestModel &season) {
    const int32_t ahead = PaidAhead(season);
    if (ahead < 1)
        return;
    season.StateObject().Set(PAID_AHEAD, ahead - 1);
    season.SetStateData(TOKEN, 1);
}

}
