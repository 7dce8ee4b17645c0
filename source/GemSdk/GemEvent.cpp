/*
 * Maps the event records to and from JSON. Each Describe ties the fields of a struct to their
 * keys, and ToString writes an event through these descriptions. GemTime and GemDuration travel as
 * numbers of milliseconds, with null for an empty value. The keys belong to the data format: a
 * member can be renamed freely, but its key has to stay.
 */
#include "GemSdk/GemEvent.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

static int64_t Milliseconds(const Value &value) {
    // Null doesn't get here, as both callers handle it first.
    if (!value.IsNumber())
        throw FormatError("Expected a number of milliseconds");
    return Convert<int64_t>(value);
}

// An empty time becomes null and comes back as empty. One and a half seconds after the Unix epoch
// is written as 1500.
Value GemTime::ToValue() const { return *this ? Value((*this)->UnixMilliseconds()) : Value(); }
GemTime GemTime::FromValue(const Value &value) {
    return value.IsNull() ? GemTime() : DateTime::FromUnixMilliseconds(Milliseconds(value));
}

// Ticks are finer than milliseconds, hence the division: 90 seconds become 90000.
Value GemDuration::ToValue() const { return *this ? Value((*this)->Ticks() / TimeSpan::TicksPerMillisecond) : Value(); }
GemDuration GemDuration::FromValue(const Value &value) {
    return value.IsNull() ? GemDuration() : TimeSpan::FromMilliseconds(Milliseconds(value));
}

std::string GemEvent::ToString() const {
    return CommonSdk::ToJson(*this, CommonSdk::AdvancedFormatting::None, NullOmittingWriter);
}

void GemEventScoring::Describe(TypeDescription<GemEventScoring> type) { type.Field<&GemEventScoring::Types>("types"); }

void GemEventTiming::Describe(TypeDescription<GemEventTiming> type) {
    type.Field<&GemEventTiming::FetchDuration>("fetchDuration")
        .Field<&GemEventTiming::Duration>("duration")
        .Field<&GemEventTiming::ExpireDuration>("expireDuration");
}

void GemEventPvp::Describe(TypeDescription<GemEventPvp> type) {
    type.Field<&GemEventPvp::GroupSize>("groupSize").Field<&GemEventPvp::RankDownTies>("rankDownTies");
}

void GemEventReward::Describe(TypeDescription<GemEventReward> type) {
    type.Field<&GemEventReward::Type>("type")
        .Field<&GemEventReward::Target>("target")
        .Field<&GemEventReward::AtScores>("atScores")
        .Field<&GemEventReward::Items>("items")
        .Field<&GemEventReward::Data>("data");
}

void GemEventTriggerDate::Describe(TypeDescription<GemEventTriggerDate> type) {
    type.Field<&GemEventTriggerDate::Start>("start").Field<&GemEventTriggerDate::End>("end");
}

// The dates are one level further down, as in {"date": {"start": 1500, "end": 90000}}.
void GemEventTriggers::Describe(TypeDescription<GemEventTriggers> type) {
    type.Field<&GemEventTriggers::TriggerDate>("date");
}

void GemEvent::Describe(TypeDescription<GemEvent> type) {
    // Id goes by the key eventId; the other keys are the member names with a small first letter.
    type.Field<&GemEvent::Id>("eventId")
        .Field<&GemEvent::EventCategory>("eventCategory")
        .Field<&GemEvent::EventType>("eventType")
        .Field<&GemEvent::Pvp>("pvp")
        .Field<&GemEvent::Scoring>("scoring")
        .Field<&GemEvent::Timing>("timing")
        .Field<&GemEvent::Triggers>("triggers")
        .Field<&GemEvent::Rewards>("rewards")
        .Field<&GemEvent::Data>("data");
}

// These lists cover all the enumerators in the header; one added there needs its text here as
// well.
DESCRIBED_ENUM(GemEventCategory, "Kelvane.GemSdk.GemEventCategory", {"Solo", GemEventCategory::Solo},
               {"Pvp", GemEventCategory::Pvp}, {"Offline", GemEventCategory::Offline})
DESCRIBED_ENUM(GemEventRewardType, "Kelvane.GemSdk.GemEventRewardType", {"Progress", GemEventRewardType::Progress},
               {"Final", GemEventRewardType::Final})
DESCRIBED_ENUM(GemEventTarget, "Kelvane.GemSdk.GemEventTarget", {"Individual", GemEventTarget::Individual},
               {"Group", GemEventTarget::Group})

}
