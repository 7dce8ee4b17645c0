#pragma once

namespace gs::inbox {

// Messages between players.
class Inbox {
public:
    virtual ~Inbox() = default;
};

}
