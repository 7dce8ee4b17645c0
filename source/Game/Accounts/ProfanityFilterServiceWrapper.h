#pragma once

#include "Foundation/Types.h"
#include "ProfanityFilterSdk/IProfanityFilterService.h"

namespace Tarrowby {

// Checks the names and descriptions that players write for others to see. An empty text fails the future.
class ProfanityFilterServiceWrapper {
public:
    using Check = Kelvane::CommonSdk::FuturePtr<Kelvane::ProfanityFilterSdk::ValidationResult>;
    using Verdict = Kelvane::CommonSdk::FuturePtr<bool>;

    Check CheckUserName(const std::string &name) const;
    Check CheckGuildName(const std::string &name) const;
    Check CheckGuildDescription(const std::string &description) const;

    // These never fail: an error counts as invalid.
    Verdict IsUserNameValid(const std::string &name) const { return IsValid(CheckUserName(name)); }
    Verdict IsGuildNameValid(const std::string &name) const { return IsValid(CheckGuildName(name)); }
    Verdict IsGuildDescriptionValid(const std::string &text) const { return IsValid(CheckGuildDescription(text)); }

    static void Describe(TypeDescription<ProfanityFilterServiceWrapper> type);

private:
    static Verdict IsValid(const Check &check);
};

}
