#pragma once

namespace gs::mtx {

// Hands out an item that was bought.
class ItemHandler {
public:
    virtual ~ItemHandler() = default;
};

}
