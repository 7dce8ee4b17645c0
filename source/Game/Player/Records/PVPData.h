#pragma once

#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/StateComponent.h"

#include <map>

namespace Tarrowby {

class IBasicPVPModel;

// The states of all competitions. Models keep pointers to them, so each object stays as long as the User, even when the
// backend replaces the player's state.
class PVPData final : public StateComponent {
public:
    static constexpr std::string_view PVP = "pvp";

    PVPData();
    void UpdateStateDictionary(const Dictionary &state) override;

    // Null until the event's model has asked for its state.
    BasePVPState *GetEventData(const std::string &eventId) const;
    // Creates the state if there is none yet. Null only without a model.
    BasePVPState *GetEventData(const IBasicPVPModel *pvpModel);

private:
    std::map<std::string, std::unique_ptr<BasePVPState>> EventData;
};

// Reads the state of a competition that has no model yet, and writes nothing to it.
struct NoModelPvpStateAccessor {
    static bool HasRequestedToStart(std::string_view eventId);
    static bool IsTerminated(std::string_view eventId);
};

}
