#pragma once

namespace gs::trading {

// Trades between players.
class Trading {
public:
    virtual ~Trading() = default;
};

}
