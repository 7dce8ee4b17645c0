/*
 * Declares the checks and reports for texts that players write, without showing how the service is
 * reached. The calls return futures: a check delivers a verdict with a message, a report only its
 * completion.
 */
#pragma once

#include "CommonSdk/Executor/Future.h"

#include <string>

namespace Kelvane::ProfanityFilterSdk {

using CommonSdk::FuturePtr;

// The numbers count as well as the names, since the service's answer may be either: "1" is read as
// Invalid. Keep the order.
enum class ValidationResultType : int32_t { Valid, Invalid, Fallback };

struct ValidationResult {
    ValidationResultType Result = ValidationResultType::Valid;
    // For Fallback, the service's own message, or empty if it sent none. Otherwise a sentence that
    // contains the checked text.
    std::string Message;
};

// Asks whether a player's text may be shown to others, and reports texts that should not have been shown. An empty
// argument throws at once.
class IProfanityFilterService {
public:
    virtual ~IProfanityFilterService() = default;

    // A rejected name is a normal result of the kind Invalid, not a failure of the future.
    virtual FuturePtr<ValidationResult> CheckUserName(const std::string &userName) = 0;
    virtual FuturePtr<ValidationResult> CheckGuildName(const std::string &guildName) = 0;
    virtual FuturePtr<ValidationResult> CheckGuildDescription(const std::string &guildDescription) = 0;
    virtual FuturePtr<ValidationResult> CheckChatMessage(const std::string &message) = 0;

    virtual FuturePtr<> ReportUsername(const std::string &text, const std::string &reason,
                                       const std::string &offenderPlayerId) = 0;
    virtual FuturePtr<> ReportChatMessage(const std::string &text, const std::string &reason,
                                          const std::string &messageId, const std::string &channelId,
                                          const std::string &offenderPlayerId) = 0;
    virtual FuturePtr<> ReportGuildName(const std::string &text, const std::string &reason,
                                        const std::string &offenderGuildId) = 0;
    virtual FuturePtr<> ReportGuildDescription(const std::string &text, const std::string &reason,
                                               const std::string &offenderGuildId) = 0;
};

}
