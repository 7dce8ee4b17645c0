/*
 * Sends user names, guild names and guild descriptions to the profanity filter and returns
 * futures. The three checks differ only in the filter method that they hand to AskFilter. The
 * yes-or-no variants pass the resulting future on to IsValid, which reduces it to a bool.
 */
#include "Game/Accounts/ProfanityFilterServiceWrapper.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "Foundation/Describe.h"
#include "ProfanityFilterSdk/ProfanityFilterService.h"

namespace Tarrowby {

namespace {

namespace Filter = Kelvane::ProfanityFilterSdk;
using ProfanityCheck = ProfanityFilterServiceWrapper::Check;

// The member pointer selects the filter's method. The continuation copies the text, since the
// caller's string may be gone when it runs.
ProfanityCheck AskFilter(ProfanityCheck (Filter::IProfanityFilterService::*check)(const std::string &),
                         const std::string &text) {
    auto &executor = *Kelvane::CommonSdk::CommonInjector::Create()->Executor().Value();
    // The text becomes a part of the request's URL, which can't hold these two.
    if (text == "." || text == "..")
        return Kelvane::CommonSdk::CompletedFuture(executor,
                                                   Filter::ValidationResult{Filter::ValidationResultType::Invalid, ""});
    // Checks the text in a continuation, so that what the client throws fails the future.
    return Kelvane::CommonSdk::CompletedFuture(executor)->Then(
        [check, text] { return std::invoke(check, Filter::ProfanityFilterService::Service(), text); });
}

}

ProfanityCheck ProfanityFilterServiceWrapper::CheckUserName(const std::string &name) const {
    return AskFilter(&Filter::IProfanityFilterService::CheckUserName, name);
}

ProfanityCheck ProfanityFilterServiceWrapper::CheckGuildName(const std::string &name) const {
    return AskFilter(&Filter::IProfanityFilterService::CheckGuildName, name);
}

ProfanityCheck ProfanityFilterServiceWrapper::CheckGuildDescription(const std::string &description) const {
    return AskFilter(&Filter::IProfanityFilterService::CheckGuildDescription, description);
}

// Recover comes last in the chain, so that a failed check ends as false instead of an exception.
// An empty name, for example, fails its check and so counts as invalid.
ProfanityFilterServiceWrapper::Verdict ProfanityFilterServiceWrapper::IsValid(const Check &check) {
    return check
        ->Then(
            [](const Filter::ValidationResult &found) { return found.Result == Filter::ValidationResultType::Valid; })
        ->Recover([](const std::exception_ptr &) { return false; });
}

void ProfanityFilterServiceWrapper::Describe(TypeDescription<ProfanityFilterServiceWrapper>) {}
DESCRIBED_TYPE(ProfanityFilterServiceWrapper, "Tarrowby.ProfanityFilterServiceWrapper")

}
