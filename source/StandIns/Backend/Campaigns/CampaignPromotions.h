#pragma once

#include "StandIns/Backend/Campaigns/Campaigns.h"

namespace StandIns {

// The campaign service for the client's older campaign manager. It sends the manager all campaigns, with the player's
// progress in each. The manager decides which one to show, and reports when one was seen or completed.
class CampaignPromotions : public Service {
public:
    explicit CampaignPromotions(Frame &frame);

private:
    Answer Check(const std::string &player);
    Answer Seen(const Request &request);
    Answer Completed(const Request &request);
    Dictionary EventOf(const Campaigns::Campaign &campaign, const Dictionary &progress) const;

    Campaigns &campaigns;
};

}
