/*
 * Stores each timebox as a record under its id and announces changes to it. A TimeboxData is a
 * view made anew for each request, so several models of one id work on the same record. Timebox
 * changes the record first and dispatches the event afterwards, so handlers see the finished
 * result.
 */
#include "Game/Player/EventRecords/Timebox.h"

#include "Game/Player/BothStates.h"

#include "CommonSdk/Data/Overlay.h"
#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::TimeFormat;
using Norvex::UntypedDictionaryHelper;
using StateTree::NumberIn;

static constexpr std::string_view EARLY = "early", BEGINS = "begins", AFTER = "after", DURATION = "duration";

TimeboxData::TimeboxData(const Dictionary &timeboxes, std::string id)
    : source(std::move(id)), record(UntypedDictionaryHelper::GetSubDictionary(timeboxes, source.id, true)) {}

Dictionary TimeboxData::Data() const { return UntypedDictionaryHelper::GetSubDictionary(record, "data", true); }

int64_t TimeboxData::TimeLeft() const {
    const int64_t now = TimeFormat::NowCached();
    // Never negative: at 1000, an end of 1200 leaves 200 and an end of 900 leaves 0.
    return std::max(EndTime(), now) - now;
}

void TimeboxData::Reset() {
    SetData(Dictionary());
    // With an end of 0 the timebox is neither active nor expired, so it isn't removed a second
    // time.
    SetEndTime(0);
    record.Remove(EARLY);
}

std::vector<EarlyTime> TimeboxData::TakeEarly() {
    std::vector<EarlyTime> additions;
    for (const Value &stored : Lenient<List>(record, EARLY).value_or(List())) {
        const Dictionary addition = stored.IsDictionary() ? stored.AsDictionary() : Dictionary();
        additions.push_back({NumberIn(addition, BEGINS), NumberIn(addition, AFTER), NumberIn(addition, DURATION)});
    }
    record.Remove(EARLY);
    // The last addition has to finish at the timebox's end, as 1200 + 300 does for an end of 1500.
    // Otherwise the end was changed elsewhere and the list no longer describes it.
    if (!additions.empty() && additions.back().begins + additions.back().duration != EndTime())
        additions.clear();
    return additions;
}

void TimeboxData::SetEarly(const std::vector<EarlyTime> &additions) {
    const List stored;
    for (const EarlyTime &addition : additions)
        stored.Add(Dictionary{{BEGINS, addition.begins}, {AFTER, addition.after}, {DURATION, addition.duration}});
    record.Set(EARLY, stored);
}

Timebox::Model Timebox::Get(std::string_view id) const { return std::make_shared<TimeboxData>(dict, std::string(id)); }

std::vector<Timebox::Model> Timebox::GetAll() const {
    std::vector<Model> all;
    // Includes records that Remove has emptied, so callers have to check for time left.
    for (const auto &[id, record] : dict)
        all.push_back(Get(id));
    return all;
}

Timebox::Model Timebox::Add(const Norvex::TimeboxEventConfig &config) const {
    const Model model = Get(config.Id);
    const int64_t now = TimeFormat::NowCached();
    // Read before the end changes, as it decides both the base of the new end and the event. At
    // 1000, adding 300 gives 1500 if the old end was 1200, but 1300 if the timebox wasn't running.
    const bool wasRunning = model->IsActive();
    model->SetEndTime((wasRunning ? model->EndTime() : now) + config.Duration);
    if (config.Data)
        model->SetData(Kelvane::CommonSdk::OverlayUtils::Apply(model->Data(), config.Data, true));
    // Checked after the overlay, which can bring the mark in with config.Data, and then removed so
    // that the next addition counts as a grant.
    const bool isGranted = !model->Data().Has(GIVEN_BACK);
    model->Data().Remove(GIVEN_BACK);
    // Time given back to a running timebox leaves the moment of its last grant alone.
    if (isGranted || !wasRunning)
        model->Data().Set(START_TIME, now);
    model->Data().Set(INITIAL_DURATION, isGranted ? config.Duration : 0);

    if (wasRunning)
        Services::Event()->Dispatch(Norvex::TimeboxEventUpdatedEvent(model));
    else
        Services::Event()->Dispatch(Norvex::TimeboxEventStartedEvent(model));
    return model;
}

void Timebox::Remove(std::string_view id) const {
    const auto model = std::make_shared<TimeboxData>(dict, std::string(id));
    model->Reset();
    Services::Event()->Dispatch(Norvex::TimeboxEventFinishedEvent(model));
}

void Timebox::UpdateStateDictionary(const Dictionary &state) {
    Bind(state);
    // Inactive timeboxes are announced as well, since the new state may have ended them.
    for (const Model &model : GetAll())
        Services::Event()->Dispatch(Norvex::TimeboxEventUpdatedEvent(model));
}

}
