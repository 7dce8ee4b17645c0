#pragma once

#include <cstdint>

namespace Tarrowby {

// The tries that a word event has left.
class IHintWordTries {
public:
    virtual ~IHintWordTries() = default;
    virtual int32_t TryAmount() const = 0;
    virtual void SetTryAmount(int32_t tries) = 0;
};

}
