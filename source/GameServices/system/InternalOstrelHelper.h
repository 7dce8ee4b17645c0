#pragma once

#include "GameServices/OptionalText.h"

namespace gs::system {

class SystemAdapter;

// Asks a phone for the identifier of the device, once.
class InternalOstrelHelper {
public:
    explicit InternalOstrelHelper(const SystemAdapter &adapter);
    // None on other platforms, and where that has failed.
    const OptionalText &OSTREL() const { return ostrel; }

private:
    OptionalText ostrel;
};

}
