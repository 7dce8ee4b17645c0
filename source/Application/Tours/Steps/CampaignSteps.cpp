/*
 * Asks the campaign manager for the actions of a trigger, starts the first one and disposes of the
 * others, then lets the tour wait until the answer is in.
 */
#include "Application/Tours/Tour.h"
#include "Game/Campaigns/CRMv3ActionStrategy.h"

namespace Tarrowby {

namespace {

// Starts a campaign as a badge on the map does.
void StartCampaign(Tour &tour, const TourArguments &with) {
    // Held jointly by the callbacks and the wait, since the answer may come after this function's
    // own variables are gone.
    const auto problem = std::make_shared<Objection>("The campaigns have not answered");
    Norvex::ServiceRef<ICRMv3Manager>()->CheckTrigger(
        with.Text(0),
        [problem](const ICRMv3Manager::Actions &actions) {
            *problem = Unless(!actions.empty(), "There is no campaign");
            if (actions.empty())
                return;
            actions.front()->Start();
            // The list has at least one action here, so begin() + 1 is valid.
            ICRMv3ActionStrategy::DisposeOf({actions.begin() + 1, actions.end()});
        },
        [problem](const gs::APIError &error) { *problem = error.Message(); });
    tour.WaitUntil([problem] { return *problem; });
}

const TourVocabulary campaignWords("Campaigns", {{"start the campaign at TRIGGER",
                                                  "the first that is ready, whatever it is", StartCampaign}});

}

}
