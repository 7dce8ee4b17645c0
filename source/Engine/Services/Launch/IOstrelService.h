#pragma once

#include <string>

namespace Norvex {

// Knows an identifier of the device that outlasts installations.
class IOstrelService {
public:
    virtual ~IOstrelService() = default;
    virtual std::string GetOstrel() = 0;
};

}
