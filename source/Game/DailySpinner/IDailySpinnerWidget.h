#pragma once

namespace Tarrowby {

// The wheel within its popup.
class IDailySpinnerWidget {
public:
    virtual ~IDailySpinnerWidget() = default;
    virtual void Begin() = 0;
    virtual void CancelSpinnerAnimation() = 0;
};

}
