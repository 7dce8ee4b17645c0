#pragma once

#include "StandIns/Backend/Campaigns/Campaigns.h"

namespace StandIns {

// The campaign service for the newer campaign manager. At each trigger the manager asks for the actions to run, and
// then reports their start and their completion.
class CampaignActions : public Service {
public:
    explicit CampaignActions(Frame &frame);

private:
    // Returns the player to whom the campaigns of this device belong, so that what he does with one counts on all of
    // his devices. Until he has an account, the device stands for him.
    std::string PlayerBehind(const Request &request) const;
    Answer Check(const Request &request);
    Answer Report(const Request &request);
    Dictionary ActionOf(const Campaigns::Offer &offer) const;
    // Adds the fields that every action needs. Replaces the name of a popup by the popup itself, with the action's
    // words in it.
    void Complete(const Dictionary &action, const std::string &id, const Campaigns::Offer &offer) const;
    Dictionary PopupOf(const std::string &name, const Dictionary &action, const Campaigns::Offer &offer) const;

    Campaigns &campaigns;
};

}
