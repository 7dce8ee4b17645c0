#pragma once

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Types.h"

namespace Norvex {

// Logs exceptions that service code has caught and survived, under the class that has caught them:
//
//     } catch (...) {
//         CaughtExceptionLogger::Error<ConfigService>();
//     }
class CaughtExceptionLogger {
public:
    // Logs a request that timed out or was not authorised only as a warning.
    static void Error(const std::exception_ptr &exception, const Type &type);
    static void Warning(const std::exception_ptr &exception, const Type &type);
    static void Info(const std::exception_ptr &exception, const Type &type);
    static void Debug(const std::exception_ptr &exception, const Type &type);

    template <typename T>
    static void Error(const std::exception_ptr &exception = std::current_exception()) {
        Error(exception, Type::Of<T>());
    }
    template <typename T>
    static void Warning(const std::exception_ptr &exception = std::current_exception()) {
        Warning(exception, Type::Of<T>());
    }
    template <typename T>
    static void Info(const std::exception_ptr &exception = std::current_exception()) {
        Info(exception, Type::Of<T>());
    }
    template <typename T>
    static void Debug(const std::exception_ptr &exception = std::current_exception()) {
        Debug(exception, Type::Of<T>());
    }
};

}
