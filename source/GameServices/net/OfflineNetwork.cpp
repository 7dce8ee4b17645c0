/*
 * Answers requests with a failure on the spot, through the same callbacks that a working network
 * would use.
 */
#include "GameServices/net/OfflineNetwork.h"

#include "Foundation/Describe.h"

namespace gs::net {

void OfflineNetwork::Load(NetworkRequest request) {
    NetworkResponse response(request.RequestId);
    // `Status` stays 0 and the headers null, as no answer came.
    response.Result = NetworkResult::ConnectFailure;
    response.ErrorMessage = "offline mode";
    request.Callback(response);
}

void OfflineNetwork::Refuse(std::string_view id, const NetworkCallback &callback) {
    callback(NetworkCallbackStatus::Error, {{"id", id}, {"error", "Timeout error."}});
}

void OfflineNetwork::Describe(TypeDescription<OfflineNetwork>) {}
DESCRIBED_TYPE(OfflineNetwork, "gs.net.OfflineNetwork")

}
