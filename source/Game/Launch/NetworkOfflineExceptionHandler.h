#pragma once

#include <exception>
#include <string>

namespace Tarrowby {

// For callers of services: tells network failures from others, and has the game check its connection.
struct NetworkOfflineExceptionHandler {
    // Whether the error is the failure of a request, or was directly caused by one.
    static bool IsNetworkOfflineException(const std::exception_ptr &error);
    // Sends the event NetworkOffline. The source names the place in the code that reports it.
    static void Dispatch(std::string source);
};

}
