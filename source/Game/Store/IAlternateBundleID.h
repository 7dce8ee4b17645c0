#pragma once

#include <string>

namespace Tarrowby {

// A purchase context with a bundle id of its own for analytics.
class IAlternateBundleID {
public:
    virtual ~IAlternateBundleID() = default;
    virtual std::string BundleID() const = 0;
};

}
