#pragma once

#include <exception>
#include <string>

namespace Tarrowby {

// For whoever calls a service: tells a failure of the network from others, and has the game look at its connection.
struct NetworkOfflineExceptionHandler {
    // It is the failure of a request, or was directly caused by one.
    static bool IsNetworkOfflineException(const std::exception_ptr &error);
    // Sends NetworkOffline.
    static void Dispatch(std::string source);
};

}
