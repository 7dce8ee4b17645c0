#pragma once

#include "GameServices/crm/v3/actions/BaseAction.h"

namespace gs::crm::v3::actions {

// An action that opens a link. The buttons of its popup may ask for "link", which opens the URL, and for "close", which
// cancels. The data has {"link": {"url": ..., "appScheme": ..., "deeplink": ...}}: the deep link is opened if an app
// for the scheme is installed. URLs may have expressions in {{...}}, which can use the session data for the campaign
// service, "actionId", "triggerId", "eventId" and "actionType".
class BaseLinkAction : public BaseAction {
public:
    static void Describe(TypeDescription<BaseLinkAction> type);

protected:
    void Setup() override;
    void HandleAction(const std::string &action, const OptionalText &target) override;
    std::string RenderLink(const std::string &link) const;

private:
    std::string ReplaceString(std::string_view expression, const Dictionary &evalData) const;
    std::string ChooseLink();

    Dictionary linkData = nullptr;
};

class WebLinkAction final : public BaseLinkAction {
public:
    static constexpr std::string_view TYPE = "webLink";

    actions::ActionType ActionType() const override { return actions::ActionType::WebLink; }

    static void Describe(TypeDescription<WebLinkAction> type);
};

// A link to another game.
class XpromoAction final : public BaseLinkAction {
public:
    static constexpr std::string_view TYPE = "xpromo";

    actions::ActionType ActionType() const override { return actions::ActionType::Xpromo; }

    static void Describe(TypeDescription<XpromoAction> type);
};

}
