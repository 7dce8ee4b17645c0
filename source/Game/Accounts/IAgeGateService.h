#pragma once

namespace Tarrowby {

// What the player has said about his age.
class IAgeGateService {
public:
    virtual ~IAgeGateService() = default;
    virtual bool UnderAge() const = 0;
};

}
