/*
 * Puts a player into an experiment's group when the game first asks for it, and reports the group
 * to analytics. Both storages take the same path: a stored group decides at once, a player past
 * the first level gets none, and otherwise a draw is stored and then reported. While attached,
 * they also report on an ExperimentCohortSendTrackingEvent, which covers groups that were stored
 * in an earlier run.
 */
#include "Game/Player/Experiments/ExperimentCohortStorage.h"

#include "Game/Events/TrackedEvents.h"
#include "Game/Player/User.h"

#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

namespace {

float DrawCohort() { return Randomizer(Randomizer::RandomSeed()).CreateFloat(); }

bool IsPastFirstLevel(const IStorageService *owner) {
    // An owner that isn't a BaseUser counts as not past the first level, so a group is still
    // drawn.
    const auto *const user = dynamic_cast<const BaseUser *>(owner);
    return user && user->UnlockedLevel() > 1;
}

void TellCohort(const std::string &testId, const std::string &groupId) {
    ABGroupEvent event;
    event.TestID = testId;
    event.GroupID = groupId;
    Services::Event()->Dispatch(event);
}

template <typename Storage>
void ListenForCohortTrigger(Storage &storage) {
    Services::Event()->AddEventHandler<ExperimentCohortSendTrackingEvent>(&storage, &Storage::SendTracking);
}
template <typename Storage>
void LeaveCohortTrigger(Storage &storage) {
    // Detaching copes with an event service that is already gone, whereas attaching needs one.
    if (const auto events = Services::Event())
        events->RemoveEventHandler<ExperimentCohortSendTrackingEvent>(&storage, &Storage::SendTracking);
}

}

// --- A test and a control group ---

void ExperimentCohortStorage::Attach() {
    StorageModule::Attach();
    ListenForCohortTrigger(*this);
}

void ExperimentCohortStorage::Detach() {
    StorageModule::Detach();
    LeaveCohortTrigger(*this);
}

bool ExperimentCohortStorage::ExperimentActive() {
    if (const auto stored = TryGetRelativeValue<int32_t>(userStateId))
        return *stored == Test;
    // Nothing is stored here, so the answer stays false without the player counting as Holdout.
    if (IsPastFirstLevel(Owner()))
        return false;
    // The draw also sets IsInControlGroup, so it must come before the next line reads it.
    const bool isInTestGroup = IsInExperimentGroup();
    SetRelativeValue(int32_t(isInTestGroup ? Test : IsInControlGroup ? Control : Holdout), userStateId);
    SendTracking();
    return isInTestGroup;
}

bool ExperimentCohortStorage::IsInExperimentGroup() {
    const float draw = DrawCohort();
    // With a probability of 0.1, a draw of 0.05 means test, 0.15 control and 0.5 neither.
    IsInControlGroup = draw >= cohortProbability && draw < std::min(2 * cohortProbability, 1.f);
    return draw < cohortProbability;
}

void ExperimentCohortStorage::SendTracking() {
    const auto stored = TryGetRelativeValue<int32_t>(userStateId);
    // Without a stored group the flag stays unset, so that a later call can still report.
    if (hasSentTracking || !stored)
        return;
    hasSentTracking = true;
    TellCohort(trackingId, *stored == Test ? "test" : *stored == Control ? "control" : "holdout");
}

void ExperimentCohortStorage::Describe(TypeDescription<ExperimentCohortStorage>) {}
DESCRIBED_TYPE(ExperimentCohortStorage, "Tarrowby.ExperimentCohortStorage")

// --- Several groups ---

void ExperimentMultiCohortStorage::Attach() {
    StorageModule::Attach();
    ListenForCohortTrigger(*this);
}

void ExperimentMultiCohortStorage::Detach() {
    StorageModule::Detach();
    LeaveCohortTrigger(*this);
}

bool ExperimentMultiCohortStorage::IsGroupActive(const std::string &groupId) {
    // The stored name counts even if cohorts no longer lists it.
    if (const std::string stored = Group(); !stored.empty())
        return stored == groupId;
    if (IsPastFirstLevel(Owner()))
        return false;
    // Whichever group the caller asks about, the draw is among all of them. With A from 0 to 0.3
    // and B from 0.3 to 0.6, a draw of 0.3 stores B, and a question about A gets false.
    const float draw = DrawCohort();
    const auto chosen = std::ranges::find_if(cohorts, [&](const CohortDefinition &cohort) {
        return cohort.cohortRangeStart <= draw && draw < cohort.cohortRangeEnd;
    });
    if (chosen == cohorts.end())
        return false;
    SetRelativeValue(chosen->groupId, userStateId);
    // SendTracking reads the group back from the dictionary, so it has to be stored first.
    SendTracking();
    return chosen->groupId == groupId;
}

void ExperimentMultiCohortStorage::SendTracking() {
    const std::string stored = Group();
    if (hasSentTracking || stored.empty())
        return;
    hasSentTracking = true;
    TellCohort(trackingId, stored);
}

void ExperimentMultiCohortStorage::Describe(TypeDescription<ExperimentMultiCohortStorage>) {}
DESCRIBED_TYPE(ExperimentMultiCohortStorage, "Tarrowby.ExperimentMultiCohortStorage")

}
