#pragma once

namespace gs::gifting {

// Gifts between players.
class Gifting {
public:
    virtual ~Gifting() = default;
};

}
