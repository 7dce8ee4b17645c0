#pragma once

#include "Foundation/Value.h"

namespace gs::mtx {

// Through this, campaigns hand out the game's items without knowing them. The data may be none.
class ItemHandler {
public:
    virtual ~ItemHandler() = default;
    virtual bool IsValid(std::string_view itemId, const Dictionary &data) = 0;
    virtual void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &data) = 0;
};

}
