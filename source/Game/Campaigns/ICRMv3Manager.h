#pragma once

#include "GameServices/APIError.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipAction.h"

namespace Tarrowby {

// Runs campaigns, such as a sale. At each trigger, such as "out_of_lives", it asks the servers which to run.
class ICRMv3Manager {
public:
    using Actions = gs::crm::v3::actions::CustomerRelationshipActions;

    virtual ~ICRMv3Manager() = default;
    // Whether the campaigns can be asked by now. True if they are off: nobody has to wait.
    virtual bool IsReady() const { return true; }
    // Shows what the campaigns have for the trigger, such as a sale, then calls back; at once if they are off or not
    // ready, or if the request fails.
    virtual void CheckTrigger(const std::string &trigger, Action onCheckComplete) = 0;
    // Passes the trigger's actions to onSuccess instead of running them, as soon as the campaigns are ready. That
    // callback has to start one action and dispose of the others.
    virtual void CheckTrigger(const std::string &trigger, Delegate<void(const Actions &actions)> onSuccess,
                              Delegate<void(const gs::APIError &error)> onFailure) {
        onFailure(gs::APIError("CRM Manager is not enabled"));
    }
};

}
