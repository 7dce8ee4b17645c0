#pragma once

#include "GameServices/OptionalText.h"

namespace gs::system {

class SystemAdapter;

// Asks a phone for the identifier of the device, once.
class InternalOstrelHelper {
public:
    explicit InternalOstrelHelper(const SystemAdapter &adapter);
    // The device's identifier. Missing on platforms other than phones, in a program that has not started the
    // identifier's client, and after a failure.
    const OptionalText &OSTREL() const { return ostrel; }

private:
    OptionalText ostrel;
};

}
