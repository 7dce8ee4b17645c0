/*
 * Turns the definitions of a campaign into initialized action objects. The constructor fills a
 * table from type names to class names and a template of the services that actions need.
 * BuildAction then copies the template, adds the session, trigger and definition, has Instantiate
 * pick the class, and passes everything to Init. The services are held as plain pointers, so they
 * must outlive the factory and the actions made by it.
 */
#include "GameServices/crm/v3/actions/CustomerRelationshipActionsFactory.h"

#include "Foundation/Describe.h"
#include "GameServices/crm/v3/actions/BundleActions.h"
#include "GameServices/crm/v3/actions/LinkActions.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"

namespace gs::crm::v3::actions {

CustomerRelationshipActionsFactory::CustomerRelationshipActionsFactory(
    system::SystemServices &sys, net::Network &, const environment::Environment &env,
    const mappers::CustomerRelationshipActionsMapper &actionsMapper, mtx::StorekitHandler &storekitHandler,
    AssetManager &assetManager, tracking::ActionEventTracker &eventTracker,
    analytics::AnalyticsInnerTracker &analyticsInnerTracker, mtx::BundleHandler &bundleHandler,
    CustomerRelationshipManagerV3 &manager)
    : factory("crmV3Action", env) {
    const std::pair<std::string_view, const Foundation::Type *> ownKinds[] = {
        {CustomAction::TYPE, &Foundation::Type::Of<CustomAction>()},
        {SaleAction::TYPE, &Foundation::Type::Of<SaleAction>()},
        {XpromoAction::TYPE, &Foundation::Type::Of<XpromoAction>()},
        {GiftAction::TYPE, &Foundation::Type::Of<GiftAction>()},
        {WebLinkAction::TYPE, &Foundation::Type::Of<WebLinkAction>()},
        {MapBadgeAction::TYPE, &Foundation::Type::Of<MapBadgeAction>()},
        {MissingAction::TYPE, &Foundation::Type::Of<MissingAction>()},
    };
    // The client's own types go in first, so that a definition from the mapper with the same type
    // name, such as "gift", can take the place of the one added here.
    for (const auto &[type, kind] : ownKinds)
        factory.AddFactory(type, {{"class", kind->FullName()}});
    for (const mappers::CustomerRelationshipActionDefinition &definition : actionsMapper.GetDefinitions())
        factory.AddFactory(definition.GetActionType(), {{"class", definition.GetClassname()}});

    // Session, trigger and data stay unset here, since they differ for each action. The pointer to
    // this factory means that it must stay at its address while its actions use it.
    baseMeta.system = &sys;
    baseMeta.storekitHandler = &storekitHandler;
    baseMeta.assetManager = &assetManager;
    baseMeta.eventTracker = &eventTracker;
    baseMeta.analyticsTracker = &analyticsInnerTracker;
    baseMeta.bundleHandler = &bundleHandler;
    baseMeta.actionsFactory = this;
    baseMeta.manager = &manager;
}

std::shared_ptr<BaseCustomerRelationshipAction>
CustomerRelationshipActionsFactory::Instantiate(const Dictionary &definition) const {
    try {
        return factory.Instantiate(data::Data::Get<std::string>(definition, "type"));
    } catch (const Error &) {
        // The caller's dictionary itself is changed, so the type it had is lost and later readers
        // of the definition see "missing", which matches the object made here.
        definition.Set("type", MissingAction::TYPE);
        return factory.Instantiate(MissingAction::TYPE);
    }
}

std::shared_ptr<CustomerRelationshipAction>
CustomerRelationshipActionsFactory::BuildAction(const CustomerRelationshipSession &session, const Uuid &triggerCheckId,
                                                const std::string &triggerId, const Dictionary &data) const {
    // A copy, so that the values of one action don't leak into the next. Only the session's
    // address is stored: it must live as long as the action may use it, for example to render a
    // link.
    CustomerRelationshipActionMeta meta = baseMeta;
    meta.session = &session;
    meta.triggerCheckUUID = triggerCheckId;
    meta.triggerId = triggerId;
    meta.data = data;
    const std::shared_ptr<BaseCustomerRelationshipAction> action = Instantiate(data);
    // Init comes after the shared pointer exists, because shared_from_this can't work before that.
    action->Init(meta);
    return action;
}

// Adds no types, so the table keeps the client's own classes for their type names. The described
// constructor lets it be created without arguments.
class DefaultCustomerRelationshipActionsMapper final : public mappers::CustomerRelationshipActionsMapper {
public:
    std::vector<mappers::CustomerRelationshipActionDefinition> GetDefinitions() const override { return {}; }

    static void Describe(TypeDescription<DefaultCustomerRelationshipActionsMapper> type) { type.Constructor<>(); }
};
DESCRIBED_TYPE(DefaultCustomerRelationshipActionsMapper,
               "gs.crm.v3.actions.mappers.DefaultCustomerRelationshipActionsMapper")

}
