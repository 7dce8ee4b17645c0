#pragma once

#include <string>

namespace Hostside {

// Opens addresses that belong to an app, as the phone does. The implementation is found by the name of its class.
class IAppLinks {
public:
    static constexpr std::string_view ClassName = "com.kelvane.AppLinks";

    virtual ~IAppLinks() = default;
    // Returns false for an address that belongs to no app.
    virtual bool Open(const std::string &address) = 0;
};

}
