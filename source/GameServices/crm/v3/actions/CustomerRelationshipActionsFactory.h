#pragma once

#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"
#include "GameServices/crm/v3/actions/mappers/CustomerRelationshipActionsMapper.h"
#include "GameServices/di/ClassFactory.h"

namespace gs::net {
class Network;
}

namespace gs::crm::v3::actions {

// Makes the actions that the campaign service defines, each of the class that belongs to its "type". The descriptor may
// add kinds under "crmV3Actions"; the game's mapper may also replace the client's own.
class CustomerRelationshipActionsFactory {
public:
    // A class that cannot be found or is no action is an APIError.
    CustomerRelationshipActionsFactory(system::SystemServices &sys, net::Network &net,
                                       const environment::Environment &env,
                                       const mappers::CustomerRelationshipActionsMapper &actionsMapper,
                                       mtx::StorekitHandler &storekitHandler, AssetManager &assetManager,
                                       tracking::ActionEventTracker &eventTracker,
                                       analytics::AnalyticsInnerTracker &analyticsInnerTracker,
                                       mtx::BundleHandler &bundleHandler, CustomerRelationshipManagerV3 &manager);

    // In any state up to Ready. A definition of an unknown kind becomes one of the kind "missing". What a definition
    // lacks otherwise is an error.
    std::shared_ptr<CustomerRelationshipAction> BuildAction(const CustomerRelationshipSession &session,
                                                            const Uuid &triggerCheckId, const std::string &triggerId,
                                                            const Dictionary &data) const;

private:
    std::shared_ptr<BaseCustomerRelationshipAction> Instantiate(const Dictionary &definition) const;

    di::ClassFactory<BaseCustomerRelationshipAction> factory;
    CustomerRelationshipActionMeta baseMeta;
};

}
