#pragma once

#include <string>

namespace Norvex {

// Knows an identifier of the device that stays the same when the app is installed again.
class IOstrelService {
public:
    virtual ~IOstrelService() = default;
    virtual std::string GetOstrel() = 0;
};

}
