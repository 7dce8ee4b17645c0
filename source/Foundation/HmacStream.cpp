/*
 * Computes an HMAC-SHA256 through OpenSSL's EVP_MAC interface: the constructor sets the key, Add
 * feeds the running state and Finish reads the result from it, while a failed OpenSSL call becomes
 * an InvalidOperationError.
 */
#include "Foundation/HmacStream.h"

#include "Foundation/Errors.h"

#include <openssl/evp.h>

namespace Foundation {

struct HmacSha256Stream::Context {
    static void Check(bool hasWorked) {
        if (!hasWorked)
            throw InvalidOperationError("The HMAC could not be computed");
    }

    std::unique_ptr<EVP_MAC, decltype(&EVP_MAC_free)> method{EVP_MAC_fetch(nullptr, "HMAC", nullptr), &EVP_MAC_free};
    // Stays null if the fetch failed, so one check in the constructor covers both steps. Declared
    // after `method`, so it is freed first.
    std::unique_ptr<EVP_MAC_CTX, decltype(&EVP_MAC_CTX_free)> state{method ? EVP_MAC_CTX_new(method.get()) : nullptr,
                                                                    &EVP_MAC_CTX_free};
};

HmacSha256Stream::HmacSha256Stream(ByteView key) : context(std::make_unique<Context>()) {
    char digest[] = "SHA256";
    // With length 0, OpenSSL measures the name up to its terminating null.
    const OSSL_PARAM parameters[] = {OSSL_PARAM_construct_utf8_string("digest", digest, 0), OSSL_PARAM_construct_end()};
    // Even an empty key needs a pointer that isn't null.
    const uint8_t *keyBytes = key.empty() ? ByteView("").data() : key.data();
    Context::Check(context->state && EVP_MAC_init(context->state.get(), keyBytes, key.size(), parameters));
}

// Defined here because unique_ptr can delete a Context only where that type is complete.
HmacSha256Stream::~HmacSha256Stream() = default;

void HmacSha256Stream::Add(ByteView bytes) {
    Context::Check(EVP_MAC_update(context->state.get(), bytes.data(), bytes.size()));
}

Sha256Digest HmacSha256Stream::Finish() {
    Sha256Digest digest;
    size_t length = 0;
    Context::Check(EVP_MAC_final(context->state.get(), digest.data(), &length, digest.size()));
    return digest;
}

}
