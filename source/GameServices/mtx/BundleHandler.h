#pragma once

namespace gs::mtx {

// Hands out a bundle of items that was bought.
class BundleHandler {
public:
    virtual ~BundleHandler() = default;
};

}
