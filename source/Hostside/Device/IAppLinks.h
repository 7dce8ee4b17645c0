#pragma once

#include <string>

namespace Hostside {

// The phone knows which addresses belong to an app, and brings them there. It is found by the name of its class.
class IAppLinks {
public:
    static constexpr std::string_view ClassName = "com.kelvane.AppLinks";

    virtual ~IAppLinks() = default;
    // False for one that belongs to none.
    virtual bool Open(const std::string &address) = 0;
};

}
