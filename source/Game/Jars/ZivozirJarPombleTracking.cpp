/*
 * Turns the state of a jar model into analytics events. A start event names the shelf being
 * filled, while updates carry the ids and indices of the jars on the shelf last reached. The
 * getters narrow the model through one shared cast and fall back to a default when it is of
 * another type. The class adds no fields, so what it reports is read from the model at the time of
 * the call.
 */
#include "Game/Jars/ZivozirJarPombleTracking.h"

#include "Game/Jars/ZivozirJarPombleModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// Gives null for a model of another type, so callers check the result before using it.
static const ZivozirJarPombleModel *JarsOf(const IAchievementModel &model) {
    return dynamic_cast<const ZivozirJarPombleModel *>(&model);
}

static std::string ShelfId(int32_t shelf) { return Format("shelf_{0}", shelf); }

std::string ZivozirJarPombleTracking::GetEventId(const IAchievementModel &model) const {
    const auto jars = JarsOf(model);
    // The start time keeps runs with the same id apart: id "jars" and start time 500 give
    // "jars_500".
    return jars ? Format("{0}_{1}", jars->Id(), jars->StartTime()) : BaseAchievementTracking::GetEventId(model);
}

std::optional<std::string> ZivozirJarPombleTracking::GetSubEventId(const IAchievementModel &model) const {
    const auto jars = JarsOf(model);
    return jars ? std::optional(ShelfId(jars->CurrentTier())) : std::nullopt;
}

int32_t ZivozirJarPombleTracking::GetRequiredQuantity(const IAchievementModel &model) const {
    const auto jars = JarsOf(model);
    return jars ? jars->JarsPerShelf() : 0;
}

std::optional<int32_t> ZivozirJarPombleTracking::GetCurrentQuantity(const IAchievementModel &model) const {
    const auto jars = JarsOf(model);
    // Returning early for an empty shelf size also keeps the remainder below from dividing by
    // zero.
    if (!jars || jars->JarsCompleted() == 0 || jars->JarsPerShelf() == 0)
        return 0;
    const int32_t onShelf = jars->JarsCompleted() % jars->JarsPerShelf();
    // A remainder of 0 here means a shelf just filled, not an empty one. With 5 jars per shelf, 7
    // jars give 2 and 10 give 5.
    return onShelf == 0 ? jars->JarsPerShelf() : onShelf;
}

std::map<std::string, std::string> ZivozirJarPombleTracking::GetData(const IAchievementModel &model) const {
    std::map<std::string, std::string> data;
    const auto jars = JarsOf(model);
    if (!jars)
        return data;
    const auto &collected = jars->CollectedJars();
    const size_t count = std::min(size_t(GetCurrentQuantity(model).value_or(0)), collected.size());
    // Walks the last count entries, oldest first. With 7 collected and 2 on the shelf, "jar_0" is
    // entry 5 and "jar_1" is entry 6.
    for (size_t i = 0; i < count; ++i)
        data[Format("jar_{0}", i)] = ToText(collected[collected.size() - count + i]->index);
    return data;
}

std::string ZivozirJarPombleTracking::ProgressTier(const IAchievementModel &model) const {
    const auto jars = JarsOf(model);
    // Taking off 1 keeps the jar that fills a shelf on that shelf. With 5 per shelf, 5 jars give 4
    // / 5 = 0 and so "shelf_1", while 6 jars give "shelf_2".
    const int32_t before = jars ? jars->JarsCompleted() - 1 : 0;
    const int32_t perShelf = jars ? jars->JarsPerShelf() : 0;
    return ShelfId((perShelf == 0 ? 0 : std::max(0, before / perShelf)) + 1);
}

void ZivozirJarPombleTracking::TrackStart(IAchievementModel &model) {
    AchievementStartEvent event;
    event.EventId = GetEventId(model);
    event.SubEventId = GetSubEventId(model);
    event.TaskRequiredQuantity = GetRequiredQuantity(model);
    // Set to 0 directly, as GetCurrentQuantity would still report the shelf just filled as full.
    event.TaskCurrentQuantity = 0;
    event.CompletionRate = std::nullopt;
    Norvex::Services::Event()->Dispatch(event);
}

void ZivozirJarPombleTracking::TrackProgress(IAchievementModel &model) {
    AchievementUpdateEvent event;
    Fill(event, model);
    // Assigned after Fill, so these values replace whatever it wrote.
    event.TaskId = GetTaskId(model);
    event.SubEventId = ProgressTier(model);
    event.Data = GetData(model);
    Norvex::Services::Event()->Dispatch(event);
}

void ZivozirJarPombleTracking::TrackProgress(IAchievementModel &model, bool isHighScore, bool isResults) {
    const auto jars = JarsOf(model);
    if (!jars || !(isHighScore || isResults))
        return TrackProgress(model);
    AchievementUpdateEvent event;
    Fill(event, model);
    // If both flags are set, the high score decides the task id, yet the shelf below is still set
    // for the results.
    event.TaskId = std::string(isHighScore ? HIGH_SCORE_TASK_ID : RESULTS_TASK_ID);
    if (isResults)
        event.SubEventId = ShelfId(jars->CurrentTier() - 1);
    // Carries the total of full jars over all shelves, not a fraction.
    event.CompletionRate = jars->JarsCompleted();
    event.Data = GetData(model);
    Norvex::Services::Event()->Dispatch(event);
}

void ZivozirJarPombleTracking::Describe(TypeDescription<ZivozirJarPombleTracking> type) {
    type.Base<BaseAchievementTracking>();
}
DESCRIBED_TYPE(ZivozirJarPombleTracking, "Tarrowby.ZivozirJarPombleTracking")

}
