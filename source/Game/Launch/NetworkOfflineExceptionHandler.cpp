/*
 * Recognizes a failed request by rethrowing the stored exception and catching it by type, and
 * separately announces a lost connection as an event; callers combine the two.
 */
#include "Game/Launch/NetworkOfflineExceptionHandler.h"

#include "Game/Events/NetworkEvents.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

bool NetworkOfflineExceptionHandler::IsNetworkOfflineException(const std::exception_ptr &error) {
    using Kelvane::CommonSdk::HttpServiceException;
    try {
        // std::rethrow_exception must not be given null, so no error simply ends in false.
        if (error)
            std::rethrow_exception(error);
    } catch (const HttpServiceException &) {
        return true;
    } catch (const Error &other) {
        return Kelvane::CommonSdk::IsFailureOf<HttpServiceException>(other.Cause());
    } catch (...) {
    }
    return false;
}

void NetworkOfflineExceptionHandler::Dispatch(std::string source) {
    NetworkOffline event;
    event.Source = std::move(source);
    Norvex::Services::Event()->Dispatch(event);
}

}
