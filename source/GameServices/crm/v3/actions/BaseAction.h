#pragma once

#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"

namespace gs::crm::v3::actions {

// An action that may have a popup, whose buttons it carries out. By itself it knows "close", which completes it, "show"
// and "hide".
class BaseAction : public BaseCustomerRelationshipAction {
public:
    ~BaseAction() override;

    popup::CustomerRelationshipPopup *GetPopup() const override { return popup.get(); }
    bool HasDisplay() const override { return popup != nullptr; }

    static void Describe(TypeDescription<BaseAction> type);

protected:
    void Setup() override;
    void Display() override;
    void CloseDisplay() override;
    // Another word than those it knows is an APIError, and ends the click.
    virtual void HandleAction(const std::string &action, const OptionalText &target);

    virtual std::unique_ptr<popup::CustomerRelationshipPopup>
    MakePopup(const std::string &id, const Dictionary &description, const Dictionary &config);

    // The popup's; a kind may set one of its own before Setup.
    std::shared_ptr<DisplayableActionHelper> Helper;

private:
    void OnPopupReady();
    void OnPopupLoadError(const std::exception_ptr &error);
    void OnButtonClickedHandler(const std::string &clickedBtnId,
                                const std::vector<popup::RelatedAction> &relatedActions);
    void ForgetLoading();

    std::unique_ptr<popup::CustomerRelationshipPopup> popup;
};

}
