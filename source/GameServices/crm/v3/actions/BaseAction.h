#pragma once

#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"

namespace gs::crm::v3::actions {

// An action that may have a popup, and does what its buttons ask for: "close", which completes the action, "show" and
// "hide". Subclasses add more.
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
    // Throws an APIError for an unknown action, so that the click's further actions are skipped.
    virtual void HandleAction(const std::string &action, const OptionalText &target);

    virtual std::unique_ptr<popup::CustomerRelationshipPopup>
    MakePopup(const std::string &id, const Dictionary &description, const Dictionary &config);

    // Tells the popup where its pictures are. Subclasses may set their own before Setup.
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
