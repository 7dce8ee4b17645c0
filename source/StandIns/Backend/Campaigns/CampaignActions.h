#pragma once

#include "StandIns/Backend/Campaigns/Campaigns.h"

namespace StandIns {

// The campaign service as the newer campaign manager asks it: at each trigger for the actions to run, which report
// their start and their completion.
class CampaignActions : public Service {
public:
    explicit CampaignActions(Frame &frame);

private:
    // What he does with a campaign on one of his devices counts on all of them. Until he has an account, the device
    // stands for him.
    std::string PlayerBehind(const Request &request) const;
    Answer Check(const Request &request);
    Answer Report(const Request &request);
    Dictionary ActionOf(const Campaigns::Offer &offer) const;
    // Puts in what every action needs, and the popup that it names, with its own words.
    void Complete(const Dictionary &action, const std::string &id, const Campaigns::Offer &offer) const;
    Dictionary PopupOf(const std::string &name, const Dictionary &action, const Campaigns::Offer &offer) const;

    Campaigns &campaigns;
};

}
