/*
 * Connects an action to the popup that its data describes. Setup loads the popup, whose events
 * then make the action ready or failed; without a popup it is ready at once. Display and
 * CloseDisplay open and close the popup and attach the button handler for the time between. Each
 * click is recorded and its related actions go through HandleAction one by one.
 */
#include "GameServices/crm/v3/actions/BaseAction.h"

#include "Foundation/Describe.h"
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"
#include "GameServices/crm/v3/popup/DefaultCustomerRelationshipPopup.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::crm::v3::actions {

BaseAction::~BaseAction() { EndLife(); }

std::unique_ptr<popup::CustomerRelationshipPopup>
BaseAction::MakePopup(const std::string &id, const Dictionary &description, const Dictionary &config) {
    return std::make_unique<popup::DefaultCustomerRelationshipPopup>(id, description, Helper, config);
}

void BaseAction::Setup() {
    const auto description = data::Data::Opt<Dictionary>(ActionData(), "popup", nullptr);
    if (!description)
        return SetReady();
    if (!Helper)
        Helper = std::make_shared<DisplayableActionHelper>(*Meta().assetManager);
    // Actions from the same answer share the event id, so the action id tells their popups apart:
    // "E1" and "A7" give "E1-A7".
    popup = MakePopup(EventId() + "-" + ActionId(), description, Meta().manager->Config());
    // Attached before Load, in case it raises one of these events before it returns.
    popup->OnReady.Add({this, &BaseAction::OnPopupReady});
    popup->OnLoadError.Add({this, &BaseAction::OnPopupLoadError});
    popup->Load();
}

void BaseAction::ForgetLoading() {
    popup->OnReady.Remove({this, &BaseAction::OnPopupReady});
    popup->OnLoadError.Remove({this, &BaseAction::OnPopupLoadError});
}

void BaseAction::OnPopupReady() {
    ForgetLoading();
    SetReady();
}

void BaseAction::OnPopupLoadError(const std::exception_ptr &error) {
    LoggerFactory::GetLogger<BaseAction>().Warn("Exception during crm popup load - {0}", error);
    ForgetLoading();
    // Closes the popup before listeners hear of the error, although it was never opened.
    Dispose();
    SetLoadError();
}

void BaseAction::Display() {
    if (!HasDisplay())
        return;
    popup->OnButtonClicked.Add({this, &BaseAction::OnButtonClickedHandler});
    popup->Open(data::Data::Opt<bool>(ActionData(), "hidden_close_enabled", false));
}

void BaseAction::CloseDisplay() {
    if (!HasDisplay())
        return;
    popup->OnButtonClicked.Remove({this, &BaseAction::OnButtonClickedHandler});
    popup->Close();
}

void BaseAction::OnButtonClickedHandler(const std::string &clickedBtnId,
                                        const std::vector<popup::RelatedAction> &relatedActions) {
    // A "close" can make the manager let go of this action while the loop is still running.
    const auto self = shared_from_this();
    Record("click", {{"buttonId", clickedBtnId}});
    // Loops over a copy, since the list may belong to the popup, which an earlier entry can close.
    for (const auto &[action, targetId] : std::vector(relatedActions))
        HandleAction(action, targetId);
}

void BaseAction::HandleAction(const std::string &action, const OptionalText &target) {
    if (action == "close")
        Complete();
    else if (action == "show")
        popup->ShowAsset(target);
    else if (action == "hide")
        popup->HideAsset(target);
    else
        throw APIError("Unknown Action: {0} for Target: {1}", action, target);
}

void BaseAction::Describe(TypeDescription<BaseAction> type) { type.Base<BaseCustomerRelationshipAction>(); }
DESCRIBED_TYPE(BaseAction, "gs.crm.v3.actions.BaseAction")

}
