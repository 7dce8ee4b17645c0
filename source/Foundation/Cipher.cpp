/*
 * Encrypts and decrypts whole byte strings with OpenSSL. Both directions run through RunCipher,
 * and Encrypt lays out the result that Decrypt takes apart. The nonce travels in front of the
 * text, so the key is all that a reader needs besides the data.
 */
#include "Foundation/Cipher.h"

#include "Foundation/Errors.h"

#include <openssl/evp.h>

#include <memory>

namespace Foundation {

namespace {

// The encrypted form is the nonce, the text and the tag.
constexpr int nonceSize = 12;
constexpr int tagSize = 16;

// Encrypts and writes the tag, or decrypts and checks the tag.
bool RunCipher(bool encrypts, const CipherKey &key, const uint8_t *nonce, ByteView input, uint8_t *output,
               uint8_t *tag) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> owner(EVP_CIPHER_CTX_new(),
                                                                                &EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX *context = owner.get();
    int written = 0;
    // Each step runs only if those before it succeeded. The order matters: decrypting needs the
    // tag before the final step, which checks it, and encrypting has a tag only afterwards. Empty
    // input skips the update, as its pointers may be null. The final step writes no bytes in this
    // mode, so `tag` merely serves as a valid pointer.
    return context && EVP_CipherInit_ex(context, EVP_aes_256_gcm(), nullptr, key.data(), nonce, encrypts) &&
           (input.empty() || EVP_CipherUpdate(context, output, &written, input.data(), int(input.size()))) &&
           (encrypts || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_SET_TAG, tagSize, tag)) &&
           EVP_CipherFinal_ex(context, tag, &written) > 0 &&
           (!encrypts || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_GET_TAG, tagSize, tag));
}

}

Bytes Encrypt(ByteView plain, const CipherKey &key) {
    Bytes result(nonceSize + plain.size() + tagSize);
    // A nonce must not repeat under the same key in this mode, so each call draws a new one.
    FillRandom({result.data(), nonceSize});
    uint8_t *text = result.data() + nonceSize;
    if (!RunCipher(true, key, result.data(), plain, text, text + plain.size()))
        throw InvalidOperationError("Encrypting has failed");
    return result;
}

Bytes Decrypt(ByteView encrypted, const CipherKey &key) {
    // The shortest valid input has 12 + 16 = 28 bytes and holds an empty text. With less, the
    // subtraction below would wrap around.
    if (encrypted.size() < nonceSize + tagSize)
        throw FormatError("The encrypted data is cut off");
    Bytes plain(encrypted.size() - nonceSize - tagSize);
    // OpenSSL takes the tag through a pointer that isn't const, hence the copy.
    Bytes tag = ByteView(encrypted.last(tagSize)).Copy();
    // The text is written before the tag is checked, so on failure `plain` must not leave this
    // function.
    if (!RunCipher(false, key, encrypted.data(), encrypted.subspan(nonceSize, plain.size()), plain.data(), tag.data()))
        throw FormatError("The encrypted data does not fit the key");
    return plain;
}

}
