#pragma once

#include "StandIns/Backend/Campaigns/Campaigns.h"

namespace StandIns {

// The campaign service for the older campaign manager. The manager asks for all campaigns at once, with what is
// remembered of the player. It decides itself which one comes, and reports when one was seen or completed.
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
