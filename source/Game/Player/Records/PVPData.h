#pragma once

#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/StateComponent.h"

#include <map>

namespace Tarrowby {

class IBasicPVPModel;

// The states of all competitions. Each lives as long as the player, and follows a replaced state.
class PVPData final : public StateComponent {
public:
    static constexpr std::string_view PVP = "pvp";

    PVPData();
    void UpdateStateDictionary(const Dictionary &state) override;

    // None until its model has asked for it.
    BasePVPState *GetEventData(const std::string &eventId) const;
    // None only for no model.
    BasePVPState *GetEventData(const IBasicPVPModel *pvpModel);

private:
    std::map<std::string, std::unique_ptr<BasePVPState>> EventData;
};

// For those who ask before there is a model. It makes nothing in the state.
struct NoModelPvpStateAccessor {
    static bool HasRequestedToStart(std::string_view eventId);
    static bool IsTerminated(std::string_view eventId);
};

}
