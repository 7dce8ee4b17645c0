/*
 * Keeps one state object for each competition and binds it to the player's current state. A
 * model's first request creates the object, later ones find it in the map, and a change of the
 * state tree binds the existing objects anew. For events without a model, the flags are read
 * straight from the tree.
 */
#include "Game/Player/Records/PVPData.h"

#include "Game/EventKit/Pvp/IBasicPVPModel.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

static bool PvpFlagOf(std::string_view eventId, std::string_view key) {
    // Passing false here, and LeaveMissing below, keep this a pure read. Either dictionary can be
    // null, so the outer one is checked before the inner one is looked up.
    const Dictionary pvp = UntypedDictionaryHelper::GetSubDictionary(Services::Client()->State(), PVPData::PVP, false);
    const Dictionary event = pvp ? UntypedDictionaryHelper::GetSubDictionary(pvp, eventId, false) : nullptr;
    return ReadStored<bool>(event, key, false, IfMissing::LeaveMissing);
}

// Binds the events' states to a new state tree as soon as the client has one, since models may write to them in the
// same frame.
PVPData::PVPData() : StateComponent(std::string(PVP)) {
    Services::Client()->OnStateChange.Add(
        {this, [this](const gs::state::StateEventArgs &) { UpdateStateDictionary(Services::Client()->State()); }});
}

void PVPData::UpdateStateDictionary(const Dictionary &) {
    // The objects are bound again in place rather than created anew, since GetEventData has given
    // out plain pointers to them.
    for (const auto &[eventId, state] : EventData)
        state->SetupDictionary(dict, eventId);
}

BasePVPState *PVPData::GetEventData(const std::string &eventId) const {
    const auto found = EventData.find(eventId);
    return found != EventData.end() && !eventId.empty() ? found->second.get() : nullptr;
}

BasePVPState *PVPData::GetEventData(const IBasicPVPModel *pvpModel) {
    if (!pvpModel)
        return nullptr;
    const std::string eventId = pvpModel->Id();
    // The check keeps CreatePVPState from running for an event that has a state: emplace alone
    // would drop the new object, but only after it had been made.
    if (!EventData.contains(eventId))
        EventData.emplace(eventId, pvpModel->CreatePVPState(dict));
    return EventData[eventId].get();
}

bool NoModelPvpStateAccessor::HasRequestedToStart(std::string_view eventId) {
    return PvpFlagOf(eventId, "hasRequestedToStart");
}

bool NoModelPvpStateAccessor::IsTerminated(std::string_view eventId) { return PvpFlagOf(eventId, "isTerminated"); }

}
