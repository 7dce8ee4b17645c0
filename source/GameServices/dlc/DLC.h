#pragma once

namespace gs::dlc {

// Downloads and keeps content for campaigns.
class DLC {
public:
    virtual ~DLC() = default;
};

}
