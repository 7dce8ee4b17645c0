#pragma once

namespace gs::dlc {

// What downloading content needs of the platform.
class DLCAdapter {
public:
    virtual ~DLCAdapter() = default;
};

}
