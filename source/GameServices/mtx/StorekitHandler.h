#pragma once

namespace gs::mtx {

// Purchases through the platform's store.
class StorekitHandler {
public:
    virtual ~StorekitHandler() = default;
};

}
