/*
 * Sends the player to a web address or into another installed app when the popup asks for "link".
 * Setup accepts only data with a textual URL and keeps the link data for later. On a request,
 * ChooseLink picks the target, the action is completed, and RenderLink fills in the expressions
 * just before the popup opens the result.
 */
#include "GameServices/crm/v3/actions/LinkActions.h"

#include "Foundation/Describe.h"
#include "Foundation/Uri.h"
#include "GameServices/crm/v3/CustomerRelationshipSession.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/system/SystemServices.h"

#include <regex>

namespace gs::crm::v3::actions {

static const std::regex &LinkTemplate() {
    // Allows only word characters, whitespace and dots between the braces. "{{actionId}}" matches
    // and captures "actionId", while "{{a-b}}" doesn't match and stays in the link as it is.
    static const std::regex pattern(R"(\{\{([\w\s\.]+)\}\})");
    return pattern;
}

void BaseLinkAction::Setup() {
    linkData = data::Data::Opt<Dictionary>(Data(), "link", nullptr);
    const Value *url = linkData ? linkData.Find("url") : nullptr;
    // The URL is required even if there is a deep link, because ChooseLink falls back to it.
    if (url && url->IsText())
        BaseAction::Setup();
    else
        SetNotValid();
}

void BaseLinkAction::HandleAction(const std::string &action, const OptionalText &target) {
    if (action == "link") {
        // Chosen before Complete, so that a "deeplink" interaction is already recorded when the
        // completion is reported.
        const std::string link = ChooseLink();
        Complete();
        if (popup::CustomerRelationshipPopup *popup = GetPopup())
            popup->GoToUrl(RenderLink(link));
    } else if (action == "close") {
        CloseDisplay();
        SetCancelled();
    } else {
        BaseAction::HandleAction(action, target);
    }
}

std::string BaseLinkAction::ChooseLink() {
    const auto appScheme = data::Data::Opt<OptionalText>(linkData, "appScheme", {}).value_or("");
    const auto deeplink = data::Data::Opt<OptionalText>(linkData, "deeplink", {}).value_or("");
    // An absent, null or empty scheme or deep link leads to the URL, without asking the system
    // about an app.
    if (appScheme.empty() || deeplink.empty() || !Meta().system->AppInstalled(appScheme))
        return data::Data::Get<std::string>(linkData, "url");
    Record("deeplink", {{"url", deeplink}});
    return deeplink;
}

std::string BaseLinkAction::RenderLink(const std::string &link) const {
    std::string rendered = link;
    Dictionary evalData = nullptr;
    std::smatch match;
    while (std::regex_search(rendered, match, LinkTemplate())) {
        // Built at the first match only, so a link without expressions needs no session data. The
        // action's own values are set last and replace session entries of the same name.
        if (!evalData) {
            evalData = Meta().session->GenerateSessionData();
            evalData.Set("actionId", ActionId());
            evalData.Set("triggerId", TriggerId());
            evalData.Set("eventId", EventId());
            evalData.Set("actionType", NameOf(ActionType()));
        }
        const std::string replacement = ReplaceString(match[1].str(), evalData);
        // The search restarts on the new text until nothing matches. With the id "a 7",
        // "x={{actionId}}" becomes "x=a%207". The match points into the old text, so the new one
        // is put together before it is assigned.
        rendered = match.prefix().str() + replacement + match.suffix().str();
    }
    return rendered;
}

// The value is escaped, so that it can't add further expressions.
std::string BaseLinkAction::ReplaceString(std::string_view expression, const Dictionary &evalData) const {
    const Value result = expr::ExpressionEvaluator(expression).evaluate(nullptr, evalData);
    // Null and values that can't become text both give an empty string, so the expression simply
    // disappears from the link.
    return result.IsNull() ? "" : Uri::EscapeUriString(TryConvert<std::string>(result).value_or(""));
}

// The two link classes below differ only in type name and ActionType; the latter reaches links as
// "actionType".
void BaseLinkAction::Describe(TypeDescription<BaseLinkAction> type) { type.Base<BaseAction>(); }
DESCRIBED_TYPE(BaseLinkAction, "gs.crm.v3.actions.BaseLinkAction")
void WebLinkAction::Describe(TypeDescription<WebLinkAction> type) { type.Base<BaseLinkAction>(); }
DESCRIBED_TYPE(WebLinkAction, "gs.crm.v3.actions.WebLinkAction")
void XpromoAction::Describe(TypeDescription<XpromoAction> type) { type.Base<BaseLinkAction>(); }
DESCRIBED_TYPE(XpromoAction, "gs.crm.v3.actions.XpromoAction")

}
