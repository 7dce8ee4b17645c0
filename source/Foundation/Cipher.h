#pragma once

#include "Foundation/Bytes.h"

// Keeps stored bytes secret, and notices when they were changed: AES-256 in Galois/counter mode.
namespace Foundation {

using CipherKey = std::array<uint8_t, 32>;

// The result differs each time, even for the same bytes.
Bytes Encrypt(ByteView plain, const CipherKey &key);
// Bytes that were not encrypted with this key, or were changed since, are a FormatError.
Bytes Decrypt(ByteView encrypted, const CipherKey &key);

}

using namespace Foundation;
