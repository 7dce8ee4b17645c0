#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"
#include "Foundation/Uri.h"
#include "GameServices/net/NetworkRequest.h"
#include "GameServices/security/Authentication.h"
#include "Hostside/Web/SharedSecret.h"

namespace Norvex {

// Signs requests with a secret that the backend knows, too: the player's id alone is no proof, since others may learn
// it.
class SecretAuthentication final : public gs::security::Authentication {
public:
    void UpdateIdentifier(const gs::OptionalText &) override {}
    Dictionary SignRequest(const gs::net::NetworkRequest &request) override {
        const std::string secret = SharedSecret::Current();
        if (secret.empty())
            return {};
        const std::string message = Uri(request.Url).AbsolutePath() + '\n' + request.RawBodyString.value_or("");
        return {{"X-GS-Proof", ToBase64(HmacSha256(message, secret))}};
    }

    static void Describe(TypeDescription<SecretAuthentication> type) {
        type.Interface<gs::security::Authentication>().Constructor<>();
    }
};
DESCRIBED_TYPE(SecretAuthentication, "Norvex.SecretAuthentication")

}
