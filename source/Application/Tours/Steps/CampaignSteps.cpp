#include "Application/Tours/Tour.h"
#include "Game/Campaigns/CRMv3ActionStrategy.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

namespace {

// A badge is small, and stands where it is put.
void Start(gs::crm::v3::actions::CustomerRelationshipAction &action) {
    if (dynamic_cast<gs::crm::v3::actions::MapBadgeAction *>(&action)) {
        SceneObject *place =
            SceneObject::New<RectTransform>("Badge place", Require(SceneObject::Find("Home"), "Home").GetTransform());
        place->GetComponent<RectTransform>()->SetSizeDelta({200, 200});
        action.AttachTo(*place);
    }
    action.Start();
}

// As a badge on the map does it.
void StartCampaign(Tour &tour, const TourArguments &with) {
    const auto problem = std::make_shared<Objection>("The campaigns have not answered");
    Norvex::ServiceRef<ICRMv3Manager>()->CheckTrigger(
        with.Text(0),
        [problem](const ICRMv3Manager::Actions &actions) {
            *problem = Unless(!actions.empty(), "There is no campaign");
            if (actions.empty())
                return;
            Start(*actions.front());
            ICRMv3ActionStrategy::DisposeOf({actions.begin() + 1, actions.end()});
        },
        [problem](const gs::APIError &error) { *problem = error.Message(); });
    tour.WaitUntil([problem] { return *problem; });
}

const TourVocabulary campaignWords("Campaigns", {{"start the campaign at TRIGGER",
                                                  "the first that is ready, whatever it is", StartCampaign}});

}

}
