/*
 * Takes numbered events from backend responses, queues the new ones, and raises them later through
 * the system's delayed execution. Three counters carry an event from arrival to acknowledgement:
 * AddEvent advances seqSeen, RunEvents advances seqAck, and OobBuildRequest brings seqSent up to
 * seqAck. Only seqAck is persisted, and Recover restores it.
 */
#include "GameServices/events/OOBServerEvents.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"
#include "GameServices/system/SystemServices.h"

namespace gs::events {

void OOBServerEvents::OnConstructed() {
    handle = persistence.Register(*this);
    oob.Register("e", *this);
}

void OOBServerEvents::OnStartup() {
    bootstrapped = true;
    Flush();
}

// Leaves seqSent alone, so a new object that recovers 7 acknowledges 7 once more with its next
// request.
void OOBServerEvents::Recover(const std::string &, uint32_t, const Dictionary &stored) {
    seqSeen = seqAck = Lenient<int32_t>(stored, "ack").value_or(0);
}

Value OOBServerEvents::OobBuildRequest() {
    if (seqSent >= seqAck)
        return nullptr;
    // Set before the request is known to arrive. If it is lost and the backend repeats an event,
    // AddEvent lowers seqSent again.
    seqSent = seqAck;
    return Dictionary{{"a", seqAck}};
}

void OOBServerEvents::OobProcessResponse(const Value &payload) {
    if (const List records = data::Data::Opt<List>(payload, "q", nullptr)) {
        for (const Value &record : records)
            AddEvent(record);
    }
    Flush();
}

void OOBServerEvents::AddEvent(const Value &record) {
    using data::Data;
    const Numbered next{{Data::Get<std::string>(record, "t"), Data::Get<Dictionary>(record, "d")},
                        Data::Get<int32_t>(record, "s")};
    if (next.sequence <= seqSeen) {
        logger.Info("OOB Server Events (addEvent - Skip): type: {0}, data: {1}", next.event.Type, next.event.Data);
        // Acknowledges the event again, as the first acknowledgement may have been lost with its request.
        seqSent = std::min(seqSent, std::max(next.sequence, 1) - 1);
        return;
    }
    seqSeen = next.sequence;
    queue.push_back(next);
    logger.Info("OOB Server Events (addEvent): type: {0}, data: {1}", next.event.Type, next.event.Data);
}

void OOBServerEvents::Flush() {
    if (bootstrapped && !queue.empty())
        sys.DelayedExecution(0, {this, &OOBServerEvents::RunEvents});
}

void OOBServerEvents::RunEvents() {
    // The exchange empties the queue first, so a handler that causes new events to be added cannot
    // disturb this loop.
    for (const auto &[event, sequence] : std::exchange(queue, {})) {
        Run(event);
        // A handler may dispose of this service, after which its state must not be touched.
        if (!IsAlive())
            return;
        seqAck = sequence;
    }
    handle->Persist();
}

void OOBServerEvents::Run(const GSServerEvent &event) {
    if (OnEvent.IsEmpty())
        return;
    try {
        RaiseEvent(event);
        logger.Info("OOB Server Events (runEvents): type: {0}, data: {1}", event.Type, event.Data);
    } catch (...) {
        logger.Error("OOB Server Events (runEvents - Error): type: {0}, data: {1}, error: {2}", event.Type, event.Data,
                     std::current_exception());
    }
}

void OOBServerEvents::Describe(TypeDescription<OOBServerEvents> type) {
    type.Constructor<oob::OOBManager &, persist::Persistence &, system::SystemServices &>();
}
DESCRIBED_TYPE(OOBServerEvents, "gs.events.OOBServerEvents")

}
