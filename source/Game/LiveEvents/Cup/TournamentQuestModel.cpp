/*
 * Keeps the cup's news for the player across sessions, reads the cup's settings and pays its
 * league rewards. Initialize restores the saved news. Other code changes the public news struct
 * and calls KeepNews to store it, and FinalizeTournamentData clears both the struct and the stored
 * copy. EventUiFlow picks the flow for the current news. Rewards are looked up by a prefix and a
 * league rank, then paid under a name made from the prefix and the race.
 */
#include "Game/LiveEvents/Cup/TournamentQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Cup/TournamentUIFlows.h"
#include "Game/Player/EventRecords/Tournaments.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

void TournamentQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                      QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    // The reset comes first so that a repeated Initialize can't mix old news with restored values.
    // Fields that KeepNews doesn't store, such as IsTold and WaitsForRace, start from their
    // defaults.
    news = {};
    if (const auto kept = GetStateData<Dictionary>(LEAGUE_NEWS, nullptr)) {
        news.TournamentStatus = Lenient<std::string>(kept, "status").value_or(news.TournamentStatus);
        news.CurPVPEventId = Lenient<std::string>(kept, "race").value_or("");
        news.Position = Lenient<int32_t>(kept, "position").value_or(0);
        news.PromoteCountDelta = Lenient<int32_t>(kept, "risen").value_or(0);
        news.DemoteCountDelta = Lenient<int32_t>(kept, "fallen").value_or(0);
    }
}

void TournamentQuestModel::KeepNews() {
    // Initialize reads these same five keys, so a key has to be renamed in both places.
    SetStateData(LEAGUE_NEWS, Dictionary{{"status", news.TournamentStatus},
                                         {"race", news.CurPVPEventId},
                                         {"position", news.Position},
                                         {"risen", news.PromoteCountDelta},
                                         {"fallen", news.DemoteCountDelta}});
}

void TournamentQuestModel::FinalizeTournamentData() {
    news = {};
    // Writes only if something is stored, so a cup without news causes no change to its state.
    if (GetStateData<Dictionary>(LEAGUE_NEWS, nullptr))
        SetStateData(LEAGUE_NEWS, Value());
}

std::vector<std::string> TournamentQuestModel::PvpEvents() const {
    std::vector<std::string> ids;
    const List list = ConfigData<List>(PVP_EVENTS, List());
    // A missing setting may give a null list, which is replaced by an empty one. Entries that
    // aren't text are skipped.
    for (const Value &id : list ? list : List())
        if (id.IsText())
            ids.emplace_back(id.AsText());
    return ids;
}

bool TournamentQuestModel::IsLastPvpEvent(std::string_view pvpEventId) const {
    // LastPvpEvent is empty if the setting is missing, so without the first test an empty id would
    // count as the last race.
    return !pvpEventId.empty() && pvpEventId == LastPvpEvent();
}

void TournamentQuestModel::GrantTournamentReward(std::string_view objPrefix, int32_t leagueRank,
                                                 std::string_view race) {
    // Prefix "bonus_" and rank 1 give the key "bonus_1". The entry is either one reward or a list
    // of them. A missing entry is no dictionary, so the loop skips it and Pay gets an empty list.
    const Value entry =
        ValueAt(ConfigData<Dictionary>(REWARD_DICT, nullptr), std::string(objPrefix) + ToText(leagueRank));
    RewardModels rewards;
    for (const Value &item : entry.IsList() ? entry.AsList() : List{entry}) {
        if (!item.IsDictionary())
            continue;
        // A reward that can't be read is logged and left out, and the others are still paid.
        try {
            RewardModel reward;
            reward.FromObject(item);
            rewards.push_back(std::move(reward));
        } catch (...) {
            CaughtExceptionLogger::Error<TournamentQuestModel>();
        }
    }
    // The name has the race but not the rank: "bonus_" and "crownRace-1" give "bonus_crownRace-1"
    // in whatever league the player is.
    Pay(std::string(objPrefix).append(race), rewards);
}

void TournamentQuestModel::Complete() {
    // The quest is completed before the event goes out, so that listeners don't run ahead of it.
    questManager().ForceComplete(Id());
    TournamentEventShowEndFlow ended;
    ended.EventId = Id();
    Services::Event()->Dispatch(ended);
}

// --- Screens ---

IUIFlow *TournamentQuestModel::EventUiFlow() const {
    if (news.TournamentStatus == Tournaments::STATUS_ENCOURAGE)
        return GetComponent<ITournamentEventEncourageUIFlow>();
    return GetComponent<ITournamentEventProgressUIFlow>();
}

SceneObject *TournamentQuestModel::GetLeagueBanner(ScreenOrientation orientation) const {
    const bool isLandscape =
        orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
    return (isLandscape ? tournamentLeagueBannerLandscapeTemplate : tournamentLeagueBannerTemplate).Get();
}

void TournamentQuestModel::Describe(TypeDescription<TournamentQuestModel> type) {
    type.Base<BaseTBQuestModel>()
        .Fields<&TournamentQuestModel::tournamentLeagueBannerTemplate,
                &TournamentQuestModel::tournamentLeagueBannerLandscapeTemplate>()
        .Mark(EventSettings()
                  .Has<List>("PVPEvents")
                  .Has<Dictionary>("rewardsDict", EventSettings().Has<Value>("*", RewardSettings()))
                  .Has<std::string>("lastPVPEvent", "nextId"));
}
DESCRIBED_TYPE(TournamentQuestModel, "Tarrowby.TournamentQuestModel")

}
