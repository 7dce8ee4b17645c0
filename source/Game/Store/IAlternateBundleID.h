#pragma once

#include <string>

namespace Tarrowby {

// The context of a purchase that is told to analytics as a bundle of its own.
class IAlternateBundleID {
public:
    virtual ~IAlternateBundleID() = default;
    virtual std::string BundleID() const = 0;
};

}
