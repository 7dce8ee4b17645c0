/*
 * Sets up a store once and decides whether its old contents may stay. InitStore compares the saved
 * backend address with the one in the startup information, and clears the store on a mismatch, on
 * a reset property or on a mark left by a debug flag. The storage events are raised only after
 * that, so their listeners don't see data that is about to go.
 */
#include "Engine/State/AbstractStoreV3.h"

#include "CommonSdk/Utils/APIError.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Uri.h"

namespace Norvex {

namespace {

constexpr std::string_view RESET = "reset";
constexpr std::string_view RESET_SENTRY = "__resetSentry";
constexpr std::string_view IDENTIFIERS = "__identifiers";
constexpr std::string_view HTTP = "http";
constexpr std::string_view URL = "url";
constexpr std::string_view STAGING = "staging";

using OptionalText = std::optional<std::string>;

OptionalText UrlIn(const Dictionary &tree) {
    return UntypedDictionaryHelper::TryGet<std::string>(UntypedDictionaryHelper::GetSubDictionary(tree, HTTP, false),
                                                        URL);
}

// Returns an empty text if the address has no host.
std::string HostOf(std::string_view url) { return Uri::TryParse(url).value_or(Uri()).Host(); }

// Matches the domain itself or a subdomain, on whole labels: for the domain b.c, a.b.c passes
// because a dot precedes the match, while ab.c fails. An empty domain would match every host, so
// it is refused.
bool IsInDomain(std::string_view host, std::string_view domain) {
    return !domain.empty() && host.ends_with(domain) &&
           (host.size() == domain.size() || host[host.size() - domain.size() - 1] == '.');
}

}

void AbstractStoreV3::InitStore() {
    if (isInitialized)
        throw Kelvane::CommonSdk::APIError("Can't initStore() twice");
    isInitialized = true;
    if (debug) {
        CheckDebugFlags();
        debug->OnChange.Add(Delegate(this, &AbstractStoreV3::CheckDebugFlags));
    }
    const bool reset = UntypedDictionaryHelper::Get<bool>(env.StartupInfo(), RESET, false);
    const bool changed = UpdateIdentifiers();
    if (reset || changed || HasValue(RESET_SENTRY)) {
        logger.Warn("Resetting store! (Reason: {0})", reset ? "reset property" : "identifier mismatch");
        Clear();
        // Clearing removes the saved address too. Without this second call the next start would
        // have nothing to compare.
        UpdateIdentifiers();
    }
    Raise(OnStorageInitialized);
    Raise(OnStorageAvailable);
}

void AbstractStoreV3::CheckDebugFlags() {
    if (!TryConvert<bool>(debug->GetDebug(gs::debug::DebugFlags::NVM_RESET)).value_or(false))
        return;
    SetValue(RESET_SENTRY, true);
    // The flag is dropped once the mark is stored, so one request causes one reset.
    debug->SetDebug(gs::debug::DebugFlags::NVM_RESET, nullptr);
}

bool AbstractStoreV3::UpdateIdentifiers() {
    const Value stored = GetValue(IDENTIFIERS);
    const Dictionary ids = stored.IsDictionary() ? stored.AsDictionary() : Dictionary();
    const OptionalText oldUrl = UrlIn(ids), newUrl = UrlIn(env.StartupInfo());
    // An accepted move returns without saving, so the old address stays stored and the move is
    // checked again at the next start. With no old address, the new one is saved but no reset
    // follows.
    if (oldUrl == newUrl || (oldUrl && newUrl && IsValidUrlMigration(*oldUrl, *newUrl)))
        return false;
    if (oldUrl)
        logger.Error("reset store by identifier change. id:http.url ({0} != {1})", *oldUrl, newUrl);
    UntypedDictionaryHelper::SetAtPath(ids, HTTP, URL, newUrl ? Value(*newUrl) : Value());
    SetValue(IDENTIFIERS, ids);
    return oldUrl.has_value();
}

bool AbstractStoreV3::IsValidUrlMigration(std::string_view oldUrl, std::string_view newUrl) const {
    const std::string oldHost = HostOf(oldUrl), newHost = HostOf(newUrl);
    if (oldHost == newHost)
        return !oldHost.empty();
    if ((oldHost.find(STAGING) != oldHost.npos) != (newHost.find(STAGING) != newHost.npos))
        return false;
    const auto domain = [&](std::string_view name) {
        return UntypedDictionaryHelper::GetAtPath<std::string>(env.StartupInfo(), "storeDomains", name, "");
    };
    const std::string former = domain("former"), current = domain("current");
    return (IsInDomain(oldHost, former) && IsInDomain(newHost, current)) ||
           (IsInDomain(oldHost, current) && IsInDomain(newHost, former));
}

}
