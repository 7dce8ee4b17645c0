#pragma once

#include "StandIns/Backend/Campaigns/Campaigns.h"

namespace StandIns {

// The campaign service as the older campaign manager asks it: for everything at once, with what is remembered of the
// player. Which campaign comes, the manager decides; it reports that one was seen or completed.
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
