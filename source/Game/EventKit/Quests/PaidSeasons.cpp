/*
 * Counts paid passes for each season id in one dictionary of the player's state, and moves them
 * between that count and the TOKEN in a season's own state. TakeUp adds a pass to the count when
 * the season can't use it. GoOn waits for the servers' time and then takes one out through Open,
 * before it runs the caller's action. TellIfWaiting only reads the count.
 */
#include "Game/EventKit/Quests/PaidSeasons.h"

#include "Game/Player/User.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using Norvex::QuestModelState, Norvex::UntypedDictionaryHelper;

static int32_t PaidAhead(std::string_view seasonId) {
    const Dictionary all = Norvex::ServiceRef<BaseUser>()->StateData();
    // Can be negative: two devices may have opened a season each with the same pass.
    return std::max(0, Lenient<int32_t>(DictionaryAt(all, PaidSeasons::PAID_AHEAD), seasonId).value_or(0));
}

// Unlike IsActive, this doesn't ask for the feature's content, which may not be ready yet when the payment arrives.
static bool IsRunning(const BaseTBQuestModel &season) {
    const QuestModelState state = season.State();
    return season.TimeLeft() > 0 && (state == QuestModelState::InProgress || state == QuestModelState::AbleToComplete ||
                                     state == QuestModelState::RewardsGranted);
}

void PaidSeasons::Keep(std::string_view seasonId, int32_t tokens) {
    const Dictionary all = Norvex::ServiceRef<BaseUser>()->StateData();
    // Builds on the count as PaidAhead gives it, which is at least 0. So a stored -1 is forgotten
    // here: adding 1 token to it gives 1, not 0.
    UntypedDictionaryHelper::GetSubDictionary(all, PAID_AHEAD, true).Set(seasonId, PaidAhead(seasonId) + tokens);
}

bool PaidSeasons::IsWaiting(std::string_view seasonId) { return PaidAhead(seasonId) > 0; }

bool PaidSeasons::TakeUp(BaseTBQuestModel &season) {
    // The new pass is already in this number. 1 means that it is the only one and opens the
    // season; 2 means that the season was open before, so one goes to the count and TOKEN returns
    // to 1. If the season isn't running or the time isn't known, 1 becomes 0.
    const auto tokens = season.GetStateData<int32_t>(TOKEN, 0);
    if (ServersTime::IsKnown() && IsRunning(season) && tokens <= 1)
        return true;
    Keep(season.Id(), 1);
    season.SetStateData(TOKEN, std::max(tokens - 1, 0));
    return false;
}

bool PaidSeasons::TellIfWaiting(std::string_view seasonId) {
    if (!IsWaiting(seasonId))
        return false;
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "reward_season_pass";
    message->mainText = ServersTime::IsKnown() ? "season_pass_opens_next" : "season_pass_opens_online";
    message->affirmativeText = "ok";
    Norvex::Services::Popup()->DisplayImmediate(message);
    return true;
}

void PaidSeasons::Open(BaseTBQuestModel &season) {
    if (!IsWaiting(season.Id()))
        return;
    Keep(season.Id(), -1);
    season.SetStateData(TOKEN, 1);
}

void PaidSeasons::GoOn(BaseTBQuestModel &season, const Action &whenOpened) {
    WhenTimeIsKnown({&season, [&season, whenOpened](TimeSpan) {
                         // Checked only when the time is known, since the season may have ended or
                         // been opened while this was waiting. A TOKEN above 0 must stop it: Open
                         // would take a pass from the count and just set TOKEN to 1 again.
                         if (!IsWaiting(season.Id()) || !IsRunning(season) ||
                             season.GetStateData<int32_t>(TOKEN, 0) > 0)
                             return;
                         Open(season);
                         whenOpened();
                     }});
}

}
