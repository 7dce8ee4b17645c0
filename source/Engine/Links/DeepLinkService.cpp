/*
 * Keeps the last received deep link in the client's state and announces it with an event. New
 * links and a stored one from an earlier run both pass through OnDeepLinkReceived. The record
 * stays until MarkDeepLinkUsed clears it. ParseQueryString is independent of this state and splits
 * a link into its parameters.
 */
#include "Engine/Links/DeepLinkService.h"

#include "Engine/Links/DeepLinkBuilder.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"
#include "Foundation/Uri.h"
#include "GameServices/Client.h"

namespace Norvex {

// A link from an earlier run that has not been used is sent again, unless a new one has started the app.
DeepLinkService::DeepLinkService() {
    // Must be read before subscribing, because OnDeepLinkReceived overwrites the record. If a link
    // arrives during AddForEach, hasReceived is true below and the stored one is dropped.
    const std::optional<std::string> stored = GetDeepLink();
    Services::Client()->OnDeepLink().AddForEach(Delegate(this, &DeepLinkService::OnDeepLinkReceived));
    if (!hasReceived && stored && stored->starts_with(DeepLinkBuilder::TarrowbyInvite("").baseUrl))
        OnDeepLinkReceived(*stored);
}

Dictionary DeepLinkService::Record() {
    // Callers change the state through the returned Dictionary, so it has to share its contents
    // with the state.
    return UntypedDictionaryHelper::GetSubDictionary(Services::Client()->State(), "deeplinks", true);
}

std::optional<std::string> DeepLinkService::GetDeepLink() const {
    const Dictionary record = Record();
    const Value *link = record.Find(URL);
    return link && link->IsText() ? std::optional(std::string(link->AsText())) : std::nullopt;
}

void DeepLinkService::MarkDeepLinkUsed() { Record().Clear(); }

void DeepLinkService::OnDeepLinkReceived(const std::string &link) {
    hasReceived = true;
    // Stored before the event is sent, so that a listener can call MarkDeepLinkUsed. In the other
    // order the used link would be written back.
    Record().Set(URL, link);
    DeepLinkProcessedEvent event;
    event.Link = link;
    Services::Event()->Dispatch(event);
}

void DeepLinkService::Describe(TypeDescription<DeepLinkService> type) { type.Constructor<>(); }
DESCRIBED_TYPE(DeepLinkService, "Norvex.DeepLinkService")

std::map<std::string, std::string> DeepLinkService::ParseQueryString(std::string_view query) {
    std::map<std::string, std::string> parameters;
    if (query.empty())
        return parameters;
    // A text without a question mark is read as a query from its start.
    if (const size_t mark = query.find('?'); mark != query.npos)
        query.remove_prefix(mark + 1);
    // "x=1&y" gives x the value "1" and y an empty one. For the last piece find returns npos, and
    // substr cuts the excess length to the end. If a key occurs twice, the later value counts.
    for (size_t start = 0; start <= query.size();) {
        const std::string_view piece = query.substr(start, query.find('&', start) - start);
        const size_t equals = piece.find('=');
        parameters[Uri::UnescapeDataString(piece.substr(0, equals))] =
            equals == piece.npos ? "" : Uri::UnescapeDataString(piece.substr(equals + 1));
        start += piece.size() + 1;
    }
    return parameters;
}

}
