#pragma once

namespace gs::inboxV2 {

// Messages between players, as typed records.
class InboxV2 {
public:
    virtual ~InboxV2() = default;
};

}
