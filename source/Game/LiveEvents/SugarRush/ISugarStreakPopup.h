/*
 * Lets callers change a popup's tier picture without knowing the popup's class.
 */
#pragma once

#include <cstdint>

namespace Tarrowby {

class ISugarStreakPopup {
public:
    virtual ~ISugarStreakPopup() = default;
    virtual void SetTierSprite(int32_t tier) = 0;
};

}
