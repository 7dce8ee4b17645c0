#pragma once

#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"
#include "GameServices/crm/v3/actions/mappers/CustomerRelationshipActionsMapper.h"
#include "GameServices/di/ClassFactory.h"

namespace gs::net {
class Network;
}

namespace gs::crm::v3::actions {

// Makes the actions that the campaign service defines, each of the class that belongs to its "type". The client's start
// settings can add types under "crmV3Actions". The game's actionsMapper can also replace the client's own types.
class CustomerRelationshipActionsFactory {
public:
    // Throws an APIError if the class for a type of action can't be found, or is no action.
    CustomerRelationshipActionsFactory(system::SystemServices &sys, net::Network &net,
                                       const environment::Environment &env,
                                       const mappers::CustomerRelationshipActionsMapper &actionsMapper,
                                       mtx::StorekitHandler &storekitHandler, AssetManager &assetManager,
                                       tracking::ActionEventTracker &eventTracker,
                                       analytics::AnalyticsInnerTracker &analyticsInnerTracker,
                                       mtx::BundleHandler &bundleHandler, CustomerRelationshipManagerV3 &manager);

    // The returned action may be in any state up to Ready. An unknown type makes a MissingAction; other mistakes in the
    // definition throw errors.
    std::shared_ptr<CustomerRelationshipAction> BuildAction(const CustomerRelationshipSession &session,
                                                            const Uuid &triggerCheckId, const std::string &triggerId,
                                                            const Dictionary &data) const;

private:
    std::shared_ptr<BaseCustomerRelationshipAction> Instantiate(const Dictionary &definition) const;

    di::ClassFactory<BaseCustomerRelationshipAction> factory;
    CustomerRelationshipActionMeta baseMeta;
};

}
