/*
 * Finds the player who belongs to the current social network login by asking the game's server.
 * Login starts a routine that posts the network's id and token, waits for the answer, and then
 * calls onError after a connection or HTTP error, or else onComplete. The ids handed to onComplete
 * come from the claims inside the returned access token.
 */
#include "Engine/Social/PlayerIdFromFBHelper.h"

#include "AuthSdk/PlayerInfo.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/WebRequest.h"

namespace Norvex {

// The claims replace any fbId and playerId in the answer itself. If reading throws an Error, or
// either id is empty, the result is an empty Response. LookUpPlayer passes that to onComplete, not
// onError, so receivers must check playerId.
static PlayerIdFromFBHelper::Response ReadLoginAnswer(std::string_view text) {
    try {
        auto response = Kelvane::CommonSdk::FromJson<PlayerIdFromFBHelper::Response>(text);
        const Kelvane::AuthSdk::JwtPayload claims(response.accessToken);
        response.fbId = claims.Claim<std::string>("fbId");
        response.playerId = claims.Subject();
        if (!response.fbId.empty() && !response.playerId.empty())
            return response;
    } catch (const Error &) {
    }
    return {};
}

static Bytes CredentialsOfNetwork() {
    const IFacebookService &network = *Services::Facebook();
    const std::optional<std::string> id = network.ID();
    // Without a login the id is sent as a JSON null, not as an empty text.
    const Dictionary body{{"facebookId", id ? Value(*id) : Value()}, {"accessToken", network.Token()}};
    // Copied because the view refers to a temporary string that is gone after this statement.
    return ByteView(Json::Stringify(body)).Copy();
}

// Both callbacks are taken by value: the routine continues after Login has returned, when
// references to its arguments would be dangling.
static Routine LookUpPlayer(PlayerIdFromFBHelper::OnComplete onComplete, PlayerIdFromFBHelper::OnError onError) {
    WebRequest request("POST", ServerRoot::Address() + "/auth/v1/auth/facebook/classic/login");
    request.SetHeader("Content-Type", "application/json");
    request.SetBody(CredentialsOfNetwork());
    request.Send();
    co_await request;
    if (!request.IsConnectionError() && !request.IsHttpError()) {
        onComplete(ReadLoginAnswer(ByteView(request.Body()).Text()));
        co_return;
    }
    Services::GetLogger<PlayerIdFromFBHelper>().Warn(request.Error());
    onError(request.Error());
}

void PlayerIdFromFBHelper::Login(OnComplete onComplete, OnError onError) {
    Services::Async()->StartRoutine(LookUpPlayer(std::move(onComplete), std::move(onError)));
}

void PlayerIdFromFBHelper::Response::Describe(TypeDescription<Response> type) {
    type.Field<&Response::accessToken>("accessToken")
        .Field<&Response::guestId>("guestId")
        .Field<&Response::fbId>("fbId")
        .Field<&Response::playerId>("playerId");
}
void PlayerIdFromFBHelper::Describe(TypeDescription<PlayerIdFromFBHelper>) {}
DESCRIBED_TYPE(PlayerIdFromFBHelper, "Norvex.PlayerIdFromFBHelper")

}
