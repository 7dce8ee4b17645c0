/*
 * Keeps the list of added achievements and tells the game of their start, change and end through
 * events. An achievement's record in the player's state is made before its started event, because
 * AchievementModelManager looks it up while handling that event. Whether an achievement already
 * runs is decided by display name, while records and removals go by id. When the player's state is
 * loaded anew, the whole list is ended and started again on the new records.
 */
#include "Game/Achievements/AchievementService.h"

#include "Game/Achievements/AchievementEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

AchievementService::AchievementService(IAchievementState &state) : state(state) {
    state.OnBeginLoad().Add(Delegate(this, &AchievementService::OnStateBeginLoad));
}

// --- Starting and ending ---

void AchievementService::Add(const Model &model) {
    if (!IsValid(model.get())) {
        Services::GetLogger<AchievementService>().Error(
            "Invalid Achievement Model could not be added for name:{0} id:{1}", model ? model->DisplayName() : "",
            model ? model->Id() : "");
        return;
    }
    // The name decides, not the id. While jar_1 runs under the name "Jar", adding jar_2 with the
    // same name stores nothing and makes no record; it only sends an updated event with jar_2.
    if (IsActive(model->DisplayName())) {
        // Updates the stored entry, too: when the player's state is replaced, the models are made anew from these
        // entries.
        const auto stored = std::ranges::find_if(config, [&](const Model &entry) {
            return entry->Id() == model->Id() && entry->DisplayName() == model->DisplayName();
        });
        if (stored != config.end())
            *stored = model;
        return DispatchUpdated(model);
    }
    config.push_back(model);
    // Must come before the started event, or the model manager would find no record and make no
    // model.
    EnsureState(*model);
    DispatchStarted(model);
}

// Makes sure that there is a usable record and leaves an existing one alone, so progress survives
// a restart of the achievement.
void AchievementService::EnsureState(const IAchievementModel &model) {
    if (state.Get(model.Id()))
        return;
    // Get may find nothing although something is still stored under the id. That remainder is
    // cleared first, so the new record doesn't share its id with an old one.
    if (state.RemoveId(model.Id())) {
        Services::GetLogger<AchievementService>().Warn(
            "Removed old, invalid state for Achievement Model name:{0} id:{1}", model.DisplayName(), model.Id());
    }
    state.CreateNew(&model);
}

void AchievementService::Remove(std::string_view id) {
    const auto found = std::ranges::find(config, id, &IAchievementModel::Id);
    // Passes a copy of the shared pointer. A reference into config would be left dangling when the
    // other overload erases that element and then goes on using the model.
    if (found != config.end())
        Remove(Model(*found));
}

// Works for an entry that was never added, too: nothing is erased, but the ended event may still
// be sent.
void AchievementService::Remove(const Model &model) {
    const auto found = std::ranges::find(config, model->Id(), &IAchievementModel::Id);
    if (found != config.end())
        config.erase(found);
    // Checked after the erasure, so the removed entry no longer counts. If another achievement of
    // the same name is still active, no ended event is sent.
    if (!IsActive(model->DisplayName()))
        DispatchFinished(model);
}

// --- Looking up ---

AchievementService::Model AchievementService::GetActive(std::string_view name) const {
    // If several active entries share the name, the one added first wins. An entry that is stored
    // but no longer active isn't found.
    const auto found = std::ranges::find_if(
        config, [&](const Model &model) { return model->IsActive() && model->DisplayName() == name; });
    return found == config.end() ? nullptr : *found;
}

std::vector<AchievementService::Model>
AchievementService::GetActive(const std::function<bool(const IAchievementModel &)> &fits) const {
    // Filters a copy, so the caller may add or remove achievements while going through the result.
    // An empty function lets all active entries pass.
    std::vector<Model> found = config;
    std::erase_if(found, [&](const Model &model) { return !model->IsActive() || (fits && !fits(*model)); });
    return found;
}

AchievementService::StateData AchievementService::FindState(std::string_view id) const {
    const std::vector<StateData> found = FindStates(id);
    return found.empty() ? nullptr : found.front();
}

std::vector<AchievementService::StateData> AchievementService::FindStates(std::string_view id) const {
    return FindStates([id](const IAchievementStateData &data) { return data.Id() == id; });
}

std::vector<AchievementService::StateData>
AchievementService::FindStates(const std::function<bool(const IAchievementStateData &)> &fits) const {
    // Looks at the player's records and not at config, so it also finds those of achievements that
    // are no longer configured.
    std::vector<StateData> found = state.Items();
    std::erase_if(found, [&](const StateData &data) { return fits && !fits(*data); });
    return found;
}

std::map<std::string, std::vector<AchievementService::Model>> AchievementService::GetConfigGroupedByName() const {
    std::map<std::string, std::vector<Model>> groups;
    for (const Model &model : config)
        groups[model->DisplayName()].push_back(model);
    return groups;
}

std::map<std::string, std::vector<AchievementService::StateData>> AchievementService::GetAllGroupedByName() const {
    std::map<std::string, std::vector<StateData>> groups;
    // Unlike GetConfigGroupedByName, this covers each record in the player's state, whether or not
    // its achievement is in the list.
    for (const StateData &data : state.Items())
        groups[data->Name()].push_back(data);
    return groups;
}

bool AchievementService::IsValid(const IAchievementModel *model) {
    // Both are needed: the id is the key of the record, and the name decides whether the
    // achievement already runs.
    return model && !model->Id().empty() && !model->DisplayName().empty();
}

// --- Events ---

template <typename Event>
static void TellOf(const AchievementService::Model &model) {
    Services::Event()->Dispatch(Event(model));
}

void AchievementService::DispatchStarted(const Model &model) { TellOf<AchievementStartedEvent>(model); }
void AchievementService::DispatchUpdated(const Model &model) { TellOf<AchievementUpdatedEvent>(model); }
void AchievementService::DispatchFinished(const Model &model) { TellOf<AchievementEndedEvent>(model); }

// --- When the player's state is replaced ---

// The models must not go on with the previous player's records. They begin anew once the whole state is there.
void AchievementService::OnStateBeginLoad() {
    // Subscribed only for the time of a load, so that a state change without one doesn't restart
    // the achievements. RestartAll ends the subscription.
    handlers.Add<FinishUserStateChangeEvent>(this, &AchievementService::RestartAll);
}

void AchievementService::RestartAll() {
    handlers.Remove();
    // The loops go over a copy, since listeners to the events may call Add or Remove and so change
    // config.
    const std::vector<Model> running = config;
    // All are ended before any is started. Otherwise the model manager would still have a model
    // under the same id, answer the started event with a mere update and keep the model bound to
    // the old record.
    for (const Model &model : running)
        DispatchFinished(model);
    for (const Model &model : running) {
        // The loaded state may belong to a player who never had this achievement, so the record
        // may have to be made first.
        EnsureState(*model);
        DispatchStarted(model);
    }
}

void AchievementService::Describe(TypeDescription<AchievementService> type) { type.Constructor<IAchievementState &>(); }
DESCRIBED_TYPE(AchievementService, "Tarrowby.AchievementService")

}
