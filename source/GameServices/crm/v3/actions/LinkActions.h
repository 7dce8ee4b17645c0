#pragma once

#include "GameServices/crm/v3/actions/BaseAction.h"

namespace gs::crm::v3::actions {

// Opens a link if a button of its popup asks for "link"; "close" cancels. The data:
//
//     {"link": {"url": ..., "appScheme": ..., "deeplink": ...}}
//
// If an app for the scheme is installed, the deep link is opened instead of the URL. Both may have expressions in
// {{...}}, which can use "actionId", "triggerId", "eventId", "actionType" and the session data for the campaign
// service.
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
