#pragma once

#include "Foundation/Bytes.h"

namespace Foundation {

// The HMAC-SHA256 of data that is added piece by piece.
class HmacSha256Stream {
public:
    explicit HmacSha256Stream(ByteView key);
    ~HmacSha256Stream();

    void Add(ByteView bytes);
    // Returns the code of everything added. Nothing may be added afterwards.
    Sha256Digest Finish();

private:
    struct Context;
    std::unique_ptr<Context> context;
};

}

using namespace Foundation;
