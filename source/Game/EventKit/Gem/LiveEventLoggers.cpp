/*
 * Checks the live user events for two unexpected conditions and logs them as errors: several
 * active models of the same class, and models whose event is in the completed state. Each check
 * walks the manager's legacy models when a snapshot is requested. Once it has logged something,
 * its flag makes later snapshots return at once.
 */
#include "Game/EventKit/Gem/LiveEventLoggers.h"

#include "Game/EventKit/Gem/LegacyGemModel.h"
#include "Game/EventKit/Gem/TBGemModelManager.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using Norvex::CaughtExceptionLogger;
using Norvex::Services;

// Calls the action for each LegacyGemModel, in the manager's order.
template <typename F>
static void ForEachLegacyModel(F &&action) {
    const Norvex::ServiceRef<TBGemModelManager> events;
    // Without a manager there are no models to look at, so the action is not called.
    if (!events)
        return;
    for (const auto &[id, model] : events->Models())
        if (const auto *legacy = dynamic_cast<const LegacyGemModel *>(model.get()))
            action(*legacy);
}

std::string DuplicateGemModelDebugLogger::EventData(const LegacyGemModel &model) {
    const Kelvane::GemSdk::GemUserEvent &event = *model.GemUserEvent();
    // A missing definition or end date leaves its field empty.
    return Format("Id: {0}, T: {1}, S: {2}, E: {3}, P: {4}", model.Id(), event.Event ? event.Event->Id : "",
                  NameOf(event.State), event.EndsAt ? ToText(*event.EndsAt) : "", model.Progress());
}

void DuplicateGemModelDebugLogger::LogSnapshot() {
    if (alreadyLogged)
        return;
    // An exception is logged here and doesn't reach the caller, so a failed snapshot can't disturb
    // the game. If nothing was logged before it, the next snapshot tries again.
    try {
        std::map<std::string, List> modelsByClass;
        ForEachLegacyModel([&modelsByClass](const LegacyGemModel &model) {
            // Groups by the object's actual class, not by LegacyGemModel. Inactive models are left
            // out, so an ended event and its successor don't count as duplicates.
            if (model.IsActive())
                modelsByClass[Type::OfObject(model).FullName()].Add(EventData(model));
        });
        for (const auto &[name, events] : modelsByClass) {
            if (events.Count() < 2)
                continue;
            Services::GetLogger<DuplicateGemModelDebugLogger>().Error(Json::Stringify(events));
            // Setting the flag doesn't end the loop. With 2, 1 and 3 active models in three
            // classes, this snapshot logs two errors, one for each class with duplicates.
            alreadyLogged = true;
        }
    } catch (...) {
        CaughtExceptionLogger::Error<DuplicateGemModelDebugLogger>();
    }
}

void CompletedEventGemModelDebugLogger::LogSnapshot() {
    if (alreadyLogged)
        return;
    try {
        ForEachLegacyModel([this](const LegacyGemModel &model) {
            if (model.GemUserEvent()->State != GemUserEventState::Completed)
                return;
            Services::GetLogger<CompletedEventGemModelDebugLogger>().Error(EventData(model));
            alreadyLogged = true;
        });
    } catch (...) {
        CaughtExceptionLogger::Error<CompletedEventGemModelDebugLogger>();
    }
}

void DuplicateGemModelDebugLogger::Describe(TypeDescription<DuplicateGemModelDebugLogger> type) {
    type.Interface<IDuplicateGemModelDebugLogger>().Constructor<>();
}
void CompletedEventGemModelDebugLogger::Describe(TypeDescription<CompletedEventGemModelDebugLogger> type) {
    type.Constructor<>();
}
DESCRIBED_TYPE(DuplicateGemModelDebugLogger, "Tarrowby.DuplicateGemModelDebugLogger")
DESCRIBED_TYPE(CompletedEventGemModelDebugLogger, "Tarrowby.CompletedEventGemModelDebugLogger")

}
