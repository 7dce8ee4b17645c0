#include "Game/EventKit/Quests/PaidSeasons.h"

#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using Norvex::QuestModelState, Norvex::UntypedDictionaryHelper;

static int32_t PaidAhead(std::string_view seasonId) {
    const Dictionary all = Norvex::ServiceRef<BaseUser>()->StateData();
    return gs::data::Lenient<int32_t>(gs::data::DictionaryAt(all, PaidSeasons::PAID_AHEAD), seasonId).value_or(0);
}

// Its feature may not be ready yet when the payment arrives.
static bool IsRunning(const BaseTBQuestModel &season) {
    const QuestModelState state = season.State();
    return season.TimeLeft() > 0 && (state == QuestModelState::InProgress || state == QuestModelState::AbleToComplete ||
                                     state == QuestModelState::RewardsGranted);
}

void PaidSeasons::Keep(std::string_view seasonId, int32_t tokens) {
    const Dictionary all = Norvex::ServiceRef<BaseUser>()->StateData();
    UntypedDictionaryHelper::GetSubDictionary(all, PAID_AHEAD, true).Set(seasonId, PaidAhead(seasonId) + tokens);
}

bool PaidSeasons::TakeUp(BaseTBQuestModel &season) {
    const auto tokens = season.GetStateData<int32_t>(TOKEN, 0);
    if (IsRunning(season) && tokens <= 1)
        return true;
    Keep(season.Id(), 1);
    season.SetStateData(TOKEN, std::max(tokens - 1, 0));
    return false;
}

void PaidSeasons::Open(BaseTBQuestModel &season) {
    if (PaidAhead(season.Id()) < 1)
        return;
    Keep(season.Id(), -1);
    season.SetStateData(TOKEN, 1);
}

void PaidSeasons::GoOn(BaseTBQuestModel &season) {
    WhenTimeIsKnown({&season, [&season](TimeSpan) {
                         if (IsRunning(season) && season.GetStateData<int32_t>(TOKEN, 0) < 1)
                             Open(season);
                     }});
}

}
