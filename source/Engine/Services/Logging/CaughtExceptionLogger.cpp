#include "Engine/Services/Logging/CaughtExceptionLogger.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/Services/Services.h"

namespace Norvex {

namespace {

bool IsEverydayFailure(const std::exception_ptr &exception) {
    using namespace Kelvane::CommonSdk;
    return IsFailureOf<HttpServiceTimeoutException>(exception) ||
           IsFailureOf<HttpServiceUnauthorizedException>(exception);
}

std::string StackOf(const std::exception_ptr &exception) {
    try {
        std::rethrow_exception(exception);
    } catch (const Error &error) {
        return error.StackText();
    } catch (...) {
        return {};
    }
}

std::string TextOf(const std::exception_ptr &exception) { return "Caught exception: " + MessageOf(exception); }

void Log(ILogProvider *log, const std::exception_ptr &exception, std::string_view method) {
    if (log)
        log->LogNoStack(TextOf(exception) + ": " + StackOf(exception), {method, std::source_location::current()});
}

}

void CaughtExceptionLogger::Error(const std::exception_ptr &exception, const Type &type) {
    TypedLogger &logger = Services::GetLogger(type);
    if (IsEverydayFailure(exception))
        Log(logger.Warn(), exception, "Error");
    else if (ILogProvider *log = logger.Error())
        log->LogException(TextOf(exception), exception);
}

void CaughtExceptionLogger::Warning(const std::exception_ptr &exception, const Type &type) {
    Log(Services::GetLogger(type).Warn(), exception, "Warning");
}

void CaughtExceptionLogger::Info(const std::exception_ptr &exception, const Type &type) {
    Log(Services::GetLogger(type).Info(), exception, "Info");
}

void CaughtExceptionLogger::Debug(const std::exception_ptr &exception, const Type &type) {
    Log(Services::GetLogger(type).Debug(), exception, "Debug");
}

}
