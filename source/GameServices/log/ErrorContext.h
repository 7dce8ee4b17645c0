#pragma once

#include "GameServices/log/Logger.h"

#include <functional>
#include <vector>

namespace gs::log {

// Records the steps of an operation, for the report when one of them fails. A frame is what is being done, its step the
// latest thing that was tried.
class ErrorContext {
public:
    // Returns more text for reports.
    using AdditionalInfo = std::function<std::string()>;

    explicit ErrorContext(const Logger &logger, AdditionalInfo additionalInfo = {})
        : logger(logger), additionalInfoClosure(std::move(additionalInfo)) {}

    template <typename... Arguments>
    void Push(std::string_view message, const Arguments &...arguments) {
        PushFrame(Format(message, arguments...));
    }
    template <typename... Arguments>
    void Step(std::string_view message, const Arguments &...arguments) {
        SetStep(Format(message, arguments...));
    }
    void Pop();
    // The error may be null.
    void Report(std::string_view message, const std::exception_ptr &error);

    // "null", or "err(type,message,stack)".
    static std::string FormatError(const std::exception_ptr &error);

private:
    void PushFrame(std::string text);
    void SetStep(std::string text);
    std::string GenerateAdditionalInfo() const;

    const Logger &logger;
    const AdditionalInfo additionalInfoClosure;
    std::vector<std::string> frames;
    std::vector<std::string> steps;
};

}
